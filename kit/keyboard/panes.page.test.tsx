/*
 * Checks in a real browser how keys move the focus between parts of a screen and between tiles,
 * and how they scroll a page. Each test shows its own small layout, sends keys and reads the focus
 * or the scroll position.
 */
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showInFrame } from '../frame/showInFrame.tsx'
import { moveByArrow } from './panes.ts'

let unmount = () => {}

afterEach(() => unmount())

/**
 * `as const` keeps "absolute" and "grid" as literal types, which the `style` property asks for.
 */
const column = (left: number, width: number) =>
  ({ position: 'absolute', left, width, display: 'grid', gap: 8 }) as const

/** A menu, a list of items with buttons at their ends, and the bill on the right, as on a counter. */
function Counter() {
  // The list column ends at 1000 and the bill begins at 1040; that gap parts the two panes. The
  // menu ends at 200, below SIDE_MENU, so it is never a target while the list has controls.
  return (
    <>
      <nav style={column(10, 190)}>
        <button type="button">Dashboard</button>
        <button type="button">Products</button>
      </nav>
      <div style={column(230, 770)}>
        <input aria-label="Search" />
        {['Cheeni', 'Anday'].map((name) => (
          <div key={name} style={{ textAlign: 'end' }}>
            <button type="button">{name}</button>
          </div>
        ))}
      </div>
      <div style={column(1040, 300)}>
        <button type="button">CheckOut</button>
        <button type="button">Hold</button>
      </div>
    </>
  )
}

test('Ctrl and an arrow go between the list and the bill, and leave the menu and typed text alone', async () => {
  unmount = showInFrame(<Counter />)
  const search = page.getByLabelText('Search')
  await userEvent.click(search)
  await userEvent.keyboard('{Control>}{ArrowRight}{/Control}')
  await expect.element(page.getByRole('button', { name: 'CheckOut' })).toHaveFocus()
  await userEvent.keyboard('{Control>}{ArrowLeft}{/Control}')
  await expect.element(search).toHaveFocus()
  // The focus already stands in the left part, so it is ArrowRight that proves the rule: in the
  // empty field it went to CheckOut.
  await userEvent.keyboard('chai patti{Control>}{ArrowLeft}{ArrowRight}{/Control}')
  await expect.element(search).toHaveFocus()
})

test('the arrows go from tile to tile, and to the row above or below', async () => {
  const sizes = ['S', 'M', 'L', 'XL']
  unmount = showInFrame(
    <fieldset onKeyDown={moveByArrow} style={{ display: 'grid', gridTemplateColumns: '90px 90px', gap: 8 }}>
      {sizes.map((size) => (
        <button key={size} type="button">
          {size}
        </button>
      ))}
    </fieldset>,
  )
  await userEvent.click(page.getByText('S', { exact: true }))
  const reached: (string | null)[] = []
  for (const key of ['Right', 'Right', 'Down', 'Left', 'Up']) {
    await userEvent.keyboard(`{Arrow${key}}`)
    reached.push(document.activeElement!.textContent)
  }
  // The rows are S M and L XL. The second Right finds nothing beside M and stays; Down takes XL,
  // straight below, before L.
  expect(reached).toEqual(['M', 'M', 'XL', 'L', 'S'])
})

test('PageDown and PageUp scroll the page, also from the button under it', async () => {
  unmount = showInFrame(
    <main>
      <section aria-label="Report" style={{ height: 200, overflow: 'auto' }}>
        <p style={{ height: 1000 }}>Net profit</p>
      </section>
      <button type="button">Print</button>
    </main>,
  )
  await userEvent.click(page.getByRole('button', { name: 'Print' }))
  const report = page.getByLabelText('Report').element()
  await userEvent.keyboard('{PageDown}{PageDown}')
  // One step is 0.9 of the area's height of 200, so 180, and two make 360.
  expect(report.scrollTop).toBe(360)
  await userEvent.keyboard('{PageUp}')
  expect(report.scrollTop).toBe(180)
})

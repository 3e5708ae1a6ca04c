/*
 * Renders `DataTable` in a real browser, inside a scrolling box of known size, and checks its
 * scrolling, sorting, keyboard use and layouts by what stands on the page. `show` mounts the table
 * and keeps its root in a shared variable, which is unmounted after each test, so a test can call
 * it only once.
 */
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { KitProvider } from '../theme/KitProvider.tsx'
import { Money } from '../typography/Money.tsx'
import { type Column, DataTable, type DataTableProps } from './DataTable.tsx'

interface Item {
  id: number
  name: string
  stock: number
}

const columns: Column<Item>[] = [
  { label: 'Item', cell: (item) => item.name, sortBy: (item) => item.name },
  { label: 'Stock', width: 90, align: 'right', cell: (item) => item.stock, sortBy: (item) => item.stock },
]
/**
 * Names count down while ids count up: of 12 rows the first is "Item 12" and the last "Item 1", so
 * sorting by name visibly turns the list round.
 */
const items = (count: number): Item[] =>
  Array.from({ length: count }, (_, id) => ({ id, name: `Item ${count - id}`, stock: (id * 7919) % 1000 }))

let root: Root
afterEach(() => {
  root.unmount()
  document.body.replaceChildren()
})

async function show(props: Partial<DataTableProps<Item>>, width = 900): Promise<HTMLElement> {
  const place = document.createElement('div')
  place.style.cssText = `width:${width}px;height:600px;overflow:auto`
  document.body.append(place)
  root = createRoot(place)
  // The block of 200 px above the table makes its rows begin below the top of the scrolling box.
  root.render(
    <KitProvider kind="general">
      <div style={{ height: 200 }} />
      <DataTable columns={columns} rows={[]} rowKey={(item) => item.id} {...props} />
    </KitProvider>,
  )
  // The table draws nothing until its own width is measured, so the first render may leave the box
  // without a table or list.
  await expect.poll(() => place.querySelector('table, ul')).not.toBeNull()
  return place
}

const names = (place: HTMLElement) =>
  [...place.querySelectorAll('tbody td:first-child')].map((cell) => cell.textContent)

test('a long table keeps few rows on the page and shows those it is scrolled to', async () => {
  const place = await show({ rows: items(20_000) })
  // Rows are 44 px high unless told otherwise, so 20,000 of them need about 880,000 px although
  // few are rendered.
  expect(place.scrollHeight).toBeGreaterThan(20_000 * 40)
  place.scrollTop = place.scrollHeight
  await expect.poll(() => names(place).at(-1)).toBe('Item 1')
  expect(place.querySelectorAll('tbody tr').length).toBeLessThan(60)
  const last = [...place.querySelectorAll('tbody tr')].at(-1)!.getBoundingClientRect()
  expect(Math.abs(last.bottom - place.getBoundingClientRect().bottom)).toBeLessThan(3)
})

test('a heading sorts up, then down, then back, and counts numbers in names', async () => {
  const place = await show({ rows: items(12) })
  const heading = () => place.querySelector<HTMLElement>('th button')!
  await userEvent.click(heading())
  // Compared as plain text, "Item 10" would come before "Item 2".
  expect(names(place).slice(0, 3)).toEqual(['Item 1', 'Item 2', 'Item 3'])
  await userEvent.click(heading())
  expect(names(place)[0]).toBe('Item 12')
  await userEvent.click(heading())
  expect(place.querySelector('[aria-sort]')).toBeNull()
})

test('rows are walked and opened by keyboard, also far ones', async () => {
  const onOpen = vi.fn()
  const place = await show({ rows: items(5_000), onOpen })
  place.querySelector<HTMLElement>('tbody tr')!.focus()
  await userEvent.keyboard('{ArrowDown}{Enter}')
  expect(onOpen).toHaveBeenLastCalledWith(expect.objectContaining({ name: 'Item 4999' }), 1)
  await userEvent.keyboard('{End}')
  // The last row is not rendered when End is pressed, so the focus can reach it only later.
  await expect.poll(() => document.activeElement?.textContent).toContain('Item 1')
  await userEvent.keyboard('{Enter}')
  expect(onOpen).toHaveBeenLastCalledWith(expect.objectContaining({ name: 'Item 1' }), 4999)
})

test.each([
  { width: 699, form: 'UL' },
  { width: 700, form: 'TABLE' },
])('at $width px with a card given the rows stand in a $form', async ({ width, form }) => {
  const place = await show({ rows: items(3), card: (item) => <p>{item.name}</p> }, width)
  expect(place.querySelector('table, ul')!.tagName).toBe(form)
})

test('in a narrow place the table is set smaller, then it scrolls sideways; names and amounts stay whole', async () => {
  const wide: Column<Item>[] = [
    { label: 'Item', flex: 2, cell: (item) => item.name },
    { label: 'Maal', align: 'right', cell: () => <Money amount={1_237_900} prefix="Rs." /> },
    { label: 'Rack', width: 300, cell: () => 'A-1' },
  ]
  const widths = (place: HTMLElement) =>
    [...place.querySelectorAll('tbody td')].map((cell) => cell.getBoundingClientRect().width)
  const place = await show({ columns: wide, rows: items(1) }, 330)
  // The name column gets 60 + 20 * 2 = 100 px and the amount 80. Even the smaller form needs 510
  // px, more than the 330 here, so the larger one stays and scrolls.
  expect(widths(place)).toEqual([100, 80, 300])
  const frame = place.querySelector('table')!.parentElement!
  expect(frame.scrollWidth).toBe(100 + 80 + 300 + 2 * 12 + 2 * 16)
  // the keyboard reaches what is outside
  expect(frame.tabIndex).toBe(0)
  const amount = place.querySelector('.money')!
  expect(amount.getBoundingClientRect().width).toBeLessThanOrEqual(80)

  // These 510 px are exactly what the smaller form needs, with 70 px for the amount.
  place.style.width = `${100 + 70 + 300 + 2 * 8 + 2 * 12}px`
  await expect.poll(() => widths(place)).toEqual([100, 70, 300])
  expect(frame.scrollWidth).toBe(frame.clientWidth)

  // the width of a scrollbar, which comes and goes with the size of the rows, does not bring the larger type back
  const type = () => getComputedStyle(place.querySelector('table')!).fontSize
  // The larger form needs 536 px, but a table already set small waits for 20 more. At 551 it stays
  // small, and at 600 it grows again.
  place.style.width = `${100 + 80 + 300 + 2 * 12 + 2 * 16 + 15}px`
  // The name column widens once the new width has arrived; without this wait the type would be
  // read from the old layout.
  await expect.poll(() => widths(place)[0]).toBeGreaterThan(100)
  expect(type()).toBe('12px')
  place.style.width = '600px'
  await expect.poll(type).toBe('13px')
})

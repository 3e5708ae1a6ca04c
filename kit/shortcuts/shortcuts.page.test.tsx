/*
 * Follows shortcuts in a browser page from the pressed key to the bound function, and checks who
 * keeps a key that is given away. `Bound` and `Counted` tie functions to the shared `menu`, while
 * `Shell` only lists menus, which is what makes their keys compete. User keys are stored outside
 * the components, so each test has to leave the defaults behind for the next.
 */
import { useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { Stepper } from '../buttons/Stepper.tsx'
import { openPage } from '../frame/openPage.ts'
import { showInFrame } from '../frame/showInFrame.tsx'
import { assignShortcut, resetShortcutMenu, shortcutLabel, shortcutMenu, useShortcutList } from './shortcuts.ts'
import { useShortcuts } from './useShortcuts.ts'

const menu = shortcutMenu('Counter', '', { 'counter.hold': ['Hold', 'F6'], 'counter.held': ['Ruke hue bills', 'F8'] })

/**
 * Does nothing until a test mounts something, so the cleanup can call it regardless.
 */
let unmount = () => {}

afterEach(() => {
  unmount()
  // Unmounting does not undo a stored key: without this, "Hold" would still be on F8 in the tests
  // that follow.
  resetShortcutMenu(menu)
})

function Bound({ run, name = 'Search' }: { run: (key: string) => void; name?: string }) {
  useShortcuts(
    menu,
    { 'counter.hold': () => run('hold'), 'counter.held': () => run('held') },
    { keys: { A: () => run('a'), F9: () => run('f9') } },
  )
  return <input aria-label={name} />
}

test('keys reach the page in use, follow the user, and never fire while text is typed', async () => {
  const shell = vi.fn()
  const counter = vi.fn()
  unmount = showInFrame(<Bound run={shell} />)
  await userEvent.click(page.getByLabelText('Search'))
  // A is bound as well, but a single character belongs to the focused field; F6 is no character
  // and runs its action.
  await userEvent.keyboard('a{F6}')
  expect(shell.mock.calls).toEqual([['hold']])
  await expect.element(page.getByLabelText('Search')).toHaveValue('a')

  void openPage(<Bound run={counter} name="Counter" />)
  await expect.element(page.getByLabelText('Counter')).toBeVisible()
  expect(assignShortcut(menu, 'counter.hold', 'F8')).toBe('Ruke hue bills')
  expect(shortcutLabel(menu, 'counter.held')).toBe('')
  // The focus is no longer in a text field, so A runs. F6 finds nothing, since "Hold" moved to F8
  // and "Ruke hue bills" was left without a key.
  await userEvent.keyboard('a{F6}{F8}')
  expect(counter.mock.calls).toEqual([['a'], ['hold']])
  expect(shell).toHaveBeenCalledTimes(1)
})

test('a bound key never reaches the browser, not even while it is held down', () => {
  unmount = showInFrame(<Bound run={() => {}} />)
  // Each try sends a new event, as one sent before the keys are bound would stay unprevented for
  // good.
  return expect
    .poll(() => {
      // With `repeat` the action is not run, yet the event still has to be held back;
      // `defaultPrevented` can only turn true on a cancelable event.
      const held = new KeyboardEvent('keydown', { key: 'F9', repeat: true, cancelable: true, bubbles: true })
      document.body.dispatchEvent(held)
      return held.defaultPrevented
    })
    .toBe(true)
})

function Counted({ run }: { run: (quantity: number) => void }) {
  const [quantity, setQuantity] = useState(1)
  // The function holds the quantity of its own render. F6 reports 5 and not the earlier 1 only if
  // the typed text is handed over first and the function is looked up again after that.
  useShortcuts(menu, { 'counter.hold': () => run(quantity) })
  return <Stepper label="Cheeni" value={quantity} onChange={setQuantity} />
}

test('a key acts on what is just being typed, and leaves the cursor there', async () => {
  const run = vi.fn()
  unmount = showInFrame(<Counted run={run} />)
  const quantity = page.getByLabelText('Cheeni', { exact: true })
  await userEvent.click(quantity)
  await userEvent.keyboard('5{F6}')
  await userEvent.clear(quantity)
  await userEvent.keyboard('0{F6}')
  expect(run.mock.calls).toEqual([[5], [0]])
  await expect.element(quantity).toHaveFocus()
})

const search = { ...shortcutMenu('Search', '', { 'shell.search': ['Search', 'Ctrl+K'] }), inShell: true }
const tiles = { ...shortcutMenu('Tiles', '', { 'pc.f2': ['Purchase Bill', 'F2'] }), inShell: true }

function Shell() {
  // Without this list a menu reaches only itself, and F2 would have no rival among the tiles.
  useShortcutList([search, tiles, menu])
  return 'Home'
}

test("a tile's key given to another action of the shell leaves the tile, until the tiles are reset", async () => {
  const keys = () => [shortcutLabel(search, 'shell.search'), shortcutLabel(tiles, 'pc.f2')]
  unmount = showInFrame(<Shell />)
  await expect.element(page.getByText('Home')).toBeVisible()
  expect(assignShortcut(search, 'shell.search', 'F2')).toBe('Purchase Bill')
  expect(keys()).toEqual(['F2', ''])
  resetShortcutMenu(tiles)
  // Search does not fall back to Ctrl+K: losing F2 stored an empty text for it, which counts as
  // the user's choice until its own menu is reset.
  expect(keys()).toEqual(['', 'F2'])
  // The shared cleanup resets only `menu`.
  resetShortcutMenu(search)
})

/*
 * Mounts `OwnShell` in a browser with a small set of entries and checks what stands between a
 * press and an opened entry: the switch, the right, the PIN and the guard against double presses.
 * Clicks, key combinations and `openEntry` are all tried. The tests share the `run` and `unlock`
 * mocks, so the setup before each test resets them and mounts the shell anew.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { FeatureSwitches } from '#core/account/FeatureSwitches.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ShopContext } from '#core/shop/useShop.ts'
import { Page } from '#kit/frame/Page.tsx'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { KitProvider } from '#kit/theme/KitProvider.tsx'
import { type Editions, EditionsContext } from '../Edition.ts'
import { type EntryProps, menuEntries, openEntry } from './MenuEntry.ts'
import { OwnShell } from './OwnShell.tsx'

/**
 * Makes a loader like an entry's `screen`. The record's id ends up in the heading, so a test can
 * see that it arrived: `All bills 417` with one, `All bills` without.
 */
const screen = (title: string) => async () => (props: EntryProps) => (
  <Page title={`${title} ${props.recordId ?? ''}`.trim()}>{null}</Page>
)
const heading = (name: string) => expect.element(page.getByRole('heading', { level: 1, name, exact: true }))

/**
 * Shared by `calculator` and `scan`, so its call count covers both.
 */
const run = vi.fn()
const unlock = vi.fn()
const entries = menuEntries({
  dash: { icon: 'dashboard', label: 'Dashboard', screen: screen('Home') },
  bills: { icon: 'sales_list', label: 'Bills', key: 'Alt+B', screen: screen('All bills') },
  users: { icon: 'staff', label: 'Users', right: 'users', screen: screen('All users') },
  shade: { icon: 'paint_shade', label: 'Paint Shade', switch: 'paint', screen: screen('Shades') },
  calculator: { icon: 'calculator', label: 'Calculator', run },
  scan: { icon: 'scan', label: 'Scan', run },
})

/**
 * Switches off `shade`, which goes by `paint` at the server; `hardware.shade` would not match its
 * `switch`.
 */
const features = new FeatureSwitches().after({ f: { 'hardware.paint': { on: false } } })
/**
 * Holds only a few members of the controller, and the cast hides the rest from the type check.
 * Code under test that reads another member needs it added here.
 */
const shop = { businessKind: 'hardware', features, changes: { listen: () => () => {} } } as unknown as ShopController

const editions = { hardware: {} } as Editions

let unmount = () => {}
beforeEach(async () => {
  // The reset also drops a return value set by an earlier test, such as the promise of the last
  // one.
  run.mockReset()
  unlock.mockReset().mockResolvedValue(true)
  await page.viewport(1200, 800)
  unmount = showInFrame(
    <ShopContext value={shop}>
      <EditionsContext value={editions}>
        <KitProvider kind="hardware" animations={false}>
          <OwnShell
            entries={entries}
            home={entries.dash}
            sideMenu={Object.values(entries)}
            bottom={{ places: [entries.dash], main: entries.bills }}
            hasRight={() => false}
            unlock={unlock}
            head={() => null}
            foot={() => null}
          />
        </KitProvider>
      </EditionsContext>
    </ShopContext>,
  )
  // Screens load asynchronously, so a test may start only once the home is there.
  await heading('Home').toBeVisible()
})
afterEach(() => unmount())

test('what is switched off or not allowed leaves the menu, and no button opens it', async () => {
  const menu = page.getByRole('navigation')
  await expect.element(menu.getByText('Bills')).toBeVisible()
  for (const label of ['Users', 'Paint Shade']) expect(menu.getByText(label).query()).toBeNull()
  // `hasRight` refuses everything, and `users` is the one entry that names a right. The refusal is
  // a notice over the page, so the home stays.
  openEntry(entries.users)
  await expect.element(page.getByText('Aap ko is ki ijazat nahi')).toBeVisible()
  await heading('Home').toBeVisible()
  openEntry(entries.shade)
  await heading('Tool band hai').toBeVisible()
  // Both refusals come before the PIN: nobody is asked to unlock what would not open anyway.
  expect(unlock).not.toHaveBeenCalled()
})

test('the PIN is asked on every way to an entry, and a wrong one opens nothing', async () => {
  unlock.mockResolvedValue(false)
  await userEvent.click(page.getByRole('navigation').getByText('Bills'))
  // With `users` and `shade` gone, `calculator` is the third row, the one that Alt+3 reaches.
  await userEvent.keyboard('{Alt>}b{/Alt}{Alt>}3{/Alt}')
  openEntry(entries.bills)
  expect(unlock.mock.calls.map(([entry]) => entry.id)).toEqual(['bills', 'bills', 'calculator', 'bills'])
  await heading('Home').toBeVisible()
  expect(run).not.toHaveBeenCalled()

  unlock.mockResolvedValue(true)
  openEntry(entries.bills, { recordId: '417' })
  await heading('All bills 417').toBeVisible()
  // An entry with `run` works over the page in use, so the open bill must still be there
  // afterwards.
  openEntry(entries.calculator)
  await expect.poll(() => run.mock.calls.length).toBe(1)
  await heading('All bills 417').toBeVisible()
})

test('a double click opens an entry once, and so do presses while its dialog is loading', async () => {
  const entry = page.getByRole('navigation').getByText('Scan')
  await userEvent.dblClick(entry)
  await expect.poll(() => run.mock.calls.length).toBe(1)

  // Keeps `run` pending, as a loading dialog would. Three clicks then add one call, from 1 to 2;
  // once the promise settles, `runEntry` frees the id and the next click makes it 3.
  const { promise, resolve } = Promise.withResolvers<void>()
  run.mockReturnValue(promise)
  for (let presses = 0; presses < 3; presses++) await userEvent.click(entry)
  await expect.poll(() => run.mock.calls.length).toBe(2)
  resolve()
  await promise
  await userEvent.click(entry)
  await expect.poll(() => run.mock.calls.length).toBe(3)
})

/*
 * Draws `KindShell` in a real browser around a stub shop, opens the bell's sheet and looks at
 * which alerts it lists. The two alerts differ in their entries: one asks for no right, the other
 * for `stock`. As `hasRight` refuses everything, only the first may be shown.
 */
import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { FeatureSwitches } from '#core/account/FeatureSwitches.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ShopContext } from '#core/shop/useShop.ts'
import { Page } from '#kit/frame/Page.tsx'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { KitProvider } from '#kit/theme/KitProvider.tsx'
import { type Editions, EditionsContext } from '#shell/Edition.ts'
import { menuEntries } from '#shell/menu/MenuEntry.ts'
import { KindShell } from './KindShell.tsx'

const screen = async () => () => <Page title="Home">{null}</Page>
const entries = menuEntries({
  dash: { icon: 'dashboard', label: 'Dashboard', screen },
  stock: { icon: 'stocks', label: 'Stock', right: 'stock', screen },
})
const alerts = () => [
  { icon: 'warning', tone: 'danger', title: 'Bill kam', entry: entries.dash } as const,
  { icon: 'stocks', tone: 'warning', title: 'Stock kam', entry: entries.stock } as const,
]
const noDocs = { rows: [], get: () => undefined }
/**
 * There is no `profile`, so the shell's effect that copies the letterhead into the preferences
 * returns before it reaches `prefs.text` and `prefs.set`, which this stub lacks.
 */
const shop = {
  businessKind: 'dinaro',
  features: new FeatureSwitches(),
  changes: { listen: () => () => {} },
  docs: { get: () => undefined, of: () => noDocs },
  sync: { text: '', isSynced: true },
  ports: { lan: {} },
  prefs: { flag: () => false },
} as unknown as ShopController

test('the bell tells the staff nothing of what they may not open', async () => {
  // The bell is looked for in the top bar, which a phone does not have, so the page must be wide.
  await page.viewport(1200, 800)
  onTestFinished(
    showInFrame(
      <ShopContext value={shop}>
        <EditionsContext value={{ dinaro: {} } as Editions}>
          <KitProvider kind="dinaro" animations={false}>
            <KindShell
              {...{ entries, alerts }}
              home={entries.dash}
              sideMenu={[entries.dash]}
              places={[entries.dash]}
              main={entries.dash}
              letterhead={{ shopName: 'Rehmat' } as never}
              person={{ name: 'Bilal', onOpen: () => {} }}
              search={{ hint: 'Search', groups: () => [] }}
              hasRight={() => false}
            />
          </KitProvider>
        </EditionsContext>
      </ShopContext>,
    ),
  )
  await page.getByRole('button', { name: 'Notifications' }).click()
  await expect.element(page.getByText('Bill kam')).toBeVisible()
  // `query()` does not wait. The line above has already waited for the sheet, and both alerts come
  // from one list, so a missing title here means that it was filtered out.
  expect(page.getByText('Stock kam').query()).toBeNull()
})

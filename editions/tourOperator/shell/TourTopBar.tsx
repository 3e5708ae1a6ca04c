/*
 * Draws the bar above the pages, with rates, search, quick actions and the user's menu, and lets
 * the user pick from a list of actions. Both action buttons and the shell's own Quick Add go
 * through `openActionMenu`. The search field and its shortcut open the same palette, which turns
 * the hits of `globalSearch` into commands that navigate. How much of the bar is shown depends on
 * several widths.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { ShellChips, useAlertsSheet } from '#editions/shared/shell/KindShell.tsx'
import { romanUrduTexts } from '#editions/shared/staff/staff.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import type { Command } from '#kit/command.ts'
import { useIsPhone, useNarrowerThan } from '#kit/frame/widths.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { TileMenu } from '#kit/menus/TileMenu.tsx'
import { TopBar } from '#kit/menus/TopBar.tsx'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { searchShortcuts } from '#kit/shells/EditionTopBar.tsx'
import { openSearchPalette } from '#kit/shells/openSearchPalette.tsx'
import { useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import type { AgencyUser } from '../access/agencyUser.ts'
import { modules } from '../access/modules.ts'
import { navigateTo } from '../access/routes.ts'
import { agencySettings, rateKeys, usualRates } from '../access/settings.ts'
import { showRates } from '../access/showRates.tsx'
import { useAccess } from '../access/useAccess.ts'
import { globalSearch, shortestQuery } from './globalSearch.ts'
import { quickActionItems, quickAddItems } from './quickLists.ts'
import { compactBelow, openUserMenu, userName } from './userMenu.ts'

/** Lets the user pick one of the actions: from tiles on a phone, else from a list that the arrows walk. */
export async function openActionMenu(title: string, actions: readonly Command[]): Promise<void> {
  // An empty list gets the notice about missing rights instead of an empty picker.
  if (actions.length === 0) return notice(romanUrduTexts.noRight, true)
  // Each tile's own `open` is replaced by one that closes the sheet with the action's id. The real
  // action runs after that, so it does not open on top of the sheet.
  const asTiles = (close: (id: string) => void) => (
    <TileMenu columns={3} commands={actions.map((action) => ({ ...action, open: () => close(action.id) }))} />
  )
  // The width is read at the moment of the call, because hooks cannot be used outside a component.
  const chosen = await (window.innerWidth < compactBelow
    ? openSheet<string>({ title, content: asTiles })
    : chooseOption({ title, options: actions.map(({ id, label, icon }) => ({ key: id, label, icon })) }))
  // When the picker is left without a choice, no id matches and nothing runs. The first match
  // wins, so ids must differ within a list.
  actions.find(({ id }) => id === chosen)?.open()
}

const openGlobalSearch = (shop: ShopController) =>
  openSearchPalette({
    title: '🔍 Global Search',
    hint: 'Passport, name, PNR, voucher no, group…',
    // Too short a text asks for more letters, so that it is not mistaken for a search without
    // results.
    none: (text) => (text.length < shortestQuery ? 'Kam az kam 2 harf likhein…' : 'Koi result nahi mila.'),
    // `yield*` passes on each pause of `globalSearch` and then takes its return value as the hits,
    // so whoever runs the palette can spread a long search over several steps.
    *find(text) {
      const hits = yield* globalSearch(shop, text)
      // The route is taken out of the hit and kept for `open`; the remaining fields go to the
      // palette as they are.
      return hits.map(({ kind, route: { module, sub, id }, ...hit }) => ({
        ...hit,
        icon: modules[module].icon,
        group: kind,
        open: () => navigateTo(module, sub, id),
      }))
    },
  })

/**
 * Without `onMenu` the bar has no menu button.
 */
export function TourTopBar({ user, onMenu }: { user: AgencyUser; onMenu?: () => void }) {
  const shop = useShopController()
  const isCompact = useNarrowerThan(compactBelow)
  const iconOnly = useNarrowerThan(1100)
  // The widths work in steps: at 1300 pixels the rates and the button labels are both shown, at
  // 1200 the rates are gone, and at 1000 the two action buttons are down to their icons.
  const hasRates = !useNarrowerThan(1250)
  const alerts = useAlertsSheet()
  const shortcut = useShortcutLabels(searchShortcuts)('shell.search')
  // One handler serves both the press and the shortcut, so they cannot drift apart.
  const onOpen = () => void openGlobalSearch(shop)
  useShortcuts(searchShortcuts, { 'shell.search': onOpen })
  return (
    <TopBar
      leading={
        <>
          {onMenu && <Button size="small" icon="menu" label="Menu kholein" iconOnly onPress={onMenu} />}
          {hasRates && (
            <div>
              <RateChips />
            </div>
          )}
        </>
      }
      search={
        isCompact
          ? { hint: 'Search…', onOpen }
          : { hint: 'Search passports, PNRs, agents, vouchers…', shortcut, onOpen }
      }
    >
      <Button
        size="small"
        icon="quick"
        label="Quick Actions"
        iconOnly={iconOnly}
        onPress={() => void openActionMenu('Quick Actions', quickActionItems(shop))}
      />
      <Button
        kind="primary"
        size="small"
        icon="add"
        label="Quick Add"
        iconOnly={iconOnly}
        onPress={() => void openActionMenu('Quick Add', quickAddItems(shop))}
      />
      {!isCompact && <ShellChips />}
      <Button
        size="small"
        icon="user"
        label={userName(user)}
        iconOnly={useIsPhone()}
        onPress={() => void openUserMenu(shop, alerts)}
      />
    </TopBar>
  )
}

function RateChips() {
  const shop = useShopController()
  const settings = useSettings(agencySettings)
  const { isAdmin } = useAccess()
  // Shows the first three rates. An Admin gets chips that open the dialog for all of `rateKeys`,
  // others get plain pills.
  return (
    <Stack row gap={4}>
      {rateKeys.slice(0, 3).map((key) => {
        // `||` and not `??`, so a stored 0 also falls back to the usual rate. A key beginning with
        // `sar` and a stored 75 would read `SAR 75`.
        const text = `${key.slice(0, 3).toUpperCase()} ${settings[key] || usualRates[key]}`
        return isAdmin ? (
          <Chip key={key} label={text} enter="skip" onPress={() => showRates(shop, rateKeys)} />
        ) : (
          <Pill key={key} tone="kind">
            {text}
          </Pill>
        )
      })}
    </Stack>
  )
}

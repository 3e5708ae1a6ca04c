/*
 * Supplies the head and foot of the side menu, a status footer, and the width from which the menu
 * has room beside the page. Name, logo and sync state are read through useShop. When the menu is
 * collapsed, the head shrinks to the logo and the foot to one button.
 */
import { dotted } from '#core/formats/texts.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { supportNumber } from '#kit/files/openOutside.ts'
import { ShopLogo } from '#kit/icons/ShopLogo.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { ShopHead } from '#kit/menus/ShopHead.tsx'
import type { MenuState } from '#kit/shells/EditionShell.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { programVersion } from '#shell/programVersion.ts'
import { agencyDisplayName } from '../papers/letterhead.ts'

/** From this window width on the menu stands beside the page. */
export const wideFrom = 992

export function SidebarHead({ collapsed }: MenuState) {
  const name = useShop(agencyDisplayName)
  // The logo is read before the collapsed check, so that the same hooks run in both forms of the
  // menu.
  const mark = <ShopLogo logo={useShop(shopLogo)} kind="caravo" size={42} />
  return collapsed ? mark : <ShopHead logo={mark} name="Caravo" detail={name} />
}

/** Says `ok` only while the server has everything. */
function SystemState({ ok }: { ok: string }) {
  // Both places that show the state go through this one flag, so they cannot disagree; `ok` is
  // just the wording for the good case.
  const isSynced = useShop(({ sync }) => sync.isSynced)
  return (
    <>
      <Text as="span" size="label" tone={isSynced ? 'success' : 'warning'}>
        ●
      </Text>{' '}
      {isSynced ? ok : 'Sync baqi'}
    </>
  )
}

export function SidebarFoot({ collapsed, toggle }: MenuState) {
  if (collapsed) return <Button kind="quiet" size="small" icon="expand" label="Expand" iconOnly onPress={toggle} />
  // Without a `toggle` there is nothing to collapse, so the link is left out.
  return (
    <Stack row gap={4} justify="space-between">
      <Text size="label" oneLine>
        v{programVersion} • <SystemState ok="System OK" />
      </Text>
      {toggle && <Button kind="link" size="small" label="Collapse" onPress={toggle} />}
    </Stack>
  )
}

export function TourStatusFooter() {
  const name = useShop(agencyDisplayName)
  // The year comes from the device's clock at the time of rendering.
  const credit = dotted(`© ${new Date().getFullYear()} ${name}`, 'Tallivo by Morvendi', supportNumber)
  return (
    <Text as="p" size="label" align="center">
      System Status: <SystemState ok="OK" /> • {credit}
    </Text>
  )
}

import { dotted } from '#core/formats/texts.ts'
import { kinds } from '#core/kinds.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { kindOf } from '#core/shop/shopOptions.ts'
import { useShop } from '#core/shop/useShop.ts'
import type { Command } from '#kit/command.ts'
import { ShopLogo } from '#kit/icons/ShopLogo.tsx'
import { ShopHead } from '#kit/menus/ShopHead.tsx'
import { SideMenu } from '#kit/menus/SideMenu.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import type { ShellNavigation } from '../main/useShellNavigation.tsx'
import css from './DesktopSideMenu.module.css'

interface Props {
  at: ShellNavigation
  commands: readonly Command[]
}

export function DesktopSideMenu({ at, commands }: Props) {
  const kind = useShop(kindOf)
  const logo = useShop(shopLogo)
  const name = useShop(({ prefs }) => prefs.businessName || 'Tallivo')
  const address = useShop(({ prefs }) => prefs.businessAddress)
  const email = useShop(({ account }) => account.email)
  return (
    <SideMenu
      form="gradient"
      commands={commands}
      // a page without a row of its own lies over one that has
      current={commands.some(({ id }) => id === at.marked) ? at.marked : at.tab}
      head={
        <ShopHead
          logo={<ShopLogo logo={logo} kind={kind} size={36} />}
          name={name}
          detail={dotted(kinds[kind].shortName, address)}
        />
      }
      foot={
        <div className={css.foot}>
          <Avatar name={name} size={30} solid />
          <div className={css.texts}>
            <span>{email || name}</span>
            <span>Tallivo</span>
          </div>
        </div>
      }
    />
  )
}

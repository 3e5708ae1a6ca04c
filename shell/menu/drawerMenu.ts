import type { FeatureSwitches } from '#core/account/FeatureSwitches.ts'
import { type BusinessType, readBusinessType } from '#core/kinds.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Command } from '#kit/command.ts'
import { openOutside } from '#kit/files/openOutside.ts'
import type { ShortcutMenu } from '#kit/shortcuts/shortcuts.ts'
import type { Editions } from '../Edition.ts'
import { createMenu, switchId } from './createMenu.ts'
import type { MenuEntry } from './MenuEntry.ts'
import { shellEntries } from './shellEntries.ts'

interface Section {
  title: string
  commands: readonly Command[]
}

/** All tools of the account in sections: those of its kind, of the modules that the server adds, and of every store. */
export function drawerMenu(
  editions: Editions,
  kind: BusinessType,
  features: FeatureSwitches,
  shop?: ShopController,
): Section[] {
  const commandsOf = (rows: readonly MenuEntry[], module?: string) =>
    createMenu({ features, shop, switchOf: (row) => module && switchId(module, row) }).commands(rows)

  const modules = modulesOf(editions, kind, features)
  const sections: Section[] = modules.flatMap(({ module, menus: { ownSection } }) => {
    if (!ownSection) return []
    const title = module === kind ? ownSection.title : `${ownSection.title} (add-on)`
    return { title, commands: [...commandsOf(ownSection.rows, module), ...linksOf(module, features)] }
  })
  // a wallet agent sells no goods until he has phones as an add-on
  const [common] = modules.flatMap(({ module, menus }) =>
    menus.commonSection ? { ...menus.commonSection, module } : [],
  )
  if (common) sections.push({ title: common.title, commands: commandsOf(common.rows, common.module) })
  sections.push({ title: 'Madad', commands: commandsOf([shellEntries.support]) })
  return sections.filter(({ commands }) => commands.length > 0)
}

/** The entry with this id: that of the account's own kind, else of one of its add-on modules. */
export const findEntry = (editions: Editions, kind: BusinessType, features: FeatureSwitches, id: string) =>
  modulesOf(editions, kind, features)
    .flatMap(({ menus }) => Object.values(menus.entries))
    .find((entry) => entry.id === id)

/** The shortcuts of the account's own kind, then those of its add-on modules' screens. */
export function shortcutMenusOf(editions: Editions, kind: BusinessType, features: FeatureSwitches): ShortcutMenu[] {
  const added = modulesOf(editions, kind, features).flatMap(({ menus }) => menus.ownSection?.shortcuts ?? [])
  return [...new Set([...(editions[kind].menus?.shortcuts ?? []), ...added])]
}

/** The account's own kind, then the add-on modules that this version knows. */
const modulesOf = (editions: Editions, kind: BusinessType, features: FeatureSwitches) =>
  [...new Set([kind, ...features.modules])].flatMap((module) => {
    const known = readBusinessType(module)
    const menus = known && editions[known].menus
    return menus ? { module, menus } : []
  })

/** Addresses that the server adds to a module. */
const linksOf = (module: string, features: FeatureSwitches): Command[] =>
  features.extra
    .filter(({ key, type, url, parent }) => {
      return parent === module && type === 'link' && url.startsWith('http') && features.isOn(key)
    })
    .map(({ key, label, url }) => ({
      id: key,
      icon: 'reports',
      label: features.labelFor(key, label),
      isNew: true,
      open: () => openOutside(url),
    }))

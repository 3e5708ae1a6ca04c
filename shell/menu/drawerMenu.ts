import type { FeatureSwitches } from '../../core/account/FeatureSwitches.ts'
import type { BusinessType } from '../../core/kinds.ts'
import type { Command } from '../../kit/command.ts'
import { openOutside } from '../../kit/files/openOutside.ts'
import type { Menu } from './createMenu.ts'
import { type DrawerSection, moduleSections, storeSection } from './drawerSections.ts'

interface Section {
  title: string
  commands: readonly Command[]
}

/** All tools of the account in sections: those of its kind, of the modules that the server adds, and of every store. */
export function drawerMenu(menu: Menu, kind: BusinessType, features: FeatureSwitches): Section[] {
  const toolsOf = (module: string, { rows }: DrawerSection) =>
    menu.commands(rows.map((row) => ({ ...row, switchId: `${module}.${row.key}` })))

  const modules = [...new Set([kind, ...features.modules])].filter((module) => Object.hasOwn(moduleSections, module))
  const sections = modules.map((module) => {
    const section = moduleSections[module]
    const title = module === kind ? section.title : `${section.title} (add-on)`
    return { title, commands: [...toolsOf(module, section), ...linksOf(module, features)] }
  })
  if (kind !== 'easypaisa') sections.push({ title: storeSection.title, commands: toolsOf(kind, storeSection) })
  sections.push({
    title: 'Madad',
    commands: menu.commands([{ id: 'support', icon: 'phone', label: 'Help / Support' }]),
  })
  return sections.filter(({ commands }) => commands.length > 0)
}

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

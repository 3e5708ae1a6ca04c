/*
 * Turns short lists of links into commands that navigate to the agency's pages. All the lists pass
 * through commandsOf, which drops the links that the current shop may not open, so menus can
 * differ in length from the lists written here.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Command } from '#kit/command.ts'
import { modules } from '../access/modules.ts'
import { type Module, mayOpenRoute, navigateTo } from '../access/routes.ts'

type Link = readonly [label: string, module: Module, sub?: string]

/**
 * The label doubles as the command's id, so labels must differ within one list. The icon comes
 * from the module, which means that two links into the same module share it.
 */
const commandsOf = (shop: ShopController, links: readonly Link[]): Command[] =>
  links
    .filter(([, module, sub]) => mayOpenRoute(shop, module, sub))
    .map(([label, module, sub]) => ({
      id: label,
      label,
      icon: modules[module].icon,
      open: () => navigateTo(module, sub),
    }))

export const quickActionItems = (shop: ShopController): Command[] =>
  commandsOf(shop, [
    ['Add Pilgrim', 'mutamers', 'new'],
    ['Create Group', 'groups', 'new'],
    ['Add Package', 'packages', 'new'],
    ['Hotel Voucher', 'vouchers', 'new'],
    ['Issue Ticket', 'tickets', 'new'],
    ['Receive Payment (RV)', 'payments', 'receive'],
    ['Add Expense', 'expenses', 'new'],
    ['Currency Deal', 'currency', 'new'],
    ['POS Sale', 'pos'],
    ['Buy Stock (saman)', 'inventory', 'buy'],
    ['Quick Dashboard', 'quick'],
  ])

export const quickAddItems = (shop: ShopController): Command[] =>
  commandsOf(shop, [
    ['New Ticket', 'tickets', 'new'],
    ['New Mutamer', 'mutamers', 'new'],
    ['New Group', 'groups', 'new'],
    ['Hotel Voucher', 'vouchers', 'new'],
    ['New Agent', 'agents', 'new'],
    ['New Customer', 'customers', 'new'],
    ['Receive Payment', 'payments', 'receive'],
    ['Expense', 'expenses', 'new'],
    ['POS Sale', 'pos'],
    ['Buy Stock', 'inventory', 'buy'],
  ])

/**
 * The order of sections and links matters, because functionKeyMenu flattens them in this order.
 */
const functionKeySections: Record<string, readonly Link[]> = {
  Ticketing: [
    ['New Ticket', 'tickets', 'new'],
    ['Tickets', 'tickets'],
    ['Invoices', 'invoices'],
  ],
  'Umrah & Hajj': [
    ['Mutamers', 'mutamers'],
    ['Groups', 'groups'],
    ['Vouchers', 'vouchers'],
  ],
  Parties: [
    ['Agents', 'agents'],
    ['Suppliers', 'suppliers'],
    ['Payments', 'payments'],
  ],
  Accounts: [
    ['Ledger', 'ledger'],
    ['Expenses', 'expenses'],
    ['Reports', 'reports'],
  ],
}

/** The dashboard's tiles that the function keys open, and how many of them each section has. */
export function functionKeyMenu(shop: ShopController) {
  const sections = Object.entries(functionKeySections).map(([title, links]) => ({
    title,
    commands: commandsOf(shop, links),
  }))
  // The counts are taken after filtering, so they cut the flat command list back into its
  // sections. With one of three Ticketing links withheld, Ticketing counts 2 and the next section
  // starts at index 2. A section with no link left stays, with a count of 0.
  return {
    commands: sections.flatMap(({ commands }) => commands),
    sections: sections.map(({ title, commands }) => ({ title, count: commands.length })),
  }
}

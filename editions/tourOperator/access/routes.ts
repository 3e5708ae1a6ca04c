import type { ShopController } from '#core/shop/ShopController.ts'
import { openTab } from '#kit/shells/openTab.ts'
import { hasAgencyRight } from './agencyUser.ts'
import { featureKeyForModule, isAgencyFeatureOn } from './features.ts'
import type { Module } from './modules.ts'
import { type AgencyRight, type PermissionModule, receiptRights } from './rights.ts'

export type { Module }

/** A page of the agency. Its screen gets it as props; `sub` and `id` are empty when there is none. */
export interface Route {
  module: Module
  sub: string
  id: string
}

/** The one way to a page. The shell refuses a module that is switched off, and a page that the user has no right to. */
export const navigateTo = (module: Module, sub = '', id = ''): void =>
  openTab(module, sub || undefined, id || undefined)

const sharedRights: Record<Exclude<Module, PermissionModule>, PermissionModule> = {
  inv_ticket: 'invoices',
  inv_visa: 'invoices',
  inv_transport: 'invoices',
  inv_general: 'invoices',
  activity: 'users',
  agents: 'clients',
  customers: 'clients',
  payments: 'clients',
  refunds: 'tickets',
  bin: 'tickets',
  oldreports: 'reports',
  booking: 'webtools',
  google: 'webtools',
  pos: 'inventory',
}

/** The permission module whose rights govern a module. */
export const menuGroupForModule = (module: Module): PermissionModule =>
  sharedRights[module as keyof typeof sharedRights] ?? (module as PermissionModule)

/** What a route that opens a form asks for besides the view right: any one of these. */
function formRights(module: Module, sub: string): readonly AgencyRight[] {
  if (sub === 'receive') return receiptRights
  const creates = sub === 'new' || sub.startsWith('new_') || sub === 'buy'
  if (!creates && sub !== 'edit' && sub !== 'reissue') return []
  // Agents and customers are kept by those who may change tickets.
  if (module === 'agents' || module === 'customers') return ['tickets:e']
  // Entry vouchers are kept by those who may write in the ledger.
  const owner = module === 'entryv' ? 'ledger' : menuGroupForModule(module)
  return [`${owner}:${creates ? 'c' : 'e'}`]
}

/** Neither the server nor the agency has switched the module off. */
export const isModuleOn = (shop: ShopController, module: Module): boolean =>
  shop.features.isOn(`caravo.${module}`) && isAgencyFeatureOn(shop, featureKeyForModule(module))

export const isModuleVisible = (shop: ShopController, module: Module): boolean =>
  isModuleOn(shop, module) && hasAgencyRight(shop, `${menuGroupForModule(module)}:v`)

/** Whether `navigateTo` would let the user at work through. */
export function mayOpenRoute(shop: ShopController, module: Module, sub = ''): boolean {
  const rights = formRights(module, sub)
  return isModuleVisible(shop, module) && (rights.length === 0 || hasAgencyRight(shop, ...rights))
}

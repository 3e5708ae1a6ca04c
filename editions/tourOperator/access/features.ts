import { type StaffSource, staffReader } from '#editions/shared/staff/staff.ts'
import { agencyFeatures } from './featureCatalogue.ts'
import type { Module } from './modules.ts'
import { agencySettings } from './settings.ts'

/** Keys that stand for several invoice types, and are on while one of them is. */
const invoiceGroups: Partial<Record<string, readonly string[]>> = {
  'inv_*': ['inv_ticket', 'inv_refund', 'inv_visa', 'inv_transport', 'inv_general', 'inv_quick'],
  'inv_tk*': ['inv_ticket', 'inv_refund'],
  'inv_gq*': ['inv_general', 'inv_quick'],
}

const moduleFeatures: Partial<Record<Module, string>> = {
  invoices: 'inv_*',
  inv_ticket: 'inv_tk*',
  inv_general: 'inv_gq*',
  quick: '',
  reports: '',
  users: '',
  oldreports: '',
  agents: 'tk_agents',
  customers: 'tk_agents',
  payments: 'tk_payments',
  bin: 'tk_bin',
  refunds: 'tickets',
  activity: 't_actlog',
  pos: 'inventory',
}

/** The feature that guards a module; empty for one that cannot be switched off. */
export const featureKeyForModule = (module: Module): string => moduleFeatures[module] ?? module

const switchable = new Set(agencyFeatures.filter(({ alwaysOn }) => !alwaysOn).map(({ key }) => key))

/** `stored` is the settings' map of switches, as any device may have written it. */
export function isFeatureOnIn(stored: Readonly<Record<string, unknown>>, key: string): boolean {
  const group = invoiceGroups[key]
  if (group) return group.some((type) => isFeatureOnIn(stored, type))
  if (!switchable.has(key) || !Object.hasOwn(stored, key)) return true
  return stored[key] === true || stored[key] === 1
}

export const isAgencyFeatureOn = (source: StaffSource, key: string): boolean =>
  isFeatureOnIn(staffReader(source).settings(agencySettings).features, key)

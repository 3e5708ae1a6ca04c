/*
 * Checks which headings, tools and links an account ends up with, given its kind, the server's
 * answer and the entries that are built. The helper drawer turns the answer into switches and
 * returns the sections, and titles reduces them to their headings. Unless a test passes its own
 * entries, there is one for each drawer row, and one for support.
 */
import { expect, test } from 'vitest'
import { FeatureSwitches } from '../../core/account/FeatureSwitches.ts'
import type { BusinessType } from '../../core/kinds.ts'
import { createMenu } from './createMenu.ts'
import { drawerMenu } from './drawerMenu.ts'
import { moduleSections, storeSection } from './drawerSections.ts'
import type { EntryId } from './EntryId.ts'
import { homeTiles } from './homeTiles.ts'
import type { MenuEntry } from './MenuEntry.ts'

const entry = (id: EntryId): MenuEntry => ({ id, icon: '', label: '', run: () => undefined })
const rows = [...Object.values(moduleSections), storeSection].flatMap((section) => section.rows)
/**
 * No section has a support row, so it is added by hand; 'Madad' would otherwise have nothing to
 * show.
 */
const all = [...rows.map((row) => row.id), 'support' as const].map(entry)

function drawer(kind: BusinessType, answer: object, entries = all) {
  const features = new FeatureSwitches().after(answer as Record<string, unknown>)
  return drawerMenu(createMenu(entries, kind, features), kind, features)
}
const titles = (kind: BusinessType, answer = {}, entries = all) =>
  drawer(kind, answer, entries).map(({ title }) => title)

test('an account has the tools of its kind, of every store, and what the server adds', () => {
  // The account's own kind does not appear a second time when the server lists it, and a module
  // that is not known is skipped.
  expect(titles('general', { modules: ['mobile', 'general', 'unknown'] })).toEqual([
    'General Store',
    'Mobile Shop (add-on)',
    'POS Management',
    'Madad',
  ])
  expect(titles('computer')).toEqual(['POS Management', 'Madad'])
  expect(titles('easypaisa')).toEqual(['EasyPaisa / JazzCash', 'Madad'])
})

test('what is switched off, or not built, leaves every menu, and its heading with the last of it', () => {
  // Yields one pair for each row, such as 'garments.offers' with on false, so nothing of the
  // section remains.
  const off = Object.fromEntries(moduleSections.garments.rows.map(({ key }) => [`garments.${key}`, { on: false }]))
  expect(titles('garments', { f: off })).toEqual(['POS Management', 'Madad'])
  // Only customers is built here, so even 'Madad' goes.
  expect(titles('general', {}, [entry('customers')])).toEqual(['POS Management'])

  const features = new FeatureSwitches().after({
    f: { 'mobile.service': { on: false }, 'mobile.repair': { label: 'Karigar' } },
  })
  const tiles = createMenu(all, 'mobile', features).commands(homeTiles('mobile').quickActions)
  expect(tiles.map(({ label }) => label)).toContain('Karigar')
  expect(tiles.map(({ id }) => id)).not.toContain('services')
})

test('links of the server stand in their module, and only web addresses do', () => {
  const link = { key: 'x.a', label: 'Rate list', type: 'link', url: 'https://example.com', parent: 'general' }
  // Each variant breaks one condition: x.b has no web address, and x.c belongs to a module that
  // this account lacks.
  const extra = [link, { ...link, key: 'x.b', url: 'javascript:alert(1)' }, { ...link, key: 'x.c', parent: 'mobile' }]
  const [general, , help] = drawer('general', { extra, sp: 3 })
  expect(general.commands.filter(({ id }) => id.startsWith('x.')).map(({ label }) => label)).toEqual(['Rate list'])
  expect(help.commands[0].label).toBe('Help / Support (3)')
})

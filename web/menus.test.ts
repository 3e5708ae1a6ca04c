import { expect, test } from 'vitest'
import { FeatureSwitches } from '#core/account/FeatureSwitches.ts'
import type { BusinessType } from '#core/kinds.ts'
import { createMenu, drawerSwitchId } from '#shell/menu/createMenu.ts'
import { drawerMenu, findEntry, shortcutMenusOf } from '#shell/menu/drawerMenu.ts'
import type { MenuEntry } from '#shell/menu/MenuEntry.ts'
import { editions } from './editions.ts'

const drawer = (kind: BusinessType, answer = {}) => drawerMenu(editions, kind, new FeatureSwitches().after(answer))
const titles = (kind: BusinessType, answer = {}) => drawer(kind, answer).map(({ title }) => title)

test('an account has the tools of its kind, of every store, and what the server adds', () => {
  expect(titles('general', { modules: ['mobile', 'general', 'unknown'] })).toEqual([
    'General Store',
    'Mobile Shop (add-on)',
    'POS Management',
    'Madad',
  ])
  expect(titles('computer')).toEqual(['POS Management', 'Madad'])
  expect(titles('easypaisa')).toEqual(['EasyPaisa / JazzCash', 'Madad'])
  // who sells phones has customers and suppliers
  expect(titles('easypaisa', { modules: ['mobile'] })).toContain('POS Management')
})

test('what is switched off leaves every menu, and its heading with the last of it', () => {
  const { rows } = editions.garments.menus!.ownSection!
  const off = Object.fromEntries(rows.map((row) => [`garments.${row.switch}`, { on: false }]))
  expect(titles('garments', { f: off })).toEqual(['POS Management', 'Madad'])

  const features = new FeatureSwitches().after({
    f: { 'mobile.service': { on: false }, 'mobile.repair': { label: 'Karigar' } },
  })
  const mobile = editions.mobile.menus!
  const menu = createMenu({ features, switchOf: (entry) => drawerSwitchId('mobile', mobile, entry) })
  const tiles = menu.commands(mobile.tiles.quickActions)
  expect(tiles.map(({ label }) => label)).toContain('Karigar')
  expect(tiles.map(({ id }) => id)).not.toContain('services')
})

test('links of the server stand in their module, and only web addresses do', () => {
  const link = { key: 'x.a', label: 'Rate list', type: 'link', url: 'https://example.com', parent: 'general' }
  const extra = [link, { ...link, key: 'x.b', url: 'javascript:alert(1)' }, { ...link, key: 'x.c', parent: 'mobile' }]
  const [general, , help] = drawer('general', { extra, sp: 3 })
  expect(general.commands.filter(({ id }) => id.startsWith('x.')).map(({ label }) => label)).toEqual(['Rate list'])
  expect(help.commands[0].label).toBe('Help / Support (3)')
})

test("an add-on module brings the entries that the shop lacks, and replaces none of the shop's own", () => {
  const mobile = editions.mobile.menus!
  const added = Object.entries(mobile.entries).map(([id, entry]) => [id, { ...entry, label: 'Add-on' }])
  const all = { ...editions, mobile: { ...editions.mobile, menus: { ...mobile, entries: Object.fromEntries(added) } } }
  const labels = (modules: string[]) =>
    ['counter', 'repairJobs'].map((id) => findEntry(all, 'voltaq', new FeatureSwitches().after({ modules }), id)?.label)
  expect(labels(['mobile', 'unknown'])).toEqual(['Sales', 'Add-on'])
  expect(labels([])).toEqual(['Sales', undefined])
})

test.each([
  ['computer', ['mobile', 'easypaisa'], ['Forms', 'Mobile Sale', 'Transaction']],
  // the full counter and its keys belong to the kind, not to a module
  ['mobile', ['general'], ['Mobile Sale', 'Forms']],
] as const)('%s with the add-ons %j lists the keys of the screens that it has', (kind, modules, expected) => {
  const menus = shortcutMenusOf(editions, kind, new FeatureSwitches().after({ modules }))
  expect(menus.map(({ title }) => title)).toEqual(expected)
})

test.each(Object.entries(editions))('every entry in a menu of %s can be opened by its id', (_, { menus }) => {
  if (!menus) return
  const { tabs, sideMenu, tiles, desktopTiles = tiles, ownSection, commonSection } = menus
  const listed = [tabs, sideMenu, ownSection?.rows ?? [], commonSection?.rows ?? []]
  const placed: MenuEntry[] = [...listed, ...Object.values(tiles), ...Object.values(desktopTiles)].flat()
  const known = Object.values(menus.entries)
  const opensAs = (entry: MenuEntry) => known.some(({ id, screen }) => id === entry.id && screen === entry.screen)
  expect(placed.filter((entry) => !opensAs(entry) || !(entry.screen ?? entry.run))).toEqual([])
})

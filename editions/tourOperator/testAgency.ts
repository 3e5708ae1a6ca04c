import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { talliesOf } from '#core/database/documents/tallies.ts'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { openSession } from '#editions/shared/staff/staff.ts'
import { agencyStaff, staffUsers } from './access/agencyUser.ts'
import { type AgencyRight, rightLetters } from './access/rights.ts'
import { tourOperatorData } from './data.ts'
import { parties } from './parties/party.ts'
import { suppliers } from './parties/supplier.ts'
import { type Batch, openBatch, stampRecord } from './posting/batch.ts'
import { ledgerLines, netBook, postingOf } from './posting/ledgerLine.ts'

/** An empty agency on a real database in memory, with its owner at work. `do` runs its operations. */
export function testAgency() {
  const shop = testShop(tourOperatorData)
  const inBatch = <T>(body: (batch: Batch) => T): T => shop.tx((tx) => body(openBatch(tx, 'login')))
  return {
    ...shop,
    inBatch,
    addParty: (name: string) => inBatch((batch) => stampRecord(batch, parties, { name }).uid),
    addSupplier: (name: string) => inBatch((batch) => stampRecord(batch, suppliers, { name }).uid),
    /** The live lines in the order of their writing: debit key, credit key, amount, description. */
    lines: () =>
      shop
        .tx((tx) => liveDocs(tx, ledgerLines))
        .sort((a, b) => a.no - b.no)
        .map((line) => [postingOf(line).debit, postingOf(line).credit, line.amount, line.desc] as const),
    /** Debits less credits by account key, without those that are 0. */
    balances: () => Object.fromEntries(shop.tx((tx) => talliesOf(tx, netBook))),
    /** From now on a staff user with only these rights is at work. */
    workWith: (...rights: AgencyRight[]) =>
      inBatch((batch) => {
        const modules = ['dashboard', ...rights.map((right) => right.split(':')[0])]
        const flags = (module: string) => rightLetters.map((letter) => rights.includes(`${module}:${letter}` as never))
        const perms = Object.fromEntries(modules.map((module) => [module, flags(module)]))
        openSession(batch.tx, agencyStaff, stampRecord(batch, staffUsers, { name: 'Bilal', role: 'Agent', perms }).uid)
      }),
  }
}

export type TestAgency = ReturnType<typeof testAgency>

/** The agency as its screens would see it now. */
export async function pageOf({ store }: TestAgency): Promise<ShopController> {
  const link = localLink(store)
  const shop = new ShopController(link, { notice: () => {} } as unknown as Ports)
  shop.prefs.load(JSON.parse(await link.readPreferences()))
  await shop.readLists().all
  return shop
}

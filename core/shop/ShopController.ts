import { AccountService } from '../account/AccountService.ts'
import { FeatureSwitches } from '../account/FeatureSwitches.ts'
import type { coreData } from '../data.ts'
import type { DatabaseLink } from '../database/DatabaseLink.ts'
import { type CallsOf, callsOver, type Data } from '../database/operations.ts'
import { isRefused, reportIfIgnored } from '../database/refusal.ts'
import type { Changes } from '../database/Tx.ts'
import { type BusinessType, readBusinessType } from '../kinds.ts'
import { createCart } from '../sales/cart/cart.ts'
import { apiBaseUrl } from '../sync/client/apiBaseUrl.ts'
import { type ApiClient, apiClient } from '../sync/client/apiClient.ts'
import { runSync } from '../sync/runs/runSync.ts'
import { SyncRuns } from '../sync/runs/SyncRuns.ts'
import { startingStatus } from '../sync/runs/syncStatus.ts'
import type { DocsView } from './lists/DocList.ts'
import { ShopLists } from './lists/ShopLists.ts'
import { Prefs } from './Prefs.ts'
import type { Ports } from './ports.ts'
import { Signal } from './Signal.ts'
import { type ShopProfile, shopProfiles } from './shopProfile.ts'

/**
 * The shop as screens use it: its lists, its settings and the operations on its data. There is one for the
 * life of the page. Its actions are functions that take it, each in the folder of its subject.
 */
export class ShopController {
  /** the operations on the shop's data, each one transaction */
  readonly db: CallsOf<typeof coreData>
  readonly prefs: Prefs
  readonly ports: Ports
  readonly link: DatabaseLink
  /** the counter's cart: each change puts a new one in its place */
  cart = createCart()
  /** fires after each change of anything that screens read */
  readonly changes = new Signal()
  /** fires after each operation that left something to be sent */
  readonly queued = new Signal()
  /** who is signed in on this device */
  readonly account: AccountService
  /** the internet server, with the account's login */
  readonly server: ApiClient
  /** how the exchange with the other devices stands, and its runs */
  sync = startingStatus
  readonly runs: SyncRuns
  /** which menu entries the account has */
  features = new FeatureSwitches()
  private readonly lists: ShopLists
  private readonly life = new AbortController()

  constructor(link: DatabaseLink, ports: Ports) {
    this.link = link
    this.ports = ports
    this.lists = new ShopLists(link, this.changed)
    this.db = this.calls<typeof coreData>('')
    this.prefs = new Prefs((values) => this.db.setPreferences(values), this.changed)
    const serverAddress = () => apiBaseUrl(this.prefs.serverUrl)
    this.server = apiClient(serverAddress, (fresh) => this.account.idToken(fresh), ports.fetch)
    this.account = new AccountService(this.prefs, this.server, serverAddress)
    this.runs = new SyncRuns((pull) => runSync(this, pull), this.alive)
  }

  /** The operations of an edition, for its own screens: `shop.calls<typeof mobileData>('mobile')`. */
  calls<D extends Data>(name: D['name']): CallsOf<D> {
    return callsOver<D>(name, async (operation, args) => {
      const { result, changes } = await this.link.run(operation, args)
      await this.take(changes)
      return isRefused(result) ? reportIfIgnored(result, (reason) => this.ports.notice(reason, true)) : result
    })
  }

  /** Reads the settings, which everything else needs first. */
  async readPreferences(): Promise<void> {
    this.prefs.load(JSON.parse(await this.link.readPreferences()))
    this.changed()
  }

  /**
   * Reads the shop's data. The counter can begin to sell when `counter` is done, with goods, customers, master records and
   * tallies; five years of history come after, and wait until `drawn` resolves.
   */
  readLists(drawn?: () => Promise<void>): { counter: Promise<void>; all: Promise<void> } {
    const counter = this.lists.readFirst()
    const all = counter.then(async () => {
      await drawn?.()
      await this.lists.readHistory()
      // The benchmark waits for this mark.
      performance.mark('all lists read')
    })
    // A caller that fails on `counter` never looks at `all`.
    all.catch(() => undefined)
    return { counter, all }
  }

  /** Resolves as soon as the condition holds: `await shop.until(() => shop.docs.loaded(bills))` before an export. */
  until(condition: () => boolean): Promise<void> {
    if (condition()) return Promise.resolve()
    return new Promise((resolve) => {
      const stop = this.changes.listen(() => {
        if (!condition()) return
        stop()
        resolve()
      })
    })
  }

  /** For figures made from all bills and documents: a caller that has not waited for `sales.loaded` fails loudly. */
  needHistory(): void {
    if (!this.sales.loaded) throw new Error('The history is still being read, so this figure would be too small.')
  }

  /** Aborted when this controller ends, which stops timers and other background work. */
  get alive(): AbortSignal {
    return this.life.signal
  }

  /** Gives up a shop whose start failed, so that it does not go on working beside the next one. */
  end(): void {
    this.life.abort()
  }

  readonly changed = (): void => this.changes.emit()

  get products() {
    return this.lists.tables.products.view
  }
  get customers() {
    return this.lists.tables.customers.view
  }
  get suppliers() {
    return this.lists.tables.suppliers.view
  }
  /** Once the bills are loaded, so is every family of documents: what is made from bills needs theirs too. */
  get sales() {
    return this.lists.tables.sales.view
  }
  get saleItems() {
    return this.lists.tables.sale_items.view
  }
  get expenses() {
    return this.lists.tables.expenses.view
  }
  get rentals() {
    return this.lists.tables.rental_bookings.view
  }
  get stockMoves() {
    return this.lists.tables.stock_transactions.view
  }
  get docs(): DocsView {
    return this.lists.docs.view
  }
  get tallies() {
    return this.lists.tallies.view
  }

  get profile(): ShopProfile | undefined {
    return this.docs.get(shopProfiles, 'main')
  }

  /** The account's kind of business; none until it is chosen or has arrived from the account's other devices. */
  get businessKind(): BusinessType | undefined {
    return readBusinessType(this.profile?.businessType)
  }

  /** Applies what an operation has changed. This is the only place that triggers sync and backup. */
  private async take(changes: Changes): Promise<void> {
    this.lists.apply(changes)
    this.prefs.apply(changes.rows.filter((change) => change.table === 'preferences'))
    if (changes.rows.length > 0) this.changed()
    if (changes.queued) this.queued.emit()
    // The operation is stored even if reading fails, so it must not look failed.
    await Promise.all(changes.again.map((table) => this.lists.readAgain(table).catch(console.error)))
  }
}

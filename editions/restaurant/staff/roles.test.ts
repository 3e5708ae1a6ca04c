/*
 * Checks who may run which operation by trying them all as different users. `roads` prepares a
 * restaurant and returns a table of calls, each with the words for who may run it. `openRoads`
 * gives the names that are not refused, `allowedFor` those that the table expects, both in table
 * order, so the lists can be compared directly. The last test checks which sections of the menu a
 * user sees.
 */
import { expect, test } from 'vitest'
import { applyPulledDoc } from '#core/database/documents/documents.ts'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { isRefused } from '#core/database/refusal.ts'
import { restaurantData } from '../data.ts'
import { sections } from '../menu.ts'
import { restaurantOrders } from '../orders/order.ts'
import { restaurantSettingsOf } from '../settings/settings.ts'
import { type TestRestaurant, testRestaurant } from '../testRestaurant.ts'
import { defaultPermissions, type StaffUser, sectionVisibleFor, staffPermissions, staffUsers } from './staffUser.ts'

/** Every operation, with who may run it besides the owner: a role, or a cashier with this permission. */
function roads(shop: TestRestaurant): Record<string, [allowed: string, run: () => unknown]> {
  // All the preparation below happens before `openRoads` changes the user, so it does not depend
  // on the rights under test.
  const { do: run, tables, line } = shop
  const { order, ticket } = shop.order([line('Zinger', 2)], { type: 'delivery', delivery: 100 })
  const other = shop.order([line('Garlic')]).order
  const paid = shop.pay(shop.order([line('Garlic')]).order)
  // This order is paid first and then gets one more line, written straight into its document. That
  // gives `splitOffLate` a line that came after the payment.
  const paidBeforeRound = shop.pay(shop.order([line('Garlic')]).order)
  const withRound = { lines: [...paidBeforeRound.lines, line('Garlic')] }
  run.upsertDoc(restaurantOrders.write(withRound, paidBeforeRound.uid))
  const guest = shop.guestOrder([line('Garlic')])
  run.assignRider(order.uid, 'user_rider')
  // The stock item and the purchase `pur_0` have to exist, so that the roads that change, pay or
  // delete them have something to work on.
  run.saveInventoryItem('stock_1', { name: 'Oil' }, true)
  const purchase = { supplier: '', paid: 0, note: '', lines: [{ s: 'stock_1', q: 1, r: 1 }] }
  run.savePurchase('pur_0', purchase)
  const dish = shop.dish('Zinger').uid
  // The first entry holds words separated by spaces, and one match is enough: 'cashier kitchen' is
  // open to both roles. An empty one matches nobody, which leaves the road to the owner. 'only' is
  // no role or permission, so 'only rider' is matched just like 'rider'. The calls are functions,
  // so building the table runs none of them.
  return {
    createOrder: ['cashier', () => shop.order([line('Zinger')])],
    addOrderRound: ['cashier', () => run.addOrderRound('r', order.uid, [line('Garlic')])],
    payOrder: ['cashier', () => shop.pay(order)],
    'payOrder with a discount': ['discount', () => shop.pay(order, { discount: 50 })],
    'payOrder with a discount and the Admin PIN': ['cashier', () => shop.pay(order, { discount: 50 }, true)],
    keepBillTerms: ['discount', () => run.keepBillTerms(order.uid, { discount: 50, delivery: 0 })],
    'payOrder without the delivery charge': ['discount', () => shop.pay(order, { delivery: 0 })],
    payBackOrder: ['', () => run.payBackOrder(paid.uid, '')],
    'payBackOrder with the Admin PIN': ['cashier', () => run.payBackOrder(paid.uid, '', true)],
    reopenOrder: ['', () => run.reopenOrder(paid.uid)],
    changePayMethod: ['', () => run.changePayMethod(paid.uid, 'Card')],
    cancelOrder: ['cancel_order', () => run.cancelOrder(order.uid, '')],
    removeOrderLine: ['delete_item', () => run.removeOrderLine(order.uid, order.lines[0].id)],
    moveOrderToTable: ['cashier', () => run.moveOrderToTable(other.uid, tables[1].uid)],
    mergeOrders: ['cashier', () => run.mergeOrders(order.uid, other.uid)],
    splitOrder: ['cashier', () => run.splitOrder(order.uid, { [order.lines[0].id]: 1 }, 'order_split')],
    splitOffLate: ['cashier', () => run.splitOffLate(paidBeforeRound.uid)],
    advanceTicket: ['cashier kitchen', () => run.advanceTicket(ticket!.uid, 'cooking')],
    punchQrOrder: ['qr_orders', () => run.punchQrOrder(guest)],
    rejectQrOrder: ['qr_orders', () => run.rejectQrOrder(guest, '')],
    sendCustomerMessage: ['qr_orders', () => run.sendCustomerMessage('note_1', 'all', 'Salam')],
    addMenuItem: ['menu', () => run.addMenuItem('menu_1', { name: 'Chai' })],
    changeMenuItem: ['menu', () => run.changeMenuItem(dish, { price: 1 })],
    deleteMenuItem: ['menu', () => run.deleteMenuItem(dish)],
    saveMenuLists: ['menu', () => run.saveMenuLists({ cats: [] })],
    seedDemoMenu: ['menu', () => run.seedDemoMenu()],
    addTable: ['tables', () => run.addTable('table_1', tables[0])],
    changeTable: ['tables', () => run.changeTable(tables[0].uid, { x: 1 })],
    deleteTable: ['tables', () => run.deleteTable(tables[0].uid)],
    addTableSection: ['tables', () => run.addTableSection('Roof')],
    saveInventoryItem: ['inventory', () => run.saveInventoryItem('stock_1', { counted: 1 })],
    deleteInventoryItem: ['inventory', () => run.deleteInventoryItem('stock_1')],
    savePurchase: ['inventory', () => run.savePurchase('pur_1', purchase)],
    changePurchase: ['inventory', () => run.changePurchase('pur_0', purchase)],
    payPurchase: ['inventory', () => run.payPurchase('pur_0', 1, 'p1')],
    deletePurchase: ['inventory', () => run.deletePurchase('pur_0')],
    assignRider: ['riders', () => run.assignRider(order.uid, 'user_rider')],
    advanceRiderStatus: ['only rider', () => run.advanceRiderStatus(order.uid, 'picked')],
    shareRiderPosition: ['rider', () => run.shareRiderPosition(true)],
    saveRestaurantExpense: ['expenses', () => run.saveRestaurantExpense('e', { amount: 5 }, true)],
    deleteRestaurantExpense: ['expenses', () => run.deleteRestaurantExpense(1)],
    addExpenseCategory: ['expenses', () => run.addExpenseCategory('Pani')],
    ensureQrKey: ['cashier', () => run.ensureQrKey('Shop')],
    restoreExpenses: ['', () => run.restoreExpenses([])],
    addStaffUser: ['', () => run.addStaffUser('user_new', { role: 'owner' })],
    changeStaffUser: ['', () => run.changeStaffUser('user_cashier', { role: 'owner' })],
    deleteStaffUser: ['', () => run.deleteStaffUser('user_kitchen')],
    saveRestaurantSettings: ['', () => run.saveRestaurantSettings({ adminPin: '' })],
    renewQrKey: ['', () => run.renewQrKey()],
    purgeOldDocuments: ['', () => run.purgeOldDocuments()],
    restoreRestaurantDocs: ['', () => run.restoreRestaurantDocs([])],
  }
}

/**
 * The owner's defaults set every permission to true.
 */
const everyPermission = defaultPermissions('owner')

test('the table names every operation', () => {
  // A new operation without a row of its own fails this test. Rows with a longer name, such as
  // 'payOrder with a discount', are further cases of an operation and are not looked at here.
  const operations = restaurantData.operations.flatMap(({ writes }) => Object.keys(writes))
  const named = Object.keys(roads(testRestaurant()))
  expect(operations.filter((name) => !named.includes(name))).toEqual(['logIn', 'logOut'])
})

/** The roads that are not refused. Each is tried on a restaurant of its own. */
function openRoads(become: (shop: TestRestaurant) => void): string[] {
  // This first table serves for its names only; the calls come from the one built below.
  return Object.keys(roads(testRestaurant())).filter((name) => {
    // The roads change data, for example by cancelling or deleting, so one tried earlier could
    // spoil the next. The calls are also bound to the restaurant whose table they come from.
    const shop = testRestaurant()
    const [, run] = roads(shop)[name]
    // This must come after `roads(shop)`, whose preparation a user with few rights could not carry
    // out, and before `run`.
    become(shop)
    return !isRefused(run())
  })
}

/**
 * Whole words are compared, so the role 'rider' does not match the permission 'riders'.
 */
const allowedFor = (...who: string[]) =>
  Object.entries(roads(testRestaurant())).flatMap(([name, [allowed]]) =>
    allowed.split(' ').some((word) => who.includes(word)) ? [name] : [],
  )

const withPermissions = (user: string, permissions: Record<string, boolean>) => (shop: TestRestaurant) => {
  // The order matters: changing a user takes an owner, and after `logIn` the tested user is at
  // work. The permissions are merged over the stored ones, so the case with no permissions relies
  // on a test user who starts without any that open a road.
  shop.do.changeStaffUser(user, { permissions })
  shop.do.logIn(user)
}

// Two halves that differ in every pair of neighbours show a road that asks for the wrong permission.
const halves = [0, 1].map((odd) => staffPermissions.filter((_, at) => at % 2 === odd).map(({ key }) => key as string))

// The three cases are no permission, those at even places and those at odd places. 'menu' stands
// between 'qr_orders' and 'tables': if a menu road asked for 'tables' by mistake, it would be open
// with the even half, where it is not expected, and closed with the odd half.
test.each([[[]], [halves[0]], [halves[1]]])('a cashier with the permissions %j', (keys) => {
  const permissions = Object.fromEntries(keys.map((key) => [key, true]))
  expect(openRoads(withPermissions('user_cashier', permissions))).toEqual(allowedFor('cashier', ...keys))
})

test.each(['kitchen', 'rider'])('a %s user keeps to his own work, whatever permissions he has', (role) => {
  // All permissions are given, yet the kitchen should reach only `advanceTicket`, and the rider
  // only `advanceRiderStatus` and `shareRiderPosition`.
  expect(openRoads(withPermissions(`user_${role}`, everyPermission))).toEqual(allowedFor(role))
})

test('the last user, deleted on another device, can do nothing and is not the owner', () => {
  // The user logs in with every permission, then all staff documents arrive as deleted. They are
  // applied as pulled documents and not through `deleteStaffUser`, which would refuse to remove
  // the user at work. With no staff left, the session must not pass for the owner's.
  const open = openRoads((shop) => {
    withPermissions('user_cashier', everyPermission)(shop)
    shop.tx((tx) => {
      for (const { uid } of liveDocs(tx, staffUsers)) applyPulledDoc(tx, 'qd_cfg', uid, { deleted: true })
    })
  })
  expect(open).toEqual([])
})

test.each<[string, Record<string, boolean>, string]>([
  ['cashier', {}, 'pos billing kds tables'],
  ['cashier', everyPermission, 'dash pos billing kds qr menu tables expenses reports riders'],
  ['owner', {}, 'dash pos billing kds qr menu tables expenses reports users riders settings'],
  ['kitchen', everyPermission, ''],
  ['rider', everyPermission, ''],
])('the sections of a %s', (role, permissions, expected) => {
  const settings = testRestaurant().tx(restaurantSettingsOf)
  // Several sections can share one right, so each right is tested once. The expected texts follow
  // the order in which the rights first appear in `sections`.
  const keys = [...new Set(Object.values(sections).map(({ right }) => right!))]
  // 'users' and 'settings' have no entry in `sectionVisibleFor` and fall back to the owner's role,
  // which is why a cashier with every permission still lacks them.
  expect(keys.filter((key) => sectionVisibleFor(key, { role, permissions } as StaffUser, settings)).join(' ')).toBe(
    expected,
  )
})

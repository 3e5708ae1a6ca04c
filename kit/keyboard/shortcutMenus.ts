/**
 * Holds the table of shortcut actions, grouped into menus, with the default combination of each.
 * Two small helpers at the end build it once, while the module loads. What the user changes is not
 * written here: shortcuts.ts stores it by action id and falls back to these defaults.
 * menusOfKind.ts picks menus by their id, and useCommandKeys.ts pairs the tile actions with the
 * tiles by position, so the ids and the order of the tile actions matter beyond this table.
 */
export interface ShortcutAction {
  /** `<menu>.<name>` */
  id: string
  label: string
  /** the combination until the user changes it, such as "Ctrl+S"; empty for none */
  keys: string
}

/**
 * A menu is also the range in which combinations may not clash, as shortcutRivals compares only
 * actions of the same menu. F9 can therefore stand for both "counter.checkout" and "co.confirm",
 * which are in different menus.
 */
export interface ShortcutMenu {
  id: string
  title: string
  subtitle: string
  actions: ShortcutAction[]
}

// The window keeps F5 (load again) and F11 (full screen) for itself.
const tileKeys = ['F1', 'F2', 'F3', 'F4', 'F6', 'F7', 'F8', 'F9', 'F10', 'F12', 'Shift+F1', 'Shift+F2']

/** The actions behind the first twelve tiles of a function-key menu, in order. */
export const tileActions = tileKeys.map((keys, place) => action(`pc.f${place + 1}`, `Tile ${place + 1}`, keys))

/** All actions whose keys the user can change, by the screen they work on, as the list of shortcuts shows them. */
export const shortcutMenus: ShortcutMenu[] = [
  menu('pc', 'Desktop view', 'Har screen par, aur dashboard par', [
    action('pc.search', 'Search', 'Ctrl+K'),
    action('pc.home', 'Dashboard', 'Alt+D'),
    action('pc.tsale', 'Nayi sale', 'Alt+N'),
    action('pc.stock', 'Stock', 'Alt+S'),
    action('pc.khata', 'Khata', 'Alt+K'),
    action('pc.reports', 'Reports', 'Alt+R'),
  ]),
  menu('tiles', 'Tiles', 'Dashboard ke pehle barah tiles', tileActions),
  // the first five stand at the foot of the counter, the others beside the bill
  menu('counter', 'Counter (POS)', 'Bill banate waqt', [
    action('counter.search', 'Item dhoondein', 'F2'),
    action('counter.edit', 'Line badlein', 'F3'),
    action('counter.hold', 'Hold', 'F6'),
    action('counter.held', 'Ruke hue bills', 'F8'),
    action('counter.checkout', 'CheckOut', 'F9'),
    action('counter.help', 'Keyboard shortcuts', 'F1'),
    action('counter.whole', 'Wholesale Mode', 'F4'),
    action('counter.est', 'Estimate banayein', 'F7'),
    action('counter.ests', 'Estimates', 'Shift+F7'),
    action('counter.clear', 'Cart khaali karein', 'Ctrl+Del'),
  ]),
  menu('co', 'CheckOut', 'Paise lete waqt', [
    action('co.confirm', 'Confirm Sale', 'F9'),
    action('co.customer', 'Customer', 'F2'),
    action('co.method', 'Payment Method', 'F3'),
    action('co.discount', 'Discount', 'F4'),
    action('co.cash', 'Cash Received', 'F6'),
    action('co.split', 'Split payment', 'F7'),
  ]),
  menu('form', 'Forms', 'Item, customer aur doosre forms', [
    action('form.save', 'Save', 'Ctrl+S'),
    action('form.next', 'Save aur agla', 'Ctrl+Enter'),
  ]),
  menu('mob', 'Mobile Sale', 'Mobile ka bill banate waqt', [
    action('mob.help', 'Keyboard shortcuts', 'F1'),
    action('mob.unit', 'Mobile (IMEI) chunein', 'Alt+M'),
    action('mob.extra', 'Accessory chunein', 'Alt+A'),
    action('mob.hold', 'Hold', 'Alt+H'),
    action('mob.recall', 'Ruka hua bill kholein', 'Alt+R'),
    action('mob.bill', 'Bill banayein', 'Ctrl+S'),
  ]),
  menu('md', 'Pharmacy counter', 'Dawai ka bill banate waqt', [
    action('md.search', 'Dawai dhoondein', 'F2'),
    action('md.formula', 'Formula se dhoondein', 'F3'),
    action('md.barcode', 'Barcode', 'F4'),
    action('md.cust', 'Customer', 'F6'),
    action('md.disc', 'Discount', 'F7'),
    action('md.udhaar', 'Udhaar', 'F8'),
    action('md.save', 'Save + Print', 'F9'),
    action('md.given', 'Cash diya', 'F10'),
    action('md.qty', 'Qty badlein', 'Alt+Q'),
    action('md.unit', 'Unit badlein', 'Alt+U'),
    action('md.hold', 'Hold', 'Alt+H'),
    action('md.held', 'Ruke hue bills', 'Alt+R'),
    action('md.wa', 'WhatsApp', 'Alt+W'),
    action('md.clear', 'Bill khaali karein', 'Ctrl+Del'),
  ]),
  menu('hw', 'Hardware counter', 'Hardware ka bill banate waqt', [
    action('hw.search', 'Item dhoondein', 'F2'),
    action('hw.rate', 'Rate badlein', 'F3'),
    action('hw.delivery', 'Delivery', 'F4'),
    action('hw.party', 'Customer / thekedar', 'F6'),
    action('hw.disc', 'Discount', 'F7'),
    action('hw.udhaar', 'Udhaar', 'F8'),
    action('hw.save', 'Save + Print', 'F9'),
    action('hw.given', 'Cash diya', 'F10'),
    action('hw.qty', 'Qty badlein', 'Alt+Q'),
    action('hw.unit', 'Unit badlein', 'Alt+U'),
    action('hw.hold', 'Hold', 'Alt+H'),
    action('hw.held', 'Ruke hue bills', 'Alt+R'),
    action('hw.wa', 'WhatsApp', 'Alt+W'),
    action('hw.quote', 'Quotation banayein', 'Alt+B'),
    action('hw.clear', 'Cart khaali karein', 'Ctrl+Del'),
  ]),
  menu('ap', 'Auto parts counter', 'Parts ka bill banate waqt', [
    action('ap.search', 'Part dhoondein', 'F2'),
    action('ap.rate', 'Rate badlein', 'F3'),
    action('ap.gari', 'Gari', 'F4'),
    action('ap.party', 'Party', 'F6'),
    action('ap.disc', 'Discount', 'F7'),
    action('ap.udhaar', 'Udhaar', 'F8'),
    action('ap.save', 'Save + Print', 'F9'),
    action('ap.bilty', 'Bilty / kiraya', 'F10'),
    action('ap.salesman', 'Salesman', 'F12'),
  ]),
  menu('qd', 'Restaurant order', 'Order likhte waqt', [
    action('qd.search', 'Menu mein dhoondein', 'F2'),
    action('qd.custom', 'Apna item', 'F3'),
    action('qd.table', 'Table', 'F4'),
    action('qd.send', 'Order bhejein', 'F9'),
    action('qd.kot', 'Bhejein + KOT print', 'F10'),
  ]),
  menu('xk', 'Printing order', 'Order likhte waqt', [
    action('xk.line', 'Line add karein', 'F2'),
    action('xk.save', 'Save Order', 'F9'),
  ]),
  menu('shell', 'Search', 'Auto parts, hardware aur pharmacy ki har screen', [
    action('shell.search', 'Search', 'Ctrl+K'),
  ]),
]

/**
 * Has to stay a function declaration: the constants above call it while the module loads, and only
 * hoisting makes it ready by then. A `const` here would throw on import.
 */
function menu(id: string, title: string, subtitle: string, actions: ShortcutAction[]): ShortcutMenu {
  // The array is not copied, so the "tiles" menu and `tileActions` share one; sorting or changing
  // it through either would show in both.
  return { id, title, subtitle, actions }
}

/**
 * For the tiles, the number in the id is the tile's place and not its function key. At index 4 the
 * id is "pc.f5" and the label "Tile 5", but the keys are "F6", because the list of tile keys
 * leaves out F5.
 */
function action(id: string, label: string, keys: string): ShortcutAction {
  // The id must be unique over all menus, since the lookup of a default takes the first match.
  // Renaming one cuts it off from the combination that a user has stored under the old id.
  return { id, label, keys }
}

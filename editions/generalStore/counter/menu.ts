/*
 * Lists the counter's entries for the shop's menu and its keyboard shortcuts. An entry either
 * opens a screen or runs an action on the shop. Other counter files take their key labels from
 * counterShortcuts by id, and the side panel cuts the list after the fifth, so the order matters.
 */
import { shortcutMenu } from '#kit/shortcuts/shortcuts.ts'
import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const counterEntries = menuEntries({
  counter: {
    icon: 'sale',
    label: 'Sales',
    title: 'counter',
    // Loaded when it is needed. The screen's own parts import this file, so a plain import at the
    // top would go in a circle.
    screen: async () => (await import('./CounterScreen.tsx')).CounterScreen,
  },
  estimates: {
    icon: 'quotation',
    label: 'Estimates',
    run: async (shop) => (await import('./parked/estimates.tsx')).openEstimates(shop),
  },
  counterSettings: {
    icon: 'sale',
    label: 'Counter aur bill',
    run: async (shop) => (await import('./openCounterSettings.tsx')).openCounterSettings(shop),
  },
  rentals: {
    icon: 'rental',
    label: 'Rental',
    switch: 'rental',
    screen: async () => (await import('../rentals/RentalsScreen.tsx')).RentalsScreen,
  },
})

/** The first five are shown at the foot of the counter, the others beside the bill. */
export const counterShortcuts = shortcutMenu('Counter (POS)', 'Bill banate waqt', {
  'counter.search': ['Item dhoondein', 'F2'],
  'counter.edit': ['Line badlein', 'F3'],
  'counter.hold': ['Hold', 'F6'],
  'counter.held': ['Ruke hue bills', 'F8'],
  'counter.checkout': ['CheckOut', 'F9'],
  'counter.help': ['Keyboard shortcuts', 'F1'],
  'counter.whole': ['Wholesale Mode', 'F4'],
  'counter.est': ['Estimate banayein', 'F7'],
  'counter.ests': ['Estimates', 'Shift+F7'],
  'counter.clear': ['Cart khaali karein', 'Ctrl+Del'],
})

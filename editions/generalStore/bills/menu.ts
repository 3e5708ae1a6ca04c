import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const billEntries = menuEntries({
  salesList: {
    icon: 'sales_list',
    label: 'Sales List',
    screen: async () => (await import('./SalesListScreen.tsx')).SalesListScreen,
  },
  exchange: {
    icon: 'return',
    label: 'Exchange',
    switch: 'exchange',
    isNew: true,
    screen: async () => (await import('../returns/ExchangeBillList.tsx')).ExchangeBillList,
  },
  creditNotes: {
    icon: 'wallet_green',
    label: 'Credit Note',
    switch: 'creditnotes',
    isNew: true,
    screen: async () => (await import('../returns/CreditNotesScreen.tsx')).CreditNotesScreen,
  },
  returnPolicy: {
    icon: 'closing',
    label: 'Return Policy',
    switch: 'policy',
    screen: async () => (await import('../returns/ReturnPolicyScreen.tsx')).ReturnPolicyScreen,
  },
})

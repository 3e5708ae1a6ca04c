import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const offerEntries = menuEntries({
  offers: {
    icon: 'discount',
    label: 'Sale / Offer',
    switch: 'offers',
    isNew: true,
    screen: async () => (await import('./OffersScreen.tsx')).OffersScreen,
  },
})

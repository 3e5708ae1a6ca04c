import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const installmentEntries = menuEntries({
  installments: {
    icon: 'due_list',
    label: 'Qist',
    switch: 'qist',
    isNew: true,
    screen: async () => (await import('./InstallmentPlansScreen.tsx')).InstallmentPlansScreen,
  },
})

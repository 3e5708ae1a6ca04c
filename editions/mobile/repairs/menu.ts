import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const repairEntries = menuEntries({
  repairJobs: {
    icon: 'repair',
    label: 'Repair Jobs',
    switch: 'repair',
    screen: async () => (await import('./RepairJobsScreen.tsx')).RepairJobsScreen,
  },
  services: {
    icon: 'service',
    label: 'Service',
    switch: 'service',
    isNew: true,
    screen: async () => (await import('../services/ServicesReportScreen.tsx')).ServicesReportScreen,
  },
})

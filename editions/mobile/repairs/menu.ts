import { menuEntries } from '../../../shell/menu/MenuEntry.ts'

export const repairEntries = menuEntries({
  repairJobs: { icon: 'repair', label: 'Repair Jobs', switch: 'repair' },
  services: { icon: 'service', label: 'Service', switch: 'service', isNew: true },
})

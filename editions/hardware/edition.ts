import type { Edition } from '../../shell/Edition.ts'

export const hardwareShop: Edition = {
  unfinished: true,
  home: async () => (await import('./HardwareShell.tsx')).HardwareShell,
}

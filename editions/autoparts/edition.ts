import type { Edition } from '../../shell/Edition.ts'

export const autoPartsShop: Edition = {
  unfinished: true,
  home: async () => (await import('./AutoPartsShell.tsx')).AutoPartsShell,
}

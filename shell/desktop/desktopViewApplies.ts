import type { BusinessType } from '../../core/kinds.ts'

const kinds: readonly BusinessType[] = ['general', 'mobile', 'garments', 'easypaisa']

/** Whether the desktop view takes the place of the phone's layout, on windows wide enough for it. */
export const desktopViewApplies = (kind: BusinessType, isOn: boolean): boolean => isOn && kinds.includes(kind)

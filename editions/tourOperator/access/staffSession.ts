import { changeShared, sharedValue } from '#kit/sharedValue.ts'
import type { AgencyUser } from './agencyUser.ts'

/** What the person at this device has proved since the page was loaded. None of it is stored. */
interface StaffSession {
  /** the lock page was passed */
  unlocked: boolean
  /** the `mdPasswordKey` of the user who typed it */
  costVisibleTo: string
  /** a `twoStepKey` for each code that was accepted */
  twoStepPassed: readonly string[]
}

const nothingProved: StaffSession = { unlocked: false, costVisibleTo: '', twoStepPassed: [] }

export const staffSession = sharedValue(nothingProved)

export const changeStaffSession = (change: Partial<StaffSession>): void => changeShared(staffSession, change)

/** The next user starts afresh, on a device that stays unlocked. */
export const forgetUser = (): void => staffSession.set({ ...nothingProved, unlocked: staffSession.get().unlocked })

export const forgetStaffSession = (): void => staffSession.set(nothingProved)

/** A new MD password asks again whoever knew the old one. */
export const mdPasswordKey = ({ id }: Pick<AgencyUser, 'id'>, md_pass: string) => `${id} ${md_pass}`

type CodeHolder = Pick<AgencyUser, 'id' | 'tfa_secret'>

/** A code counts for the secret it was made from, so a reset or a new secret asks again. */
const twoStepKey = ({ id, tfa_secret }: CodeHolder) => `${id} ${tfa_secret}`

export const markTwoStepPassed = (user: CodeHolder): void =>
  changeStaffSession({ twoStepPassed: [...staffSession.get().twoStepPassed, twoStepKey(user)] })

export const hasTwoStep = ({ tfa_on, tfa_secret }: AgencyUser): boolean => tfa_on && tfa_secret !== ''

export const twoStepPending = (user: AgencyUser, isDueForAll: boolean): boolean =>
  (isDueForAll || hasTwoStep(user)) && !staffSession.get().twoStepPassed.includes(twoStepKey(user))

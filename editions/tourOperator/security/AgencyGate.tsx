import { type ReactNode, useEffect } from 'react'
import { useShop } from '../../../core/shop/useShop.ts'
import { useShared } from '../../../kit/sharedValue.ts'
import { useSettings } from '../../shared/settings/useSettings.tsx'
import { StaffGate } from '../../shared/staff/StaffGate.tsx'
import { agencySettings } from '../books/posting/settings.ts'
import { type AgencyUser, agencyStaff } from './agencyUser.ts'
import { AppLockScreen } from './lock/AppLockScreen.tsx'
import { isLockEnabled } from './lock/biometricLock.ts'
import { StaffLoginScreen } from './StaffLoginScreen.tsx'
import { forgetStaffSession, staffSession, twoStepPending } from './staffSession.ts'
import { TwoStepGateScreen } from './twoStep/TwoStepGateScreen.tsx'

/** The device's lock, the staff login and the one-time code, in this order; behind them the shell. */
export function AgencyGate({ children }: { children: (user: AgencyUser) => ReactNode }) {
  const { unlocked } = useShared(staffSession)
  const isLocked = useShop(isLockEnabled) && !unlocked
  const { tfa_global } = useSettings(agencySettings)
  // Whoever signs in to the account next has proved nothing yet.
  useEffect(() => forgetStaffSession, [])
  if (isLocked) return <AppLockScreen />
  const owesCode = (user: AgencyUser) => twoStepPending(user, tfa_global)
  return (
    <StaffGate
      staff={agencyStaff}
      login={<StaffLoginScreen />}
      access={(user) => JSON.stringify([user.role, user.perms, owesCode(user)])}
    >
      {(user) => (owesCode(user) ? <TwoStepGateScreen user={user} /> : children(user))}
    </StaffGate>
  )
}

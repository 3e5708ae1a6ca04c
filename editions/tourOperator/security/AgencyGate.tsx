/*
 * Picks the screen from the shared staff session, the device's lock setting and the agency's
 * two-step setting. The lock returns early; after it `StaffGate` deals with the login and hands
 * the user to the function below, which shows the code screen or the shell.
 */
import { type ReactNode, useEffect } from 'react'
import { useShop } from '#core/shop/useShop.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { StaffGate } from '#editions/shared/staff/StaffGate.tsx'
import { useShared } from '#kit/sharedValue.ts'
import { type AgencyUser, agencyStaff } from '../access/agencyUser.ts'
import { agencySettings } from '../access/settings.ts'
import { forgetStaffSession, staffSession, twoStepPending } from '../access/staffSession.ts'
import { AppLockScreen } from './lock/AppLockScreen.tsx'
import { isLockEnabled } from './lock/biometricLock.ts'
import { StaffLoginScreen } from './StaffLoginScreen.tsx'
import { TwoStepGateScreen } from './twoStep/TwoStepGateScreen.tsx'

/** The device's lock, the staff login and the one-time code, in this order; behind them the shell. */
export function AgencyGate({ children }: { children: (user: AgencyUser) => ReactNode }) {
  const { unlocked } = useShared(staffSession)
  // `useShop` stands before the `&&` so that the hook runs on each render, whatever `unlocked`
  // says.
  const isLocked = useShop(isLockEnabled) && !unlocked
  const { tfa_global } = useSettings(agencySettings)
  // Whoever signs in to the account next has proved nothing yet.
  useEffect(() => forgetStaffSession, [])
  // This return has to stay below the hooks, as React needs the same ones on each render.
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

import { useMemo } from 'react'
import { useCurrentUser } from '#editions/shared/staff/StaffGate.tsx'
import { agencyStaff, isAdmin } from './agencyUser.ts'
import { type AgencyRight, holdsRight } from './rights.ts'

/** The user at work and what he may do, for a screen that decides which buttons to offer. */
export function useAccess() {
  const user = useCurrentUser(agencyStaff)
  return useMemo(
    () => ({
      user,
      isAdmin: user !== undefined && isAdmin(user),
      can: (right: AgencyRight) => user !== undefined && holdsRight(user, right),
    }),
    [user],
  )
}

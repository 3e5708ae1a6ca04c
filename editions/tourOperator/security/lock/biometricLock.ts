import { useEffect, useState } from 'react'
import type { ShopController } from '#core/shop/ShopController.ts'
import { changeStaffSession } from '../../access/staffSession.ts'
import { jdBioAvailable, jdBioRegister, jdBioVerify, sensorError } from './webAuthentication.ts'

/** A preference of this device: the credential's id while the lock is on. */
const credentialKey = 'jd_lock_credential'

export const isLockEnabled = ({ prefs }: ShopController): boolean => prefs.text(credentialKey) !== ''

/** Answers why the lock stays off, or nothing. */
export async function enableLock({ prefs }: ShopController, email: string): Promise<string | undefined> {
  const answer = await jdBioRegister(email)
  if (answer === 'cancel') return 'Scan nahi hua — lock ON nahi kiya.'
  const error = sensorError(answer)
  if (error !== undefined) return `Lock ON nahi hua: ${error}`
  changeStaffSession({ unlocked: true })
  await prefs.set({ [credentialKey]: answer })
  return undefined
}

export const disableLock = ({ prefs }: ShopController): Promise<void> => prefs.set({ [credentialKey]: undefined })

export const verifyLock = ({ prefs }: ShopController): Promise<string> => jdBioVerify(prefs.text(credentialKey))

/** Whether this device has a sensor; undefined until the browser has answered. */
export function useHasSensor(): boolean | undefined {
  const [hasSensor, setHasSensor] = useState<boolean>()
  useEffect(() => void jdBioAvailable().then(setHasSensor), [])
  return hasSensor
}

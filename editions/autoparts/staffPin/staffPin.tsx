import { type ComponentType, useEffect } from 'react'
import { makeDigest, matchesDigest } from '#core/account/digest.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { digitsOf } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { settingsOf, updateSettings } from '#editions/shared/settings/settingsDocument.ts'
import { OwnerReset } from '#editions/shared/staff/OwnerReset.tsx'
import { booksEntries } from '#editions/shopTemplate/menu.ts'
import { LockedPage } from '#editions/shopTemplate/shell/LockedPage.tsx'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { sharedValue, useShared } from '#kit/sharedValue.ts'
import { Text } from '#kit/typography/Text.tsx'
import { type EntryProps, type MenuEntry, openEntry } from '#shell/menu/MenuEntry.ts'
import { autoParts } from '../kind.ts'

const { settings } = autoParts.families

/**
 * The stored PINs that the owner has typed or set since the start. So the lock is engaged after every start, and again
 * when another PIN arrives from another device.
 */
const known = sharedValue<readonly string[]>([])

const storedPin = (shop: ShopController) => settingsOf(shop, settings).pin
const isLocked = (pin: string, typed: readonly string[]) => pin !== '' && !typed.includes(pin)
const remember = (pin: string) => known.set([...known.get(), pin])

const ownersRight = 'owner'

/** The entry opens only with the PIN, and its page closes when the lock engages. */
export function ownerOnly({ screen, ...entry }: MenuEntry): MenuEntry {
  const guarded = async () => {
    const Screen: ComponentType<EntryProps> | undefined = await screen?.()
    return (props: EntryProps) => (useBooks().hidesCost ? <BackToHome /> : Screen && <Screen {...props} />)
  }
  return { ...entry, right: ownersRight, screen: guarded }
}

/** Under another page this waits until that one is closed, so a sale that is being made there goes on. */
function BackToHome() {
  useEffect(() => openEntry(booksEntries.dash), [])
  return <LockedPage title="Staff lock" />
}

/** The lock for the shell: whether it is engaged, and what to ask before any entry opens. */
export function useStaffLock() {
  const shop = useShopController()
  return {
    locked: isLocked(useShop(storedPin), useShared(known)),
    unlock: ({ right }: MenuEntry) => right !== ownersRight || unlock(shop),
  }
}

/** The owner hands the counter to his staff, or takes it back. */
export async function toggleStaffLock(shop: ShopController): Promise<void> {
  if (isLocked(storedPin(shop), known.get())) return void (await unlock(shop))
  known.set([])
  notice('Staff lock lag gaya')
}

/** Opens all that only the owner may see, until the lock engages again; asks for the PIN while it is engaged. */
async function unlock(shop: ShopController): Promise<boolean> {
  if (!isLocked(storedPin(shop), known.get())) return true
  const typed = await askPin(shop)
  if (typed === undefined) return false
  const stored = storedPin(shop)
  remember(stored)
  // An old backup or device may still hold the digits themselves.
  if (isInClear(stored)) accepted(await storePin(shop, typed))
  return true
}

/** Answers the right PIN, nothing when the user gives up. */
async function askPin(shop: ShopController): Promise<string | undefined> {
  const answer = await openForm({
    title: 'Maalik ka PIN',
    icon: 'lock',
    width: 360,
    closesAtOnce: true,
    saveLabel: 'Kholein',
    values: { pin: '' },
    fields: ({ values, set }) => (
      <>
        <TextField label="PIN" hidden keys="numeric" value={values.pin} onChange={(pin) => set({ pin })} />
        <OwnerReset word="PIN" />
      </>
    ),
    save: async ({ pin }) => ((await isPin(pin.trim(), storedPin(shop))) ? undefined : 'PIN galat hai'),
  })
  return answer?.pin.trim()
}

const isInClear = (stored: string) => /^\d+$/.test(stored)
const isPin = async (typed: string, stored: string) =>
  isInClear(stored) ? typed === stored : matchesDigest(typed, stored)

async function storePin(shop: ShopController, digits: string) {
  const pin = digits && (await makeDigest(digits))
  remember(pin)
  return updateSettings(shop, settings, { pin, hideCost: pin !== '' })
}

const leastDigits = 4

/** Sets the PIN, or removes it when the field is left empty. */
export async function setStaffPin(shop: ShopController): Promise<void> {
  const answer = await openForm({
    title: 'Staff PIN lock',
    icon: 'lock',
    width: 400,
    values: { pin: '' },
    fields: ({ values, set }) => (
      <>
        <TextField
          label="4 hindson ka PIN (khali = band)"
          isPrivate
          keys="numeric"
          value={values.pin}
          onChange={(pin) => set({ pin })}
        />
        <Text size="label">
          PIN lagne ke baad staff ko laagat / profit nahi dikhe ga, aur Settings, Reports, Purchase PIN se khulein ge.
        </Text>
      </>
    ),
    save: async ({ pin }) => {
      const digits = digitsOf(pin)
      // Letters alone are a slip, not the wish to remove the PIN.
      if (pin.trim() !== '' && digits.length < leastDigits) return 'PIN kam se kam 4 hindse'
      return refusalOf(await storePin(shop, digits))
    },
  })
  if (answer) notice(storedPin(shop) ? 'PIN lag gaya' : 'PIN band')
}

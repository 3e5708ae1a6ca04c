/*
 * Logs a second user in while a toast with an action for the first is still open, and checks that
 * `StaffGate` takes the toast away. The session lives in the stub's preferences, and the toast in
 * `shownToast`, outside the React tree.
 */
import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { staffSessionKey } from '#core/account/staffSession.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Signal } from '#core/shop/Signal.ts'
import { ShopContext } from '#core/shop/useShop.ts'
import { showFeedbackAnimation, shownToast } from '#kit/feedback/showFeedbackAnimation.ts'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { StaffGate } from './StaffGate.tsx'
import type { Staff, StaffMember } from './staff.ts'

const users = ['Ali', 'Sana'].map((name) => ({ id: name, name, active: true }))
const staff: Staff<StaffMember, string> = {
  owner: () => users[0],
  users: () => users,
  isOwner: () => false,
  can: () => false,
}

test('what was offered to one user is gone when the next one has logged in', async () => {
  const changes = new Signal()
  const prefs = new Map([[staffSessionKey, 'Ali']])
  const shop = { changes, prefs } as unknown as ShopController
  onTestFinished(
    showInFrame(
      <ShopContext value={shop}>
        <StaffGate staff={staff} login={null}>
          {({ name }) => <h1>{name}</h1>}
        </StaffGate>
      </ShopContext>,
    ),
  )
  await expect.element(page.getByRole('heading', { name: 'Ali' })).toBeVisible()
  showFeedbackAnimation({ kind: 'saved', title: 'Saved', next: [{ label: 'Voucher', icon: 'printer', run: () => {} }] })
  // Proves that the toast was really there; without this the last check would pass even if none
  // had ever been shown.
  await expect.element(page.getByRole('button', { name: 'Voucher' })).toBeVisible()
  prefs.set(staffSessionKey, 'Sana')
  // A plain `Map` tells nobody that it has changed, so the signal is sent by hand after the new
  // name is set.
  changes.emit()
  await expect.element(page.getByRole('heading', { name: 'Sana' })).toBeVisible()
  expect(shownToast.get()).toBeUndefined()
})

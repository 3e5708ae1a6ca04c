import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ownerId } from '#editions/shared/staff/staff.ts'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { logInWithPin } from './StaffLoginScreen.tsx'
import { type StaffUser, staffUsers } from './staffUser.ts'

test('while the owner has no PIN yet, only the password of the account opens his name', async () => {
  const logIn = vi.fn(async () => undefined)
  const rows = [staffUsers.make({ name: 'Sana', role: 'cashier', pin: 'digest' }, 'user_1')]
  const shop = {
    docs: { of: (family: unknown) => ({ rows: family === staffUsers ? rows : [] }), get: () => undefined },
    account: { isOwnPassword: async (password: string) => password === 'secret12' },
    calls: () => ({ logIn }),
  } as unknown as ShopController
  onTestFinished(showInFrame(null))
  const answer = logInWithPin(shop, { id: ownerId } as StaffUser, '1111')
  await page.getByLabelText('Password').fill('1111')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('alert')).toHaveTextContent('Password ghalat hai')
  expect(logIn).not.toHaveBeenCalled()
  await page.getByLabelText('Password').fill('secret12')
  await userEvent.keyboard('{Enter}')
  expect(await answer).toBeUndefined()
  expect(logIn).toHaveBeenCalledExactlyOnceWith(ownerId)
})

import { expect, test } from 'vitest'
import { testShop } from '../database/testShop.ts'

test('a copy of the shop on another computer is a device of its own, and what waits there counts once', () => {
  const { do: shop, tx } = testShop()
  const send = () => shop.nextToSend(0, {}, [])!.opKey
  const computer = (marks: string) => shop.settleOn(marks)
  shop.setPreferences({ lan_role: 'hub' })
  shop.saveProductEntry({ product: { name: 'Chai' } })
  const known = shop.deviceIdentity()
  const waiting = send()
  shop.readyOutbox()

  // A new network card, and a start at which nothing could be found out.
  for (const marks of ['board card', 'board other', '']) expect(computer(marks)).toBe(false)
  expect([shop.deviceIdentity(), tx((open) => open.getPreference('lan_role'))]).toEqual([known, 'hub'])

  expect([computer('another'), computer('another')]).toEqual([true, false])
  const { installId, deviceCode } = shop.deviceIdentity()
  expect([installId === known.installId, deviceCode === known.deviceCode, send()]).toEqual([false, false, waiting])
  expect(tx((open) => open.getPreference('lan_role'))).toBe('off')
})

test('an edit on the copy does not go out with what the first computer may send as well', () => {
  const { do: shop } = testShop()
  const write = (price: number) => shop.upsertDoc({ collection: 'imei', uid: 'x', data: { price } })
  shop.deviceIdentity()
  shop.settleOn('board')
  write(1)
  write(2)
  expect(shop.outboxFigures().pending).toBe(1)
  expect(shop.settleOn('another')).toBe(true)
  write(3)
  expect(shop.outboxFigures().pending).toBe(2)
})

import { expect, test } from 'vitest'
import { testShop } from '../testShop.ts'
import { applyPulledDoc } from './documents.ts'
import { joinTills, markedNumber, moveUp, shownAhead, takePlace, tills } from './numberMark.ts'

/** Devices of one shop, and a server for what they tell each other. */
function newShop(count: number) {
  const server = new Map<string, object>()
  const devices = Array.from({ length: count }, (_, place) => {
    const device = testShop()
    device.do.setPreferences({ install_id: place.toString(36).repeat(32) })
    return device
  })
  type Device = (typeof devices)[number]
  const meet = (...at: Device[]) => {
    for (const { tx } of at)
      tx((open) => {
        for (const { opType, refUid } of open.query<{ opType: string; refUid: string }>('SELECT * FROM pending_sync'))
          opType === 'DOC' ? server.set(refUid, open.getDoc('profile', refUid)!.data) : server.delete(refUid)
        open.query('DELETE FROM pending_sync')
      })
    for (const { tx } of at)
      tx((open) => {
        for (const { uid } of open.listDocs('profile', tills.prefix)) open.removeDoc('profile', uid)
        for (const [uid, data] of server) applyPulledDoc(open, 'profile', uid, { ...data })
        moveUp(open)
      })
  }
  return {
    devices,
    meet: (...at: Device[]) => [1, 2, 3].forEach(() => void meet(...at)),
    pass(hours: number) {
      for (const { source } of devices) source.time += hours * 3_600_000
    },
  }
}
type Device = ReturnType<typeof newShop>['devices'][number]
const numberOf = ({ tx }: Device) => {
  const shown = tx((open) => shownAhead(open, 124))
  expect(tx((open) => markedNumber(open, 124.3))).toBe(shown)
  return shown
}

test('devices that begin in the same second give out different numbers, however many they are', () => {
  const { devices, meet } = newShop(25)
  for (const { tx } of devices) tx(takePlace)
  meet(...devices)
  const numbers = devices.map(numberOf)
  expect(numbers.slice(0, 11)).toEqual([124, 124.1, 124.2, 124.3, 124.4, 124.5, 124.6, 124.7, 124.8, 124.9, 124.11])
  expect(new Set(numbers).size).toBe(25)
  meet(...devices)
  expect(devices.map(numberOf)).toEqual(numbers)
})

test('a counter that sells without a connection keeps its numbers from a phone that joins meanwhile', () => {
  const { devices, meet, pass } = newShop(2)
  const [counter, phone] = devices
  numberOf(counter)
  meet(counter)
  pass(5)
  phone.tx(takePlace)
  meet(phone)
  expect([counter, phone].map(numberOf)).toEqual([124, 124.1])
})

test('a computer that never made papers leaves its place to the counter, and comes behind it if it begins', () => {
  const { devices, meet, pass } = newShop(2)
  const [office, counter] = devices
  office.tx(joinTills)
  pass(1)
  meet(office, counter)
  counter.tx(joinTills)
  meet(office, counter)
  expect(numberOf(counter)).toBe(124.1)
  pass(73)
  numberOf(counter)
  meet(office, counter)
  expect([office, counter].map(numberOf)).toEqual([124.1, 124])
})

test('a phone that makes the first paper of the day does not take the numbers of the counter', () => {
  const { devices, meet, pass } = newShop(2)
  const [counter, phone] = devices
  numberOf(counter)
  meet(counter)
  pass(1)
  phone.tx(takePlace)
  meet(counter, phone)
  pass(13)
  meet(phone)
  numberOf(phone)
  meet(phone)
  expect([counter, phone].map(numberOf)).toEqual([124, 124.1])
})

test('a computer that takes the place of a broken one goes on with its numbers, and a second one keeps its mark', () => {
  const { devices, meet, pass } = newShop(3)
  const [old, second, next] = devices
  for (const device of [old, second, old, second, old]) {
    numberOf(device)
    meet(old, second)
    pass(1)
  }
  pass(73)
  // On the next morning the second counter opens first.
  expect(numberOf(second)).toBe(124.1)
  next.tx(takePlace)
  meet(second, next)
  expect([second, next].map(numberOf)).toEqual([124.1, 124])
  // The old one was only late.
  meet(...devices)
  expect(devices.map(numberOf)).toEqual([124.2, 124.1, 124])
})

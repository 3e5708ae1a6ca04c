import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { HostOperations } from '#core/sync/HostOperations.ts'
import { type HubConfig, LanBridge } from './LanBridge.ts'

const host = {
  startHub: vi.fn<HostOperations['startHub']>(
    async () => '{"ok":true,"info":{"hubId":"h1","devices":[{"token":"t"},7]}}',
  ),
  stopHub: vi.fn<HostOperations['stopHub']>(async () => null),
  flushHub: vi.fn<HostOperations['flushHub']>(async () => 0),
  hubInfo: vi.fn<HostOperations['hubInfo']>(async () => null),
  removeDevice: vi.fn<HostOperations['removeDevice']>(async () => null),
  update: vi.fn<HostOperations['update']>(async () => null),
  changeCounter: vi.fn<HostOperations['changeCounter']>(async () => 5),
  discover: vi.fn<HostOperations['discover']>(async () => '[]'),
  probe: vi.fn<HostOperations['probe']>(async () => null),
}
const login = { hasCloudLogin: true }
const config: HubConfig = {
  uid: 'u1',
  email: 'a@example.com',
  name: () => 'Shop',
  pin: () => '123456',
  cloudUrl: () => 'http://localhost/api/',
  idToken: async () => 'token',
  hasCloudLogin: () => login.hasCloudLogin,
}
const lastUpdate = () => JSON.parse(host.update.mock.lastCall![0])

let bridge: LanBridge
const heard = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  login.hasCloudLogin = true
  bridge = new LanBridge(() => host)
  bridge.changes.listen(heard)
})
afterEach(() => bridge.stop().finally(() => vi.useRealTimers()))

test('a start hands over the account and gives what the Main device says of itself', async () => {
  const info = await bridge.start(config)
  expect(host.startHub.mock.lastCall![0]).toBe(
    '{"uid":"u1","email":"a@example.com","name":"Shop","pin":"123456","cloudUrl":"http://localhost/api/","hasCloudLogin":true,"cloudToken":"token"}',
  )
  expect(info).toMatchObject({ hubId: 'h1', port: 47300, ips: [], devices: [{ token: 't', ip: '', lastSeen: 0 }] })
})

test.each([
  ['{"ok":false,"message":"Login zaroori hai."}', 'Login zaroori hai.'],
  ['{"ok":false}', 'Main device start nahi hua'],
  ['[]', 'Main device start nahi hua'],
])('a refused start: %s', async (answer, message) => {
  host.startHub.mockResolvedValueOnce(answer)
  await expect(bridge.start(config)).rejects.toThrow(message)
  expect(bridge.started).toBe(false)
})

test('while it runs, the token is renewed every two minutes and each change is told once', async () => {
  await bridge.start(config)
  await vi.advanceTimersByTimeAsync(1000)
  expect(lastUpdate().cloudToken).toBe('token')
  expect(heard).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(119_000)
  expect(host.update.mock.calls.filter(([text]) => text.includes('cloudToken'))).toHaveLength(1)
  host.changeCounter.mockResolvedValueOnce(6).mockResolvedValue(6)
  login.hasCloudLogin = false
  await vi.advanceTimersByTimeAsync(1000)
  expect(lastUpdate()).toMatchObject({ hasCloudLogin: false, cloudToken: null })
  expect(heard).toHaveBeenCalledTimes(2)
  await bridge.stop()
  await vi.advanceTimersByTimeAsync(5000)
  expect(host.update).toHaveBeenCalledTimes(121)
})

test('a search keeps only what names a Main device and its place', async () => {
  host.discover.mockResolvedValueOnce('[{"hubId":"h1","host":"10.0.0.2"},{"hubId":"h2"},3]')
  const expected = { hubId: 'h1', host: '10.0.0.2', name: 'Main device', port: 47300, email: '', uidHash: '' }
  expect(await bridge.discover()).toEqual([expected])
  host.discover.mockResolvedValueOnce('{}')
  expect(await bridge.discover()).toEqual([])
})

test('in a mere browser there is nothing to find and nothing to start', async () => {
  const alone = new LanBridge(() => undefined)
  await expect(alone.start(config)).rejects.toThrow('WiFi sync sirf Windows app / Android app mein hai.')
  expect([await alone.discover(), await alone.probe('10.0.0.2', 1), await alone.hubInfo()]).toEqual([
    [],
    undefined,
    undefined,
  ])
  await alone.stop()
})

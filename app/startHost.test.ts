import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { networkInterfaces } from 'node:os'
import { expect, onTestFinished, test } from 'vitest'
import { shortLink } from './openOutside.ts'
import { startHost } from './startHost.ts'

async function host(port = 0) {
  const started = await startHost({
    port,
    page: async (_, response) => void response.end('Tallivo'),
    api: async (_, response) => void response.end('no such address'),
    secret: 's',
    comeForward: async () => {},
  })
  onTestFinished(() => started.close())
  return started
}

test('a message too long for the system is opened by a short address, once', async () => {
  const { address } = await host()
  const bill = `https://example.com/send?text=${'Cheeni 2 kg Rs 290 '.repeat(150)}Total`
  const short = shortLink(new URL(bill).href, address, 2000)
  expect(short.length).toBeLessThan(100)
  // elsewhere a browser that keeps our page for offline use would show that page
  expect(new URL(short).pathname).toMatch(/^\/api\//)
  const follow = () => fetch(short, { redirect: 'manual' })
  expect((await follow()).headers.get('location')).toBe(new URL(bill).href)
  expect(await (await follow()).text()).toBe('no such address')
  expect(shortLink('https://example.com/', address, 2000)).toBe('https://example.com/')
})

const hasNewAddresses = Object.values(networkInterfaces()).some((all) => all?.some(({ address }) => address === '::1'))

test.runIf(hasNewAddresses)(
  'no other program answers for "localhost", whichever of its addresses a browser asks',
  async () => {
    const { port } = new URL((await host()).address)
    for (const name of ['127.0.0.1', '[::1]'])
      expect(await (await fetch(`http://${name}:${port}/`)).text()).toBe('Tallivo')

    const other = createServer()
    onTestFinished(() => void other.close())
    await new Promise<void>((resolve) => other.listen(0, '::1', resolve))
    await expect(host((other.address() as AddressInfo).port)).rejects.toMatchObject({ code: 'EADDRINUSE' })
  },
)

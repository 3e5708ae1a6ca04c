import { onTestFinished, test } from 'vitest'
import { dayOnWifi } from './dayOnWifi.ts'
import { loopbackNetwork } from './loopback.ts'

test('three computers share a day on the Wi-Fi, through a power cut and without internet', async () => {
  const network = await loopbackNetwork()
  onTestFinished(network.close)
  // Generous for a busy machine. `npm run wifi` holds the program to two seconds.
  await dayOnWifi(network, { saleShowsWithin: 9000, isImpatient: true })
})

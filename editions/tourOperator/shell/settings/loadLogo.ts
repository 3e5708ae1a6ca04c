/*
 * Downloads a picture from a typed web address, scales it and stores it as the shop's logo. Once
 * the address looks like http or https, a failing step throws a short reason, and loadLogo turns
 * it into a notice that sends the user to the gallery upload instead.
 */
import { errorText } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { scalePhoto } from '#kit/files/pickPhoto.ts'
import { notice } from '#kit/overlays/notice.ts'
import { logoLimits, mostLogoBytes, saveShopLogo } from '#shell/settings/changeLogo.ts'
import { requireAdmin } from '../../access/agencyUser.ts'

const timeout = 15_000

function fail(reason: string): never {
  throw new Error(reason)
}

async function fetchLogo(address: string): Promise<string> {
  // The signal also covers reading the body, so one limit of 15 seconds spans the whole download.
  const request = fetch(address, { credentials: 'omit', signal: AbortSignal.timeout(timeout) })
  const response = await request.catch(() => fail('address nahi khula'))
  const body = await response.blob()
  if (response.status !== 200 || body.size === 0) fail(`HTTP ${response.status}`)
  if (body.size > mostLogoBytes) fail('logo 150 KB se bara hai')
  return (await scalePhoto(body, logoLimits).catch(() => fail('yeh image nahi hai'))).url
}

/** Makes the picture at a web address the agency's logo. */
export async function loadLogo(shop: ShopController, typed: string): Promise<void> {
  // Stands outside the try, so whatever it throws reaches the caller and not the logo notice.
  requireAdmin(shop)
  const address = typed.trim()
  if (!/^https?:\/\//i.test(address)) return notice('Poora URL likhein (https://…)', true)
  try {
    await saveShopLogo(shop, await fetchLogo(address))
    notice('✅ Logo URL se lag gaya.')
  } catch (error) {
    notice(`Logo nahi laga (${errorText(error)}). Gallery se upload karein.`, true)
  }
}

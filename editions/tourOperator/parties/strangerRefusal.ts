import { sameName } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { newKhata } from '#editions/shared/doubts/newKhata.ts'
import { doubted } from '#kit/overlays/doubted.tsx'
import { listAgencyRecords } from '../access/record.ts'
import { parties } from './party.ts'

/**
 * Why nobody without an account may owe this much under this name: a known party's debt would stand in two places.
 * `field` is where he is chosen.
 */
export async function strangerRefusal(
  shop: ShopController,
  name: string,
  owed: number,
  field = 'Account',
): Promise<string | undefined> {
  if (!isDue(owed)) return undefined
  const known = listAgencyRecords(shop, parties)
  const own = known.find((party) => sameName(party.name, name))
  if (own) return `"${own.name}" ka khata pehle se hai — "${field}" mein chunein.`
  return doubted(newKhata(known, name, `${field} chunein.`))
}

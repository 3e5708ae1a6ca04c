import { refuse } from '#core/database/refusal.ts'
import { dotted, sameName } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { askWhoseKhata } from '#editions/shared/questions/askWhoseKhata.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { listAgencyRecords } from '../access/record.ts'
import { type Party, parties } from './party.ts'

/**
 * In whose khata this much stands that stays open under a typed name: a known party's debt may not stand in two places. None
 * for a stranger. Refuses where the user goes back, and names the `field` in which the party is chosen.
 */
export async function askDebtor(
  shop: ShopController,
  name: string,
  owed: number,
  field = 'Account',
): Promise<Party | undefined> {
  if (!isDue(owed)) return undefined
  const known = listAgencyRecords(shop, parties)
  const wentBack = () => refuse(`${field} chunein.`)
  const namesakes = known.filter((party) => sameName(party.name, name))
  if (namesakes.length > 0) {
    const chosen = await chooseOption({
      title: `"${namesakes[0].name}" ka khata pehle se hai. Baqi kis ke khate mein likhein?`,
      asksForChoice: true,
      options: namesakes.map(({ uid, name, contact, city }) => ({
        key: uid,
        label: name,
        detail: dotted(contact, city),
        icon: 'user' as const,
      })),
    })
    return namesakes.find(({ uid }) => uid === chosen) ?? wentBack()
  }
  const meant = await askWhoseKhata(known, name)
  if (meant === undefined) return wentBack()
  return meant === name ? undefined : known.find((party) => party.name === meant)
}

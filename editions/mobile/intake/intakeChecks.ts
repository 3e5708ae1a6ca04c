import { digitsOf, dotted } from '#core/formats/texts.ts'
import { type ImeiRecord, imeiUnits } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { dateText } from '#kit/formats/dateText.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'
import { unitNumberText } from '../phoneShop.ts'
import { mobileFeatures } from '../settings/mobileSettings.ts'
import { findBlockedImei } from '../stock/blockList.ts'

interface Intake {
  imei: string
  imei2?: string
  /** the seller's; none for a supplier's phone */
  cnic?: string
  editedUid?: string
}

/** The units bought from this seller in the last 30 days. */
function phonesFromCnic(shop: ShopController, { cnic = '', editedUid }: Intake): ImeiRecord[] {
  const digits = digitsOf(cnic)
  const since = Date.now() - 30 * dayLength
  const isTheirs = (unit: ImeiRecord) =>
    unit.addedAt >= since && unit.uid !== editedUid && digitsOf(unit.sellerCnic) === digits
  return digits ? shop.docs.of(imeiUnits).rows.filter(isTheirs) : []
}

/** A blocked number, or a seller who brings many phones. */
export function intakeDoubts(shop: ShopController, intake: Intake): Doubt[] {
  const { on, sellerAlertCount } = mobileFeatures(shop)
  if (!on) return []
  const blocked = [intake.imei, intake.imei2 ?? ''].flatMap((imei) => {
    const listed = findBlockedImei(shop, imei)
    const text = `${unitNumberText(shop, { imei })} aap ki block list mein hai.\nWajah: ${listed?.reason || '-'}\n\nYe phone chori / mashkook ho sakta hai. Phir bhi save karein?`
    return listed ? { title: 'BLOCK LIST WALA IMEI!', text, yes: 'Phir bhi save' } : []
  })
  const earlier = phonesFromCnic(shop, intake)
  if (sellerAlertCount === 0 || earlier.length < sellerAlertCount) return blocked
  const lines = earlier.slice(0, 4).map((unit) => dotted(dateText(unit.addedAt), unit.model, unit.imei))
  return [
    ...blocked,
    {
      title: 'Is CNIC se pehle bhi phone liye hain',
      text: `CNIC ${intake.cnic} se pichle 30 din mein ${earlier.length} phone liye ja chuke hain:\n${lines.join('\n')}\n\nDhyan se check karein. Save karein?`,
      yes: 'Save',
    },
  ]
}

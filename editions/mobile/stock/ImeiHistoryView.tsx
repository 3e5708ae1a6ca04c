/*
 * Displays what lies behind one unit: block-list warning, intake facts, photos, a dated story and
 * the buttons for its papers. The story is put together on each render by `storyOf` from the dates
 * on the unit and from its repair jobs, so no separate log has to be kept in step. The unit's
 * source and status decide which papers and actions are offered. Blocking, unblocking and the
 * return to the supplier change shop data; the return also closes the page.
 */
import { accepted } from '#core/database/refusal.ts'
import { formatDate } from '#core/formats/dates.ts'
import { filledRows } from '#core/receipts/receipt.ts'
import { hasWarranty, type ImeiRecord, unitNumberKeys, whereItWent } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { money } from '#kit/formats/money.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { askText } from '#kit/overlays/askText.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { FactRows } from '#kit/typography/FactRows.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { FormCard } from '../forms/fields.tsx'
import { PhotoSlotGrid, useStoredPhotos } from '../forms/photos.tsx'
import { longDateTime, showWarrantyCard } from '../papers/mobileReceipt.ts'
import { batteryText, iqrarNamaPdf, printUnitStickers, saleAgreementPdf } from '../papers/phonePapers.ts'
import { mobileCalls, numberWord, unitNumberText } from '../phoneShop.ts'
import { type RepairJob, repairJobs, statusLabel } from '../repairs/repairJob.ts'
import { blockImei, findBlockedImei, unblockImei } from './blockList.ts'

/** A unit's photos, its story and its papers. */
export function ImeiHistoryView({ unit }: { unit: ImeiRecord }) {
  const shop = useShopController()
  const jobs = useDocs(repairJobs)
  // Looks up both numbers, so the warning appears even if only the second one was blocked.
  const blocked = useShop((shop) => findBlockedImei(shop, unit.imei, unit.imei2))
  const photos = useStoredPhotos(unit.uid)
  // Only slots that have a stored photo become tiles, and the whole section is left out when there
  // are none.
  const slots = Object.keys(photos)
  // Jobs are gathered in two ways: by the unit's uid, and by number, which also catches a job not
  // linked to this unit's record. A job that matches both ways would come twice; the `Set` keeps
  // it once.
  const ownJobs = new Set([
    ...jobs.where('imeiUid', unit.uid),
    ...unitNumberKeys(unit).flatMap((key) => jobs.where('number', key)),
  ])
  // The status row has text only for a unit returned to its supplier. If no row is left, the card
  // is not drawn.
  const rows = filledRows([
    ['Walid ka naam', unit.sFather],
    ['Pata', unit.sAddress],
    ['Battery', batteryText(unit)],
    ['Saath aaya', unit.withItems.join(', ')],
    ['Status', unit.status === 'supret' ? whereItWent(unit) : ''],
  ])
  // The iqrar nama is for phones not bought from a supplier, the bai nama and warranty card need a
  // sold unit, and stickers need one in stock. A return to the supplier needs both: in stock and
  // supplier as the source.
  return (
    <>
      {blocked && (
        <InfoBox tone="danger" icon="blocked">
          BLOCK LIST mein hai{blocked.reason && `: ${blocked.reason}`}
        </InfoBox>
      )}
      {rows.length > 0 && (
        <Card>
          <FactRows facts={rows} />
        </Card>
      )}
      {slots.length > 0 && (
        <SectionCard title={`Photos (${slots.length})`} icon="photo">
          <PhotoSlotGrid slots={slots} changed={photos} />
        </SectionCard>
      )}
      <FormCard title="Poori kahani" icon="log">
        {storyOf(unit, [...ownJobs]).map(({ at, icon, text }) => (
          <Stack key={`${at} ${text}`} row>
            <IconBadge icon={icon} size={36} />
            <div>
              <Text>{text}</Text>
              {at > 0 && <Text size="label">{formatDate(at, longDateTime)}</Text>}
            </div>
          </Stack>
        ))}
      </FormCard>
      <Stack row wrap gap={8}>
        {unit.source !== 'supplier' && (
          <Button icon="pdf" label="Iqrar nama" onPress={() => iqrarNamaPdf(shop, unit)} />
        )}
        {unit.status === 'sold' && (
          <>
            <Button icon="pdf" label="Bai nama" onPress={() => saleAgreementPdf(shop, unit)} />
            {hasWarranty(unit) && (
              <Button icon="warranty" label="Warranty card" onPress={() => showWarrantyCard(shop, unit)} />
            )}
          </>
        )}
        {unit.status === 'stock' && (
          <>
            <Button icon="barcode" label="Sticker" onPress={() => printUnitStickers(shop, [unit])} />
            {unit.source === 'supplier' && <SupplierReturnButton unit={unit} />}
          </>
        )}
        {blocked ? (
          <Button kind="send" icon="unlock" label="Unblock" onPress={() => unblockImei(shop, unit.imei, unit.imei2)} />
        ) : (
          <Button kind="danger" icon="blocked" label="Block karein" onPress={() => openBlocking(shop, unit)} />
        )}
      </Stack>
    </>
  )
}

interface StoryEvent {
  /**
   * Milliseconds, and the sort key of the story. 0 means no known time: the event sorts to the
   * front and is displayed without a date.
   */
  at: number
  icon: IconKey
  text: string
}

/**
 * Turns the unit's fields and its jobs into one list of events, oldest first.
 */
function storyOf(unit: ImeiRecord, jobs: readonly RepairJob[]): StoryEvent[] {
  const cost = money(unit.purchasePrice)
  // Wording for units that came from a customer, looked up by `source`. A source not listed here
  // falls through to the supplier wording below, with "supplier" standing in for a blank name.
  const intakes: Record<string, string> = {
    used: `Khareeda: ${unit.sellerName} se (${cost})`,
    tradein: `Exchange mein liya: ${unit.sellerName || 'customer'} se`,
  }
  // A step that has not happened gives `false` in place of an event: `soldAt` 0 means no sale
  // line. The unit's arrival is listed in any case.
  const events: (StoryEvent | false)[] = [
    {
      at: unit.addedAt,
      icon: 'purchase',
      text: intakes[unit.source] ?? `Aaya: ${unit.supplier || 'supplier'} se (${cost})`,
    },
    unit.soldAt > 0 && {
      at: unit.soldAt,
      icon: 'sale',
      text: `Bika: ${unit.customerName || 'customer'} ko (${money(unit.soldPrice)})`,
    },
    unit.returnedAt > 0 && { at: unit.returnedAt, icon: 'return', text: 'Customer ne wapas kiya' },
    unit.status === 'supret' && {
      at: unit.supRetAt,
      icon: 'suppliers',
      text: `${whereItWent(unit)} (${money(unit.supRetAmount)})`,
    },
    ...jobs.map(
      (job): StoryEvent => ({
        at: job.createdAt,
        icon: job.claim ? 'warranty' : 'repair',
        text: `${job.claim ? 'Warranty claim' : 'Repair'} #${job.jobNo}: ${job.problem || '-'} (${statusLabel(job.status)})`,
      }),
    ),
  ]
  // The `false` entries must go before the sort reads `at`. `filter` returns a new array, so
  // sorting in place is harmless. With arrival at 100, a repair at 300 and a sale at 200, the
  // order becomes 100, 200, 300; equal times keep the order in which they were listed.
  return events.filter((event) => event !== false).sort((a, b) => a.at - b.at)
}

async function openBlocking(shop: ShopController, unit: ImeiRecord): Promise<void> {
  const reason = await askText({
    title: `${numberWord(shop)} block karein`,
    label: 'Wajah (misal: chori report, police ne poocha)',
    yes: 'Block karein',
  })
  // Compares with `undefined` instead of testing for truth, so an empty reason still blocks the
  // unit. Both numbers go in, to match the lookup and the unblock button, which use both as well.
  if (reason !== undefined) await blockImei(shop, [unit.imei, unit.imei2], reason)
}

/**
 * Asks, returns the unit through `mobileCalls`, then closes the page. `close` is fetched during
 * render because hooks cannot be called inside the click handler.
 */
function SupplierReturnButton({ unit }: { unit: ImeiRecord }) {
  const shop = useShopController()
  const { close } = usePage()
  async function sendBack() {
    const cost = money(unit.purchasePrice)
    // The confirmation names where the money goes: with a supplier on record that khata falls by
    // the purchase price, without one the same amount comes into the galla as cash.
    const then = unit.supplier ? `${unit.supplier} ke khate se ${cost} kam ho jayega` : `${cost} cash galle mein aayega`
    const text = `${unit.model} (${unitNumberText(shop, unit)}) stock se nikal jayega aur ${then}.`
    if (!(await confirm({ title: 'Supplier ko wapas?', text, yes: 'Wapas karein' }))) return
    // Awaited before the page closes and the notice appears, so neither happens if the call or
    // `accepted` throws.
    accepted(await mobileCalls(shop).returnUnitToSupplier(unit.uid))
    close()
    notice('Supplier ko wapas ho gaya')
  }
  return <Button icon="suppliers" label="Supplier ko wapas" onPress={sendBack} />
}

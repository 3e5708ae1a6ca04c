/*
 * Displays one unit with its facts, warranty claims and, with the extra features on, its history,
 * and offers the actions its status allows. The page is opened with a uid and reads the unit from
 * the live documents, so an edit shows at once and a deleted unit leaves an empty state.
 * `useUnitActions` builds the buttons; selling, claims, bills and editing open other screens,
 * while delete and write-off ask first, change the stock through `mobileCalls` and then close the
 * page. Hooks run before the check for a missing unit, so they must cope with `undefined`.
 */
import { accepted, refuse } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import type { LabelValue } from '#core/receipts/receipt.ts'
import {
  hasWarranty,
  type ImeiRecord,
  imeiUnits,
  isLostUnit,
  isUsedUnit,
  lostNote,
  warrantyEnd,
} from '#core/serials/imeiRecord.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { openBill } from '#editions/generalStore/bills/BillViewScreen.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm, confirmDelete } from '#kit/overlays/confirm.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { FactRows } from '#kit/typography/FactRows.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { Columns, FormCard } from '../forms/fields.tsx'
import { PhoneIntakeScreen } from '../intake/PhoneIntakeScreen.tsx'
import { warrantyUntil } from '../papers/phonePapers.ts'
import { mobileCalls, numberWord, unitNumberText } from '../phoneShop.ts'
import { repairEntries } from '../repairs/menu.ts'
import { openRepairJob } from '../repairs/RepairJobScreen.tsx'
import { claimResultLabel, repairJobs } from '../repairs/repairJob.ts'
import { saleEntries } from '../sale/menu.ts'
import { mobileExtraFeaturesOn } from '../settings/mobileSettings.ts'
import { ImeiHistoryView } from './ImeiHistoryView.tsx'
import { owedLess } from './owedLess.ts'

/**
 * Asks for the uid alone, so a caller that holds no full record can open the page too.
 */
export const openUnit = ({ uid }: Pick<ImeiRecord, 'uid'>): Promise<void> => openPage(<ImeiUnitDetail uid={uid} />)

/**
 * The order of the tests matters. A lost unit is caught first, since the later tests look at the
 * status alone and would label it by that. "SOLD" is what remains for a unit that is neither in
 * stock nor returned to the supplier.
 */
export function UnitBadge({ unit }: { unit: ImeiRecord }) {
  if (isLostUnit(unit)) return <Pill tone="danger">GUM</Pill>
  if (unit.status === 'supret') return <Pill tone="danger">WAPAS</Pill>
  if (unit.status !== 'stock') return <Pill>SOLD</Pill>
  return isUsedUnit(unit) ? <Pill tone="warning">USED</Pill> : <Pill tone="success">STOCK</Pill>
}

/** Everything that the shop knows of one unit, and what can be done with it. */
function ImeiUnitDetail({ uid }: { uid: string }) {
  const shop = useShopController()
  // `undefined` once the record is gone, for example when it is deleted while this page is open.
  const unit = useDocs(imeiUnits).get(uid)
  // Finds jobs by the unit's uid only, and ordinary repairs are filtered out. The history view
  // also matches jobs by number, so it can list more.
  const claims = useDocs(repairJobs)
    .where('imeiUid', uid)
    .filter((job) => job.claim)
  const hasExtras = useShop(mobileExtraFeaturesOn)
  // Called before the missing-unit return below, because React needs the same hooks on every
  // render; that is why it accepts `undefined`.
  const actions = useUnitActions(unit)
  if (!unit)
    return (
      <Page title="Mobile">
        <EmptyState icon="phone" title="Ye mobile ab record mein nahi hai." />
      </Page>
    )
  // Coverage ends at the very moment of `warrantyEnd`: an end equal to the current time already
  // counts as over. The badge that uses this is drawn only for a unit that has left the stock and
  // has a warranty.
  const isCovered = warrantyEnd(unit) > Date.now()
  const badges = (
    <Stack row gap={8}>
      {unit.status !== 'stock' && hasWarranty(unit) && (
        <Pill tone={isCovered ? 'success' : 'danger'}>{isCovered ? 'WARRANTY CHALU' : 'WARRANTY KHATAM'}</Pill>
      )}
      <UnitBadge unit={unit} />
    </Stack>
  )
  return (
    <Page title={unit.model} subtitle={unitNumberText(shop, unit)} actions={actions} labelledActions>
      <Columns>
        <Stack>
          <SectionCard title="Detail" icon="phone" trailing={badges}>
            <FactRows facts={unitRows(unit, numberWord(shop))} />
          </SectionCard>
          {claims.length > 0 && (
            <FormCard title={`Warranty claims (${claims.length})`} icon="warranty">
              {claims.map((job) => (
                <Text key={job.uid}>
                  {dotted(dateText(job.createdAt), job.problem || 'Claim', claimResultLabel(job))}
                </Text>
              ))}
            </FormCard>
          )}
        </Stack>
        {hasExtras && <ImeiHistoryView unit={unit} />}
      </Columns>
    </Page>
  )
}

/**
 * Only sources other than a supplier need an entry; anything not found here is displayed as
 * "Supplier".
 */
const sourceLabels: Record<string, string> = { used: 'Purana phone (customer se)', tradein: 'Exchange (trade-in)' }

/**
 * Builds the label and value pairs in display order. Values that do not apply become empty text.
 */
function unitRows(unit: ImeiRecord, word: string): LabelValue[] {
  // 0 stands for "not set" in these fields, so it becomes empty text instead of a price of zero.
  // The purchase price does not go through this helper and is displayed even when it is 0.
  const amount = (value: number) => (value > 0 ? money(value) : '')
  // Without this test a unit never sold, with `soldAt` 0, would get a date at the start of 1970.
  const date = (at: number) => (at > 0 ? dateText(at) : '')
  // `filter(Boolean)` drops a blank part along with its slash: "8" and "128" give "8 / 128", while
  // "8" alone gives "8".
  return [
    [word, unit.imei],
    [`${word} 2`, unit.imei2],
    ['RAM / Storage', [unit.ram, unit.storage].filter(Boolean).join(' / ')],
    ['Rang', unit.color],
    ['PTA', unit.pta],
    ['Halat', unit.condition],
    ['Khareed', money(unit.purchasePrice)],
    ['Sale qeemat', amount(unit.salePrice)],
    ['Kahan se', sourceLabels[unit.source] ?? 'Supplier'],
    ['Supplier', unit.supplier],
    ['Supplier udhaar', amount(unit.supplierUdhaar)],
    ['Bechne wala', unit.sellerName],
    ['Bechne wale ka CNIC', unit.sellerCnic],
    ['Bechne wale ka no.', unit.sellerPhone],
    ['Aaya', date(unit.addedAt)],
    ['Customer', unit.customerName],
    ['Mobile', unit.phone],
    ['Bika', date(unit.soldAt)],
    ['Bikne ki qeemat', amount(unit.soldPrice)],
    ['Warranty', unit.status === 'stock' ? '' : warrantyUntil(unit)],
    ['Wapas aaya', date(unit.returnedAt)],
    ['Note', unit.note],
  ]
}

/**
 * Works out the buttons for the unit's present state, and holds the delete and write-off steps
 * that two of them run.
 */
function useUnitActions(unit: ImeiRecord | undefined): PageAction[] {
  const shop = useShopController()
  const { close } = usePage()
  const menu = useMenu()
  // The bill the unit was sold on. Without a `saleUid`, or if no such sale is found, this is
  // `undefined` and the bill button is left out.
  const sale = useShop((shop) => (unit?.saleUid ? shop.sales.byUid(unit.saleUid) : undefined))
  if (!unit) return []
  const remove = async () => {
    // `owedLess` gets the unit and all units that share its `pbId`. A blank `pbId` is excluded by
    // the filter, or units that have none would be taken for one group.
    const owed = owedLess(
      unit,
      shop.docs.of(imeiUnits).rows.filter(({ pbId }) => pbId !== '' && pbId === unit.pbId),
    )
    // The khata is mentioned only if the amount owed really falls; at 0 the sentence speaks of the
    // stock alone.
    const khata = owed > 0 ? ` aur supplier khata se ${money(owed)} kam ho jayega` : ''
    const text = `${unit.model} (${unitNumberText(shop, unit)}) stock se nikal jayega${khata}.`
    if (!(await confirmDelete({ title: 'Delete karein?', text }))) return
    // Reads the unit afresh, since it may have been sold or removed while the question stood open;
    // `unit` still holds the state from the render.
    if (shop.docs.get(imeiUnits, unit.uid)?.status !== 'stock') refuse('Ye mobile stock mein nahi hai')
    accepted(await mobileCalls(shop).deleteImeiUnit(unit.uid))
    close()
  }
  // Takes a lost, stolen or broken unit out of stock. Unlike `remove` it works out no khata
  // amount, and its text tells the user that cash and supplier khata stay as they are.
  const writeOff = async () => {
    const text = `${unit.model} (${unitNumberText(shop, unit)}) stock se nikal jayega. Galla aur supplier khata nahi badalte.`
    if (!(await confirm({ title: 'Gum, chori ya kharab?', text, yes: 'Stock se nikalein', danger: true }))) return
    accepted(await mobileCalls(shop).writeOffImeiUnit(unit.uid))
    close()
  }
  const inStock = unit.status === 'stock'
  // Each entry is either an action or a falsy value left by a failed condition. Selling and claims
  // also need their menu entry to be present, so a user whose menu lacks it gets no button. Edit
  // has no condition, so a unit that is gone can still be corrected.
  const actions: (PageAction | false | undefined)[] = [
    inStock &&
      menu.has(saleEntries.mobileSale) && {
        label: 'Bechein',
        icon: 'sale',
        kind: 'primary',
        // Opens the sale screen through its menu entry, with this unit's uid as the record to
        // start from.
        run: () => openEntry(saleEntries.mobileSale, { recordId: unit.uid }),
      },
    unit.status === 'sold' &&
      menu.has(repairEntries.repairJobs) && {
        label: 'Warranty claim',
        icon: 'warranty',
        run: () => openRepairJob({ unit }),
      },
    sale && { label: `Bill ${sale.billNumber}`, icon: 'sales_list', run: () => openBill(sale) },
    { label: 'Edit', icon: 'edit', run: () => openPage(<PhoneIntakeScreen unit={unit} />) },
    inStock && { label: lostNote, icon: 'warning', run: writeOff },
    inStock && { label: 'Delete', icon: 'delete', kind: 'danger', run: remove },
  ]
  // Removes both `false` and `undefined`; the latter comes from a missing `sale`.
  return actions.filter((action) => !!action)
}

/*
 * Runs the counter where phones are sold: the screen draws the bill, and a hook holds it in a form
 * and offers the actions that change it. Buttons, shortcut keys and scans lead to the same few
 * actions, so a phone gets onto the bill in the same way from each. Changes are given as functions
 * of the current bill, because pickers and loading take time and the bill may change meanwhile. A
 * finished or held bill leaves an empty form behind for the next customer.
 */
import { useRef, useState } from 'react'
import { productsByBarcode } from '#core/products/productSearch.ts'
import { imeiUnits, unitNumberKey } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { BillViewScreen } from '#editions/generalStore/bills/BillViewScreen.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { WorkColumns } from '#kit/counter/WorkColumns.tsx'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { useScans } from '#kit/keyboard/useScans.ts'
import { inform, notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { KeyCap } from '#kit/shortcuts/KeyCap.tsx'
import { KeyHintsBar } from '#kit/shortcuts/KeyHintsBar.tsx'
import { KeyList } from '#kit/shortcuts/KeyList.tsx'
import { menuShortcutPairs, shortcutLabel, useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { looksLikeImei } from '../forms/fields.tsx'
import { useForm, useSaving } from '../forms/useForm.ts'
import { allUnitsLoaded, numberWord, unitNumberText, unitsNumbered } from '../phoneShop.ts'
import { mobileFeatures } from '../settings/mobileSettings.ts'
import { type ChangeBill, GoodsPart, TermsPart, TotalsSlip } from './counterParts.tsx'
import { forgetHeldBill, heldMobileBills, holdMobileBill } from './heldMobileBills.ts'
import { makeMobileBill } from './makeMobileBill.ts'
import { mobileSaleShortcuts } from './menu.ts'
import {
  emptyMobileBill,
  isEmptyBill,
  type MobileBill,
  mobileBillFigures,
  withAccessory,
  withHeldBill,
  withUnit,
} from './mobileBill.ts'
import { isAccessory, pickAccessory, pickHeldBill, pickUnit } from './pickers.tsx'

/** Sells phones by their IMEI, with accessories, a phone in exchange, a warranty, and cash, udhaar or installments. */
export function MobileCounterScreen({ recordId }: EntryProps) {
  const shop = useShopController()
  const { keys, privacy, on } = useShop(mobileFeatures)
  const isPhone = useIsPhone()
  // Starts hidden each time the screen is opened, and matters only while the privacy setting is
  // on.
  const [isCostRevealed, revealCost] = useState(false)
  const counter = useCounter(recordId)
  const { form, hold, recall } = counter
  // The held bills are not React state. The count is read again at each render, which hold and
  // recall bring about by changing the form.
  const heldCount = heldMobileBills(shop).length
  const labelOf = useShortcutLabels(mobileSaleShortcuts)
  const keyOf: typeof labelOf = (id) => (keys ? labelOf(id) : '')
  const showsCost = !privacy || isCostRevealed
  // Entries that do not apply are false and are filtered out below. The recall button stays while
  // bills are held, even with the feature off, so that they can still be fetched.
  const actions: (PageAction | false)[] = [
    on && { label: 'Hold', icon: 'hold', keys: keyOf('mob.hold'), run: hold },
    (on || heldCount > 0) && {
      label: heldCount > 0 ? `Wapas layein (${heldCount})` : 'Wapas layein',
      icon: 'restore',
      keys: keyOf('mob.recall'),
      run: recall,
    },
    privacy && {
      ...(showsCost ? { label: 'Khareed chhupayein', icon: 'eye_off' } : { label: 'Khareed dikhayein', icon: 'eye' }),
      iconOnly: true,
      run: () => revealCost(!showsCost),
    },
    keys && { label: 'Shortcut keys', icon: 'keyboard', iconOnly: true, run: showShortcutHelp },
  ]
  // Made once and placed either at the bottom of a phone's page or at the foot of the slip, not in
  // both, because it carries the one ref that the shortcut presses.
  const billButton = (
    <Button
      kind="primary"
      size="main"
      wide
      fits
      enter="save"
      label={`Bill banayein • ${money(mobileBillFigures(form.values).total)}`}
      end={!isPhone && <KeyCap light keys={keyOf('mob.bill')} />}
      disabled={isEmptyBill(form.values)}
      ref={counter.billButton}
      onPress={counter.makeBill}
    />
  )
  return (
    <Page
      title="Mobile Sale"
      fills
      noticesAtTitle={!isPhone}
      actions={actions.filter((action) => action !== false)}
      band={keys && <KeyHintsBar hints={menuShortcutPairs(mobileSaleShortcuts)} />}
      bottom={isPhone && billButton}
    >
      <WorkColumns>
        <GoodsPart
          form={form}
          showsCost={showsCost}
          onUnit={counter.addUnit}
          onAccessory={counter.addAccessory}
          onChange={form.update}
        />
        <TermsPart form={form} />
        <TotalsSlip bill={form.values} showsCost={showsCost} foot={!isPhone && billButton} />
      </WorkColumns>
    </Page>
  )
}

const showShortcutHelp = () =>
  openSheet({
    title: 'Shortcut keys',
    icon: 'keyboard',
    width: 400,
    content: () => <KeyList hints={menuShortcutPairs(mobileSaleShortcuts)} />,
    foot: (close) => <Button label="Theek hai" autoFocus onPress={() => close()} />,
  })

/** The bill and what keys, scans and buttons do to it. */
function useCounter(firstUnit: string | undefined) {
  const shop = useShopController()
  const [busy, run] = useSaving()
  // Reads the unit as it is stored at the moment of the call, so a recalled bill can be compared
  // with the present stock record.
  const unitNow = (uid: string) => shop.docs.get(imeiUnits, uid)
  // An id that finds no unit opens the counter with an empty bill.
  const form = useForm(() => {
    const unit = firstUnit && unitNow(firstUnit)
    return unit ? withUnit(emptyMobileBill(), unit) : emptyMobileBill()
  })
  const { values: bill, update } = form
  const billButton = useRef<HTMLButtonElement>(null)

  // Closing the picker without a choice changes nothing. The unit is added to the bill as it is
  // after the wait, not to the one the picker was opened with.
  async function addUnit() {
    const unit = await pickUnit(shop, bill)
    if (unit) update((now) => withUnit(now, unit))
  }
  async function addAccessory() {
    const product = await pickAccessory(shop)
    if (product) update((now) => withAccessory(now, product))
  }
  function hold() {
    // it is being sold
    if (busy) return
    // Asks the form itself, since the bill from the last render may lag behind what was just
    // typed.
    const now = form.latest()
    if (isEmptyBill(now)) return notice('Hold ke liye bill khali hai', true)
    // Must come before the reset. Only units, accessories, customer name and phone are kept, so
    // discount, exchange and payment terms are not part of a held bill.
    holdMobileBill(shop, now)
    form.reset(emptyMobileBill())
    const keys = shortcutLabel(mobileSaleShortcuts, 'mob.recall').replaceAll('+', ' + ')
    inform(`Bill hold ho gaya (${heldMobileBills(shop).length}). ${keys} se wapas layein.`)
  }
  async function recall() {
    // The recalled lines are looked up in the loaded units, and one that is not loaded yet could
    // not be found.
    await allUnitsLoaded(shop)
    const held = await pickHeldBill(shop)
    if (!held) return
    // Taken off the held list before the form changes, so the render that follows shows the lower
    // count and the bill cannot be fetched a second time.
    forgetHeldBill(shop, held)
    update((now) => withHeldBill(now, held, unitNow))
  }
  const makeBill = () =>
    run(async () => {
      const sale = await makeMobileBill(shop, bill)
      // Without a sale the form stays as it is, and the customer's bill can be corrected and tried
      // again.
      if (!sale) return
      // The counter waits under the bill, empty, for the next customer.
      form.reset(emptyMobileBill())
      // Not awaited, so the saving ends here and does not last until the opened page is done.
      void openPage(<BillViewScreen id={sale.id} afterCheckout />)
    })

  // The bill key clicks the real button, so a disabled button, as on an empty bill, ignores the
  // key too.
  useShortcuts(
    mobileSaleShortcuts,
    {
      'mob.help': showShortcutHelp,
      'mob.unit': addUnit,
      'mob.extra': addAccessory,
      'mob.hold': hold,
      'mob.recall': recall,
      'mob.bill': () => billButton.current?.click(),
    },
    { enabled: useShop(mobileFeatures).keys },
  )
  // Scans are taken whether or not the shortcut keys are switched on.
  useScans((code) => takeCode(shop, code, bill, update))
  return { form, addUnit, addAccessory, hold, recall, makeBill, billButton }
}

/** Puts a scanned phone or accessory on the bill; false for a code that is neither. */
function takeCode(shop: ShopController, code: string, bill: MobileBill, update: ChangeBill): boolean {
  // The phone that is taken in exchange may be one that the shop once sold.
  if (bill.hasExchange && unitNumberKey(bill.oldImei) === unitNumberKey(code)) return false
  // One number can belong to several records, such as a phone that was sold and later came back.
  // The one in stock is the one to sell.
  const known = unitsNumbered(shop, code)
  const unit = known.find(({ status }) => status === 'stock')
  const [product] = productsByBarcode(shop, code)
  // The order matters. A unit already on the bill is refused before it could be added twice, and a
  // unit goes before a product with the same code. A product that is not an accessory needs its
  // own number scanned. While the units are still loading, a missing phone proves nothing, so the
  // cashier is asked to scan again before the code is reported as not in stock.
  if (unit && bill.units.some((line) => line.unit.uid === unit.uid)) notice('Ye mobile bill par pehle se hai', true)
  else if (unit) update((now) => withUnit(now, unit))
  else if (product && isAccessory(shop, product)) update((now) => withAccessory(now, product))
  else if (product) notice(`${product.name} ka ${numberWord(shop)} scan karein`, true)
  else if (!shop.docs.loaded(imeiUnits) && looksLikeImei(code))
    notice('Stock abhi load ho raha hai, dobara scan karein', true)
  else if (known.length > 0 || looksLikeImei(code))
    notice(`${unitNumberText(shop, { imei: code })} stock mein nahi hai`, true)
  else return false
  // A code that led only to a notice counts as handled as well.
  return true
}

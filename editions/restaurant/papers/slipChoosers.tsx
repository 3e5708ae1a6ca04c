/*
 * Shows an order's bill, rider slip or kitchen tickets on a sheet, and prints or shares them. Each
 * chooser gathers the text, the pictures and its own print and share actions and hands them to
 * showSlip, which opens a picture sheet or falls back to showTextSlip. Printing from either sheet
 * ends in routePrint, which settles whether the Main device or this one prints; only the bill and
 * KOT functions give it a picture to draw, while showTextSlip gives it text alone.
 */
import { type ReactNode, useRef } from 'react'
import { errorText } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { renderReceiptPicture } from '#documents/picture/renderReceiptPicture.ts'
import { renderWidgetPicture } from '#documents/picture/renderWidgetPicture.ts'
import { receiptStyles, slipStyle } from '#documents/receipt/receiptStyles.ts'
import { receiptWidgetFor } from '#documents/receipt/receiptWidgetFor.tsx'
import { sendReceiptViaWhatsApp } from '#documents/share/sendReceiptViaWhatsApp.ts'
import { shareFile } from '#documents/share/shareFile.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { sendOrCopy } from '#kit/files/openOutside.ts'
import { useOwnWidth } from '#kit/frame/widths.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { inform, notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { dealContents } from '../dishes/menuItem.ts'
import type { KitchenTicket } from '../kitchen/ticket.ts'
import type { RestaurantOrder } from '../orders/order.ts'
import { ticketsOfOrder } from '../orders/orderLists.ts'
import { paperClass, restaurantHead, restaurantSettingsOf } from '../settings/settings.ts'
import { restaurantBillReceipt } from './billReceipt.ts'
import { KotPicture } from './KotPicture.tsx'
import { type PrintKind, routePrint } from './routePrint.ts'
import css from './SlipPreview.module.css'
import { billSlipText, kotSlipText, riderSlipText } from './slipTexts.ts'

const paperStyle = (shop: ShopController) => slipStyle(paperClass(restaurantSettingsOf(shop)))
/**
 * KOT drawings and the scaling of the preview both take their width from here; with two different
 * numbers the slip would no longer fill the preview exactly.
 */
const paperDots = (shop: ShopController) => receiptStyles[paperStyle(shop)].width

interface BillOptions {
  /**
   * Changes titles only, and only while the order is neither paid nor cancelled does the slip text
   * show it; amounts stay the same.
   */
  unpaid?: boolean
  forRider?: boolean
}

/**
 * Builds picture data and text from the same order, so both forms of a bill agree. A cancelled
 * order gets the bill text even for the rider, because only that text carries the cancelled title
 * and the reason.
 */
function billPapers(shop: ShopController, order: RestaurantOrder, { unpaid, forRider }: BillOptions) {
  // Tickets run by number, then by round within a number: 7-2, 8-1, 7-1 becomes 7-1, 7-2, 8-1.
  // toSorted leaves the list from ticketsOfOrder as it was.
  const tickets = ticketsOfOrder(shop, order).toSorted((a, b) => a.no - b.no || a.round - b.round)
  return {
    receipt: restaurantBillReceipt(shop, order, tickets, forRider),
    text: forRider && order.status !== 'cancelled' ? riderSlipText(shop, order) : billSlipText(shop, order, unpaid),
  }
}

export function printOrderBill(shop: ShopController, order: RestaurantOrder, options: BillOptions = {}): Promise<void> {
  const { receipt, text } = billPapers(shop, order, options)
  const title = `${options.forRider ? 'Rider slip' : 'Bill'} ${order.no}`
  return routePrint(shop, {
    kind: 'bill',
    title,
    text,
    done: 'Bill print ho gaya',
    // Passed as a function, so nothing is drawn until it is called; routePrint drops it unused
    // where designPrint is off.
    picture: () => renderReceiptPicture(receipt, paperStyle(shop), true),
  })
}

const kotPictureFor = (shop: ShopController, ticket: KitchenTicket, printing = false) => (
  <KotPicture
    key={ticket.uid}
    ticket={ticket}
    head={restaurantHead(shop)}
    contentsOf={(line) => dealContents(shop, line)}
    width={paperDots(shop)}
    printing={printing}
  />
)

/**
 * A print is drawn at ratio 1 and dithered, one pixel to each dot of the paper width. A shared
 * picture is drawn at ratio 2 without dithering, so that it stays sharp on a screen.
 */
const renderKotPicture = (shop: ShopController, ticket: KitchenTicket, printing: boolean) =>
  renderWidgetPicture(kotPictureFor(shop, ticket, printing), {
    width: paperDots(shop),
    ratio: printing ? 1 : 2,
    dither: printing,
  })

export const printKot = (shop: ShopController, ticket: KitchenTicket): Promise<void> =>
  routePrint(shop, {
    kind: 'kot',
    title: `KOT ${ticket.no}-${ticket.round}`,
    text: kotSlipText(shop, ticket),
    done: 'KOT print ho gaya',
    picture: () => renderKotPicture(shop, ticket, true),
  })

export function showBillPrintChooser(
  shop: ShopController,
  order: RestaurantOrder,
  options: BillOptions = {},
): Promise<void> {
  const { receipt, text } = billPapers(shop, order, options)
  const title = options.forRider ? `Rider slip #${order.no}` : `Bill #${order.no}${options.unpaid ? ' (unpaid)' : ''}`
  return showSlip(shop, {
    title,
    text,
    kind: 'bill',
    pictures: receiptWidgetFor(receipt, paperStyle(shop)),
    // Builds the papers again from the same order and options, so the paper width set at the
    // moment of pressing counts, not the one at opening.
    print: () => printOrderBill(shop, order, options),
    share: () => sendReceiptViaWhatsApp(shop, receipt, () => shareSlipText(text, title)),
  })
}

export async function showKotPrintChooser(shop: ShopController, ofOrder: readonly KitchenTicket[]): Promise<void> {
  // Tickets without lines would print as empty slips, so they are dropped. The filter also makes a
  // new array, which keeps the in-place sort away from the caller's readonly list.
  const tickets = ofOrder.filter(({ lines }) => lines.length > 0).sort((a, b) => a.round - b.round)
  if (tickets.length === 0) return inform('Is order ka koi KOT nahi')
  // The number is that of the earliest round: rounds 1 and 2 of KOT 7 give "KOT #7 (2 rounds)".
  const title = `KOT #${tickets[0].no}${tickets.length > 1 ? ` (${tickets.length} rounds)` : ''}`
  await showSlip(shop, {
    title,
    text: tickets.map((ticket) => kotSlipText(shop, ticket)).join('\n'),
    kind: 'kot',
    pictures: tickets.map((ticket) => kotPictureFor(shop, ticket)),
    print: async () => {
      // Each ticket is a print job of its own, awaited in turn so the rounds come out in order. If
      // one rejects, the later ones are not started.
      for (const ticket of tickets) await printKot(shop, ticket)
    },
    share: async () => {
      // One file per ticket, and the next is drawn only after the previous share has ended. A
      // rejection stops the loop and reaches the share button, which shows its text.
      for (const ticket of tickets) {
        const { png } = await renderKotPicture(shop, ticket, false)
        await shareFile(png, `KOT_${ticket.no}_R${ticket.round}.png`, `${restaurantHead(shop).shopName} • ${title}`)
      }
    },
  })
}

interface PictureSlip {
  title: string
  text: string
  kind: PrintKind
  pictures: ReactNode
  print: () => Promise<unknown>
  share: () => Promise<unknown>
}

/** The slip as a picture, or as text where the restaurant prints no pictures. */
function showSlip(shop: ShopController, { title, text, kind, pictures, print, share }: PictureSlip): Promise<void> {
  // The text sheet brings its own print and share, so those passed in go unused here. Several KOT
  // rounds then print as one job with their texts joined.
  if (!restaurantSettingsOf(shop).designPrint) return showTextSlip(shop, title, text, kind)
  return openSheet({
    title,
    width: 440,
    content: () => (
      <SlipPreview title={title} width={paperDots(shop)}>
        {pictures}
      </SlipPreview>
    ),
    // The sheet closes only once print has resolved; after a rejection it stays open, so the user
    // can press again or choose the text instead.
    foot: (close) => (
      <>
        <Button label="Text" icon="text" iconOnly onPress={() => showTextSlip(shop, title, text, kind)} />
        <Button
          label={innerWidth < 600 ? 'Share' : 'WhatsApp / Share'}
          icon="share"
          onPress={() => share().catch((error) => notice(`Share nahi hua: ${errorText(error)}`, true))}
        />
        <Button label="Print" icon="printer" kind="primary" autoFocus onPress={() => print().then(() => close())} />
      </>
    ),
  })
}

/** `actions` are what else can be done with the record of the slip. */
export function showTextSlip(
  shop: ShopController,
  title: string,
  text: string,
  kind: PrintKind = 'bill',
  actions?: (close: () => void) => ReactNode,
): Promise<void> {
  // No picture is passed, so this prints as text even where designPrint is on. That is what the
  // Text button of the picture sheet relies on.
  const print = () => routePrint(shop, { kind, title, text, done: 'Print ho gaya' })
  return openSheet({
    title,
    width: 460,
    content: (close) => (
      <Stack gap={12}>
        <SlipPreview title={title}>
          <pre className={css.text}>{text}</pre>
        </SlipPreview>
        {actions?.(close)}
      </Stack>
    ),
    foot: (close) => (
      <>
        <Button
          label="PDF"
          icon="pdf"
          onPress={async () => (await import('./pdfPapers.ts')).saveSlipPdf(text, title)}
        />
        <Button label="Share" icon="share" onPress={() => shareSlipText(text, title)} />
        <Button label="Print" icon="printer" kind="primary" autoFocus onPress={() => print().then(() => close())} />
      </>
    ),
  })
}

/** Pictures of the given width are scaled to fit. */
function SlipPreview({ title, width, children }: { title: string; width?: number; children: ReactNode }) {
  // This div is rendered even before its width is known, since it is the thing being measured.
  // Pictures wait until space is above 0 and are then zoomed by space / width: 288 free pixels for
  // a 576-dot slip give 0.5. Without a width the children appear at once and unscaled.
  const inner = useRef<HTMLDivElement>(null)
  const space = useOwnWidth(inner)
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, and the keyboard has to reach it
    <section className={css.preview} aria-label={title} tabIndex={0}>
      <div ref={inner}>{width ? space > 0 && <div style={{ zoom: space / width }}>{children}</div> : children}</div>
    </section>
  )
}

/** A computer without a share sheet gets the text on its clipboard. */
async function shareSlipText(text: string, title: string): Promise<void> {
  // navigator.share rejects when the user dismisses the share sheet, so the rejection is swallowed
  // instead of surfacing as an error.
  if (navigator.share) await navigator.share({ title, text }).catch(() => undefined)
  else await sendOrCopy('', text, 'Slip copy ho gayi')
}

/*
 * Shows how a bill will look: slip and digital style side by side in a sheet, then the A4 page on
 * request. The same receipt data feeds all three frames, so they differ in style only. The sheet's
 * foot also lets the user add or change the logo.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { ReceiptPreviewFrame } from '#documents/receipt/ReceiptPreviewFrame.tsx'
import { slipStyle } from '#documents/receipt/receiptStyles.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import type { Edition } from '../Edition.ts'
import { logoTexts, pickShopLogo } from './changeLogo.ts'
import css from './openReceiptPreview.module.css'
import { sampleBill } from './sampleReceipt.ts'

function LogoButton() {
  const shop = useShopController()
  // Read through useShop rather than passed in, so the label can turn from adding to changing
  // while the sheet is open.
  const hasLogo = useShop(shopLogo) !== undefined
  const { add, change } = useShop(logoTexts)
  return <Button icon="photo" label={hasLogo ? `Logo: ${change}` : add} onPress={() => pickShopLogo(shop)} />
}

/** Shows a sample receipt as it is printed and as it is shared. */
export async function openReceiptPreview(shop: ShopController, edition: Edition): Promise<void> {
  // An edition may bring its own sample. If it has no such method, or the method yields nothing, a
  // sale is made up from its sampleItems, or from the default groceries if those are missing too.
  const receipt = (await edition.sampleReceipt?.(shop)) ?? sampleBill(shop, edition.sampleItems)
  const wantsPage = await openSheet<boolean>({
    title: 'Aap ki receipt',
    subtitle: 'Printer ki slip, aur WhatsApp par jane wali',
    width: 760,
    content: () => (
      // biome-ignore lint/a11y/noNoninteractiveTabindex: it is longer than the window, and the keyboard has to reach it
      <section className={css.designs} aria-label="Receipt" tabIndex={0}>
        <ReceiptPreviewFrame receipt={receipt} style={slipStyle(shop.prefs.paperSize)} />
        <ReceiptPreviewFrame receipt={receipt} style="digital" />
      </section>
    ),
    foot: (close) => (
      <>
        <LogoButton />
        <Button icon="a4" label="A4 page dekhein" onPress={() => close(true)} />
      </>
    ),
  })
  // Only the A4 button closes with true; leaving the sheet in another way ends here.
  if (!wantsPage) return
  await openPage(
    <Page title="A4 bill">
      <ReceiptPreviewFrame receipt={receipt} style="a4" />
    </Page>,
  )
}

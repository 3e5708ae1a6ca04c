/*
 * Asks how a receipt should go out, then sends it as text or as a picture in the chosen style. The
 * text way is left to the caller's function; the picture way renders the receipt, adds a caption
 * and passes both to shareFile. The language of the receipt decides the words of the dialog, the
 * progress and the notices.
 */
import { errorText } from '#core/formats/texts.ts'
import { type ReceiptData, type ReceiptStyle, speaksEnglish } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { withShopLogo } from '#core/shop/shopLogo.ts'
import { supportNumber } from '#kit/files/openOutside.ts'
import { chooseOption, type Option } from '#kit/overlays/chooseOption.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { withProgress } from '../background/withProgress.tsx'
import { renderReceiptPicture } from '../picture/renderReceiptPicture.ts'
import { receiptStyleLabel } from '../receipt/receiptStyleLabel.ts'
import { shareFile } from './shareFile.ts'
import { receiptCaption, receiptFileName } from './shareReceiptPicture.ts'

/**
 * The shape of this object is also the type of the English one, so a text added here must be added
 * there too. The details need an entry for every receipt style.
 */
const texts = {
  title: 'WhatsApp par bhejein',
  text: 'Sirf text',
  textDetail: 'Halka message, bina tasveer',
  making: 'Receipt ki tasveer ban rahi hai...',
  noPicture: 'Tasveer nahi bani: ',
  notShared: 'Share nahi hua: ',
  details: {
    digital: 'Mobile par khoobsurat, har cheez saaf',
    thermal58: 'Chhoti parchi jaisi, kam data',
    thermal80: 'Bari parchi jaisi',
    a4: 'Daftar aur company ke liye, print ho sakta hai',
  } satisfies Record<ReceiptStyle, string>,
}

const englishTexts: typeof texts = {
  title: 'Send on WhatsApp',
  text: 'Text only',
  textDetail: 'Light message, no picture',
  making: 'Making the picture...',
  noPicture: 'Picture failed: ',
  notShared: 'Share failed: ',
  details: {
    digital: 'Made for phones, everything clear',
    thermal58: 'Like a small slip, little data',
    thermal80: 'Like a wide slip',
    a4: 'For offices and companies, ready to print',
  },
}

const credit = supportNumber ? `Software: Tallivo • WhatsApp ${supportNumber}` : 'Software: Tallivo'

/**
 * The order of these keys is the order in which the styles are offered.
 */
const icons = { digital: 'phone', thermal58: 'sales_list', thermal80: 'sales_list', a4: 'a4' } as const
const styles = Object.keys(icons) as ReceiptStyle[]

/**
 * Lets the user choose how a receipt goes to the customer and sends it. `sendText` sends it as a plain message; without
 * it only pictures are offered. True when something was sent or saved.
 */
export async function sendReceiptViaWhatsApp(
  shop: ShopController,
  receipt: ReceiptData,
  sendText?: () => unknown,
): Promise<boolean> {
  const said = speaksEnglish(receipt) ? englishTexts : texts
  const options: Option<ReceiptStyle | 'text'>[] = styles.map((style) => ({
    key: style,
    icon: icons[style],
    label: receiptStyleLabel(style, receipt),
    detail: said.details[style],
  }))
  // The text option comes last, after the pictures.
  if (sendText) options.push({ key: 'text', icon: 'text', label: said.text, detail: said.textDetail })
  const chosen = await chooseOption({
    title: said.title,
    subtitle: `${receipt.title} • ${receipt.billNo}`,
    icon: 'whatsapp',
    options,
  })
  // Closing the dialog without a choice sends nothing.
  if (!chosen) return false
  if (chosen === 'text') {
    await sendText?.()
    return true
  }
  // The logo is added only here, as the text message has no use for it.
  return sendPicture(withShopLogo(shop, receipt), chosen, said)
}

async function sendPicture(receipt: ReceiptData, style: ReceiptStyle, said: typeof texts): Promise<boolean> {
  // Holds the beginning of the notice for the step under way. It changes once the picture exists,
  // so one catch can tell a failed picture from a failed share.
  let failure = said.noPicture
  try {
    const picture = await withProgress(said.making, () => renderReceiptPicture(receipt, style))
    // No picture and no error ends quietly, without a notice.
    if (!picture) return false
    failure = said.notShared
    const caption = `${receiptCaption(receipt)}\n${credit}`
    const outcome = await shareFile(picture.png, receiptFileName(receipt, style), caption)
    // A saved file counts as success; a cancelled or failed share gives false.
    return outcome === 'shared' || outcome === 'saved'
  } catch (error) {
    notice(failure + errorText(error), true)
    return false
  }
}

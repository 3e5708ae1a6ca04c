/*
 * Changes and removes the shop's logo, with texts in English or Roman Urdu. Both ways end in
 * saveShopLogo, which upserts under the one shopLogoUid, so a new logo takes the place of the old
 * one. The limits and texts are exported for other screens to share.
 */
import { accepted } from '#core/database/refusal.ts'
import { errorText } from '#core/formats/texts.ts'
import { kinds } from '#core/kinds.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { shopLogos, shopLogoUid } from '#core/shop/shopLogo.ts'
import { pickPhoto } from '#kit/files/pickPhoto.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'

const english = {
  title: 'Company logo',
  set: 'Printed on receipts, prints, WhatsApp, A4 and PDF',
  none: 'No logo yet - the app icon is printed on receipts',
  add: 'Add logo',
  change: 'Change',
  remove: 'Remove',
  preview: 'See a receipt',
  tooBig: 'Logo is too big (must be under 150 KB). Choose a smaller picture.',
  added: 'Logo added - it will now appear on receipts and prints',
  failed: 'Logo not added: ',
  removeTitle: 'Remove logo?',
  removeText: 'The app icon will appear on receipts again.',
  no: 'No',
  yes: 'Yes, remove',
}

/**
 * Typed after the English set, so a text that is added there must be added here too before the
 * code compiles.
 */
const romanUrdu: typeof english = {
  title: 'Dukaan ka logo',
  set: 'Receipt, print, WhatsApp, A4 aur PDF par chhapta hai',
  none: 'Abhi logo nahi - receipt par app ka icon chhapta hai',
  add: 'Logo lagayein',
  change: 'Badlein',
  remove: 'Hatayein',
  preview: 'Receipt dekhein',
  tooBig: 'Logo bohat bara hai (150 KB se kam ho). Chhoti tasveer chunein.',
  added: 'Logo lag gaya - ab receipt aur print par aaye ga',
  failed: 'Logo nahi laga: ',
  removeTitle: 'Logo hatayein?',
  removeText: 'Receipt par dobara app ka icon aaye ga.',
  no: 'Nahi',
  yes: 'Haan, hatayein',
}

/** Kinds that speak English read it here too, unless the user chose Urdu. */
export const logoTexts = ({ businessKind, prefs }: ShopController): typeof english =>
  businessKind && kinds[businessKind].speaksEnglish && prefs.language !== 'ur' ? english : romanUrdu

/**
 * Counted in bytes after pickPhoto has applied logoLimits. Exactly 150,000 still passes; 150,001
 * is refused. The tooBig texts name this limit, so they must change with it.
 */
export const mostLogoBytes = 150_000
export const logoLimits = { side: 360, quality: 88 }

/** Takes a data URL; an empty one removes the logo. */
export const saveShopLogo = async (shop: ShopController, picture: string) =>
  accepted(await shop.db.upsertDoc(shopLogos.write({ picture }, shopLogoUid)))

/** Lets the user choose the logo that appears on everything the shop prints. */
export async function pickShopLogo(shop: ShopController): Promise<void> {
  const texts = logoTexts(shop)
  // Serves both pickPhoto and the catch below, so a picture that cannot be read and one that
  // cannot be stored are reported in the same words.
  const problem = (error: unknown) => texts.failed + errorText(error)
  const photo = await pickPhoto({ ...logoLimits, problem })
  // No photo means there is nothing to save, and no notice is shown here.
  if (!photo) return
  if (photo.bytes > mostLogoBytes) return notice(texts.tooBig, true)
  try {
    await saveShopLogo(shop, photo.url)
    // Stands after the await, so success is announced only once the write was accepted.
    notice(texts.added)
  } catch (error) {
    notice(problem(error), true)
  }
}

export async function removeShopLogo(shop: ShopController): Promise<void> {
  const { removeTitle, removeText, no, yes } = logoTexts(shop)
  if (await confirm({ title: removeTitle, text: removeText, no, yes })) await saveShopLogo(shop, '')
}

/*
 * Picks the wording for everything about the logo, in English or Roman Urdu. Callers pass the shop
 * and get a whole set of texts, so they need no language checks of their own.
 */
import { kinds } from '../../core/kinds.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'

/**
 * The text in failed ends with a blank because the error's own text is appended to it; tooBig
 * states a limit that is checked elsewhere.
 */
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
 * The type forces the same keys as the English set, so neither language can lack a text.
 */
const romanUrdu: typeof english = {
  title: 'Vodevu ka logo',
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

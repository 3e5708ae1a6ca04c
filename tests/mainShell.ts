import type { Page } from 'playwright-core'
import { press, typeFrom } from './onScreen.ts'

// What a shopkeeper does by keyboard in the general store, and in the kinds that share its home.

/** Opens a tile of the home from anywhere. */
export async function openTile(page: Page, tile: string | RegExp): Promise<void> {
  await press(page, 'Home')
  await press(page, tile)
}

/** Adds somebody to the open page of parties, with what he owes or gets from before. */
export async function enterParty(page: Page, kind: 'Customer' | 'Supplier', name: string, debt = ''): Promise<void> {
  await press(page, `Add ${kind}`)
  await typeFrom(page, 'Name', name)
  if (debt) await page.getByRole('textbox', { name: /balance/i }).fill(debt)
  await page.keyboard.press('Control+s')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
}

import { setTimeout } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { patience, type } from './openProgram.ts'

// How the tests of the whole program find things. Pages under the top one stay in the document, but hidden.

type Name = string | RegExp

export const firstButton = (page: Page, name: Name) =>
  page.getByRole('button', { name }).filter({ visible: true }).first()

/** The one of a dialog, where the page under it has a button of the same name. */
export const lastButton = (page: Page, name: Name) =>
  page.getByRole('button', { name }).filter({ visible: true }).last()

/** Presses the button of exactly this name with the keyboard. */
export const press = (page: Page, name: Name) => page.getByRole('button', { name, exact: true }).first().press('Enter')

export const visibleText = (page: Page, text: Name) => page.getByText(text).filter({ visible: true }).first()

export const menuRow = (page: Page, label: string) =>
  page.getByRole('navigation').getByText(label, { exact: true }).first()

export const goTo = (page: Page, label: string) => menuRow(page, label).click()

/** Waits until the cursor is in this field. */
export const focusIn = (page: Page, label: string) => page.locator(':focus').and(page.getByLabel(label)).waitFor()

/** Types the texts one after another, as soon as the cursor is in the first one's field. */
export async function typeFrom(page: Page, label: string, ...texts: string[]): Promise<void> {
  await focusIn(page, label)
  await type(page, ...texts)
}

/** Puts the cursor into this field, as soon as the open page has it, and types the texts one after another. */
export async function typeAt(page: Page, label: string, ...texts: string[]): Promise<void> {
  await page.getByLabel(label).filter({ visible: true }).focus()
  await type(page, ...texts)
}

/** All that the page of this title says, as one line. */
export const pageText = async (page: Page, title: string): Promise<string> =>
  (await page.getByRole('region', { name: title, exact: true }).first().innerText()).replace(/\s+/g, ' ')

/** Waits until the window shows all the texts, whatever their letter case and line breaks. */
export async function shows(page: Page, ...texts: string[]): Promise<void> {
  const deadline = AbortSignal.timeout(patience)
  for (;;) {
    const shown = (await page.locator('body').innerText()).replace(/\s+/g, ' ')
    const missing = texts.find((text) => !shown.toLowerCase().includes(text.toLowerCase()))
    if (missing === undefined) return
    if (deadline.aborted) throw new Error(`"${missing}" is not shown in: ${shown}`)
    await setTimeout(50)
  }
}

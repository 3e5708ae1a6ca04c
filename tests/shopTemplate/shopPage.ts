import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { type } from '../openProgram.ts'

/** The ways through a shop of the template, for tests of the whole program. */
export function shopPage(page: Page) {
  const button = (name: string | RegExp) => page.getByRole('button', { name }).filter({ visible: true }).first()
  const goTo = (entry: string) => page.getByRole('navigation').getByText(entry, { exact: true }).first().click()
  const focusIn = (label: string) => page.locator(':focus').and(page.getByLabel(label)).waitFor()

  /** Waits for the focus in the field, then types each text and Enter. */
  async function typeInto(label: string, ...texts: string[]): Promise<void> {
    await focusIn(label)
    await type(page, ...texts)
  }

  const field = (label: string | RegExp) => page.getByLabel(label).filter({ visible: true }).last()

  return {
    button,
    field,
    goTo,
    focusIn,
    typeInto,
    text: (shown: string | RegExp) => page.getByText(shown).filter({ visible: true }).first(),
    /** what the page says, with single spaces between its pieces */
    shown: () => expect.poll(async () => (await page.locator('body').innerText()).replace(/\s+/g, ' ')),
    /** Types into the fields of a form, by how their labels begin, and saves it. */
    async fillForm(typed: Record<string, string>): Promise<void> {
      for (const [label, text] of Object.entries(typed)) {
        await field(new RegExp(`^${label}`)).press('Control+a')
        await page.keyboard.type(text)
      }
      await page.keyboard.press('Control+s')
    },
    async saveDialog(): Promise<void> {
      await page.keyboard.press('Control+s')
      await page.getByRole('dialog').waitFor({ state: 'hidden' })
    },
    /** Gives the shop these items, parties and settings, by their keys, through a backup file. */
    async restoreMasters(app: string, collection: string, masters: object): Promise<void> {
      const docs = { [collection]: Object.entries(masters).map(([uid, data]) => ({ uid, data })) }
      await goTo('Settings')
      const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(/^Restore$/).click()])
      await chooser.setFiles({
        name: 'backup.json',
        mimeType: 'application/json',
        buffer: Buffer.from(JSON.stringify({ app, docs })),
      })
      await typeInto('Confirm ke liye RESTORE likhein', 'RESTORE')
      await page.getByText('Restore mukammal').waitFor()
    },
  }
}

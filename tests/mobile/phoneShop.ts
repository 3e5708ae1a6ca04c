import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, onTestFinished } from 'vitest'
import { nextEnter } from '../openProgram.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { testProgram } from '../testProgram.ts'

/** A running program in a folder of its own, and what a user does on its page. It ends with the test. */
export function phoneShop() {
  const program = testProgram(onTestFinished)
  let page: Page
  const shown = { visible: true }
  const user = {
    get page() {
      return page
    },
    /** Starts the program, or starts it again. */
    async start() {
      page = await program.start()
    },
    /** Adds another kind's tools to the drawer, before the program starts. */
    addOn(kind: string) {
      const folder = join(program.home, 'server')
      mkdirSync(folder, { recursive: true })
      writeFileSync(join(folder, 'features.json'), JSON.stringify({ modules: [kind] }))
    },
    printed: program.printed,
    press: (name: string | RegExp) =>
      page.getByRole('button', { name, exact: true }).filter(shown).last().press('Space'),
    sees: (text: string | RegExp) => page.getByText(text).filter(shown).first().waitFor(),
    async fill(fields: Record<string, string>) {
      for (const [label, text] of Object.entries(fields))
        await page.locator(`[data-label="${label}"]`).filter(shown).last().fill(text)
    },
    /** Types codes as a scanner does. The keys carry their own times, which a busy computer cannot stretch. */
    async scan(...codes: string[]) {
      const devtools = await page.context().newCDPSession(page)
      for (const code of codes) {
        const timestamp = Date.now() / 1000
        for (const key of [...code, 'Enter']) {
          const look = key === 'Enter' ? { text: '\r', windowsVirtualKeyCode: 13 } : { text: key }
          await devtools.send('Input.dispatchKeyEvent', { type: 'keyDown', key, timestamp, ...look })
          await devtools.send('Input.dispatchKeyEvent', { type: 'keyUp', key, timestamp })
        }
      }
      await devtools.detach()
      await nextEnter(page)
    },
    heading: (name: string | RegExp) => page.getByRole('heading', { level: 1, name }).waitFor(),
    /** Opens a row of the drawer, from the home. */
    async open(row: string) {
      await page.getByText('Aaj ki Sale').waitFor()
      await user.press('Menu')
      await page.getByRole('navigation', { name: 'Sab tools' }).getByRole('button', { name: row }).press('Enter')
      await page.getByRole('navigation', { name: 'Sab tools' }).waitFor({ state: 'hidden' })
    },
    /** Leaves these pages, the top one first. */
    async leave(...titles: (string | RegExp)[]) {
      for (const title of titles) {
        await user.heading(title)
        await user.press('Wapas')
      }
    },
    /** The page that is open has these texts, blanks and the currency aside. */
    async reads(...texts: string[]) {
      const plain = (text: string) => text.replace(/\s|PKR|Rs/g, '')
      for (const text of texts)
        await expect.poll(async () => plain(await page.locator('body').innerText())).toContain(plain(text))
    },
    hasNoSeriousFault: async () => expect(await seriousFaults(page)).toEqual([]),
  }
  return user
}

export type PhoneShop = ReturnType<typeof phoneShop>

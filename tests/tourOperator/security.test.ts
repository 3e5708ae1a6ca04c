import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { totpCode } from '#editions/tourOperator/security/twoStep/totp.ts'
import { patience, programEnv } from '../openProgram.ts'
import { renewOwnersWord } from '../renewOwnersWord.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { testProgram } from '../testProgram.ts'
import { button, fill, goTo, shows, signUpAgency } from './agencyPage.ts'

// One agency goes through these tests in their order.

const program = testProgram()
let page: Page

beforeAll(async () => {
  page = await program.start()
  await signUpAgency(page)
})

const exactly = (name: string) => page.getByRole('button', { name, exact: true }).filter({ visible: true }).last()

async function submit(label: string, text: string): Promise<void> {
  await page.getByLabel(label, { exact: true }).fill(text)
  await page.keyboard.press('Enter')
}

async function logIn(email: string, password: string): Promise<void> {
  await fill(page, { Email: email })
  await submit('Password', password)
}

async function logOut(name: string): Promise<void> {
  await button(page, name).click()
  await button(page, '🔓 Sign Out').click()
  await shows(page, 'Staff apna email')
}

const isShellShown = () => page.getByRole('navigation').first().isVisible()

/** Whether the device's sensor recognises its user from now on. */
let recognises: (isUserVerified: boolean) => Promise<unknown>

test('the device lock opens to the sensor or to the account’s password, and to nothing else', async () => {
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('WebAuthn.enable')
  const { authenticatorId } = await devTools.send('WebAuthn.addVirtualAuthenticator', {
    options: {
      protocol: 'ctap2',
      transport: 'internal',
      hasResidentKey: true,
      hasUserVerification: true,
      isUserVerified: true,
    },
  })
  recognises = (isUserVerified) => devTools.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified })
  await goTo(page, 'Settings')
  await button(page, 'Enable Fingerprint').click()
  await shows(page, 'Test Lock')
  expect(await seriousFaults(page)).toEqual([])

  await page.reload()
  await shows(page, 'App Locked for Security')
  expect(await seriousFaults(page)).toEqual([])
  await button(page, 'SCAN FINGERPRINT').click()
  await shows(page, 'Executive Dashboard')

  await recognises(false)
  await page.reload()
  await button(page, 'SCAN FINGERPRINT').click()
  await button(page, 'Unlock with Account Password').click()
  await submit('ACCOUNT PASSWORD FALLBACK', 'wrong password')
  await shows(page, 'Password ghalat hai.', 'SCAN FINGERPRINT')
  expect(await isShellShown()).toBe(false)
  await submit('ACCOUNT PASSWORD FALLBACK', 'secret12')
  await goTo(page, 'Settings')
  await exactly('Disable').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Disable' }).click()
  await shows(page, 'Enable Fingerprint')
})

test('the owner chooses his password before the first staff user, and nothing else lets him in', async () => {
  await goTo(page, 'Admin Panel')
  await button(page, 'Add Staff').click()
  await fill(page, { 'Naya password': 'owner-pass' })
  await submit('Dobara likhein', 'owner-pass')
  await fill(page, { 'Full Name': 'Sana Malik', 'Email (login)': 'Sana@Example.com ', 'Password (min 6)': 'sana-pass' })
  await button(page, 'Create Account').click()
  await shows(page, 'sana@example.com', '2 Users')
  expect(await seriousFaults(page)).toEqual([])

  await logOut('Rehmat Ali')
  for (const password of ['', 'sana-pass']) {
    await page.reload()
    await logIn('admin', password)
    await shows(page, 'Email ya password ghalat hai.')
  }
  await logIn('sana@example.com', 'sana-pass')
  await shows(page, 'Executive Dashboard')
  expect(await page.getByRole('navigation').first().innerText()).not.toMatch(/Admin Panel|Settings|Activity Log/)
})

test('after a logout and a restart the device lock takes a staff user’s own password, and leads to the login', async () => {
  await logOut('Sana Malik')
  await logIn('admin', 'owner-pass')
  await recognises(true)
  await goTo(page, 'Settings')
  await button(page, 'Enable Fingerprint').click()
  await shows(page, 'Test Lock')
  await recognises(false)
  await logOut('Rehmat Ali')
  await page.reload()
  await button(page, 'Unlock with Account Password').click()
  await submit('ACCOUNT PASSWORD FALLBACK', 'nobody’s')
  await shows(page, 'Password ghalat hai.')
  await submit('ACCOUNT PASSWORD FALLBACK', 'sana-pass')
  await shows(page, 'Staff apna email')
  await logIn('admin', 'owner-pass')
  await goTo(page, 'Settings')
  await exactly('Disable').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Disable' }).click()
  await shows(page, 'Enable Fingerprint')
  await logOut('Rehmat Ali')
  await logIn('sana@example.com', 'sana-pass')
})

test('signing out of the account takes an Admin’s password, and a new account password opens only the staff login', async () => {
  await logOut('Sana Malik')
  await button(page, 'Shop account se sign out').click()
  const password = page.getByRole('dialog').getByLabel('Password', { exact: true })
  await password.fill('sana-pass')
  await password.press('Enter')
  await shows(page, 'Password ghalat hai.')
  await password.fill('owner-pass')
  await password.press('Enter')
  await exactly('Sign out').click()
  await shows(page, 'Password bhool gaye?')
  // What that link does in the program's own window.
  const command = [
    join(import.meta.dirname, '../../app/main.ts'),
    'reset-password',
    'rehmat@example.com',
    'chosen by Sana',
  ]
  expect(spawnSync('node', command, { env: programEnv(program.home) }).status).toBe(0)
  await fill(page, { 'Email address': 'rehmat@example.com' })
  await submit('Password', 'chosen by Sana')
  await shows(page, 'Staff apna email')
  await logIn('rehmat@example.com', 'chosen by Sana')
  await shows(page, 'Email ya password ghalat hai.')
  await logIn('Admin', 'owner-pass')
  await shows(page, 'Executive Dashboard')
})

test('a one-time code is set up, asked for after a restart and at the login, and the recovery code replaces it', async () => {
  await goTo(page, 'Admin Panel')
  await button(page, 'Global 2FA: Disabled').click()
  await button(page, 'ON karein').click()
  await shows(page, 'Two-Factor Setup zaroori hai')
  expect(await seriousFaults(page)).toEqual([])
  const secret = await page.locator('code').innerText()
  const giveCode = async (time = Date.now()) => submit('6-digit code', (await totpCode(secret, time))!)
  await giveCode()
  const recoveryCode = await page.getByRole('dialog').locator('code').innerText()
  await button(page, 'Likh liya').click()
  await shows(page, '2FA ACTIVE')

  await page.reload()
  await giveCode(Date.now() - 10 * 60_000)
  await shows(page, 'Code ghalat hai')
  await giveCode()
  await logOut('Rehmat Ali')

  await logIn('admin', 'owner-pass')
  await button(page, 'Phone gum ho gaya?').click()
  await submit('Recovery code', 'AAAA-BBBB-CCCC')
  await shows(page, 'Recovery code ghalat hai.')
  expect(await isShellShown()).toBe(false)
  await submit('Recovery code', recoveryCode.toLowerCase())
  await goTo(page, 'Activity Log')
  await shows(page, '2FA Off')
  expect(await seriousFaults(page)).toEqual([])
})

async function saveRate(rate: string): Promise<void> {
  const entries = page.getByRole('cell', { name: /gbp_rate/ })
  await page.getByText('Recent Activity Log').scrollIntoViewIfNeeded()
  const before = await entries.count()
  await fill(page, { 'GBP Rate': rate })
  await button(page, 'Save Settings').click()
  await entries.nth(before).waitFor()
}

test('a backup holds no password, and restoring it brings the settings back', async () => {
  await goTo(page, 'Settings')
  await saveRate('350')
  const [download] = await Promise.all([page.waitForEvent('download'), button(page, 'Download Backup').click()])
  expect(download.suggestedFilename()).toMatch(/^caravo_backup_\d{8}_\d{4}\.json$/)
  const file = await download.path()
  expect(readFileSync(file, 'utf8')).not.toMatch(/owner-pass|sana-pass/)
  await saveRate('355.5')

  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(page, 'Restore from File').click()])
  await chooser.setFiles(file)
  await button(page, '♻ Restore').click()
  await shows(page, 'Data restore ho gaya')
  await expect.poll(() => page.getByLabel('GBP Rate').inputValue()).toBe('350')
})

test('an owner who has forgotten his password and lost his phone gets back in by the way that the login names', async () => {
  await logOut('Rehmat Ali')
  const password = await renewOwnersWord(page, program.home)
  const setup = page.getByText('Two-Factor Setup zaroori hai')
  const isIn = async () => {
    // the fields go as soon as a login counts
    await Promise.any([setup.waitFor(), logIn('admin', password)])
    return setup.isVisible()
  }
  // the page gets the new password with its next sync
  await expect.poll(isIn, { interval: 2_000, timeout: patience }).toBe(true)
})

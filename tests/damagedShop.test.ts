/*
 * Breaks the shop's storage underneath the running program and checks that the user gets back to a
 * working shop. The first test damages the database file between two starts, once inside a table
 * and once at its very beginning, and restores the data by login. The second makes every file
 * access of the database worker fail, as after a long sleep, and checks that the page reloads only
 * when no form is open. `changeFile` and `pageOf` work on the raw bytes of the browser's files.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { press, shows, typeFrom } from './onScreen.ts'
import { patience, signUp } from './openProgram.ts'
import { testProgram } from './testProgram.ts'

const program = testProgram()

/** The browser keeps each database behind some bytes of its own, which begin with the name. */
const ownBytes = 4096

/** Starts the program again after its shop's file has suffered on the disk. */
const startAfter = (name: string, damage: (file: Buffer) => void) => program.start(() => changeFile(name, damage))

function changeFile(name: string, damage: (file: Buffer) => void): void {
  // The files are found by content, because the name stands at their beginning, closed by a zero
  // byte. `name` goes into a pattern, so it may be one itself, such as `shop-\w+`.
  const path = filesIn(join(program.home, '../browser/Default/File System')).find(has(new RegExp(`^/${name}\\.db\0`)))!
  const file = readFileSync(path)
  // `damage` changes the buffer in place; what it returns is ignored.
  damage(file)
  writeFileSync(path, file)
}

const filesIn = (folder: string) =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map(({ parentPath, name }) => join(parentPath, name))

/**
 * Latin-1 turns each byte into one character, so a pattern can search a binary file.
 */
const has = (content: RegExp) => (path: string) => content.test(readFileSync(path, 'latin1'))

/** The page on which a table begins. */
function pageOf(table: string, file: Buffer): Buffer {
  const files = nodeFiles(program.folder)
  // SQLite can read the file once the browser's bytes in front are cut off. The copy is made from
  // the bytes as they are before the damage.
  files.write('copy.db', file.subarray(ownBytes))
  const copy = files.open('copy.db')
  const sql = 'SELECT rootpage AS page, page_size AS size FROM sqlite_master, pragma_page_size WHERE name = ?'
  const [{ page, size }] = copy.all<{ page: number; size: number }>(sql, table)
  copy.close()
  // Pages count from 1: with a size of 4,096, page 5 begins at 4,096 + 4,096 × 4 = 20,480.
  // `subarray` shares memory with `file`, so filling the result damages the original buffer.
  return file.subarray(ownBytes + size * (page - 1), ownBytes + size * page)
}

async function comeBack(page: Page): Promise<void> {
  await press(page, 'Login kar ke data wapas layein')
  await page.getByLabel('Email').fill('rehmat@example.com')
  await page.getByLabel('Password', { exact: true }).fill('secret12')
  await page.keyboard.press('Enter')
  await shows(page, 'Aaj ki Sale')
  await press(page, 'Products')
  await shows(page, 'Aata 10 kg')
}

test('a shop whose file is damaged gets its data back from the server on the same computer', async () => {
  let page = await program.start()
  await signUp(page)
  await press(page, 'Products')
  await press(page, 'Add Product')
  await typeFrom(page, 'Product Name', 'Aata 10 kg')
  await page.getByRole('textbox', { name: 'Selling Rate' }).fill('1150')
  await page.keyboard.press('Control+s')
  // The browser's folder lies beside `home`, not in it, so a match means that the product has been
  // stored outside the browser. Damage before that would leave nothing to restore.
  await expect.poll(() => filesIn(program.home).some(has(/Aata 10 kg/)), { timeout: patience }).toBe(true)

  // One overwritten table still lets the program start, so the user can put the repair off. A
  // backup has to read that table and fails.
  page = await startAfter('shop', (file) => pageOf('expenses', file).fill('x'))
  await press(page, 'Baad mein')
  await press(page, 'Settings')
  await press(page, /Export backup file/)
  await shows(page, 'Backup nahi bana')
  await page.reload()
  await press(page, 'Data wapas layein')
  await comeBack(page)

  // This time the first 512 bytes are wiped, which lie in the browser's own part and include the
  // file's name. The restored shop has a longer file name, hence the pattern.
  await comeBack(await startAfter('shop-\\w+', (file) => file.fill(0, 0, 512)))
})

test('a phone that slept until its browser let go of the files opens the shop anew, once nothing is half typed', async () => {
  const page = await program.startOnNewComputer()
  await signUp(page)
  const wakeUp = () => page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')))
  // A reload throws this mark away, so `isSame` tells whether the page is still the one that was
  // opened.
  await page.evaluate(() => Object.assign(window, { isSame: true }))
  const isSame = () => page.evaluate(() => 'isSame' in window)
  // Waking with working files must not reload: the mark is still expected further down.
  await wakeUp()
  await press(page, 'Products')
  await press(page, 'Add Product')
  await typeFrom(page, 'Product Name', 'Aata 10 kg')
  await page.workers()[0].evaluate(() => {
    const lost = () => {
      throw new DOMException('The handle is closed.', 'InvalidStateError')
    }
    const handle = Object(globalThis).FileSystemSyncAccessHandle.prototype
    // Changing the prototype also reaches handles that are already open.
    Object.assign(handle, { read: lost, write: lost, getSize: lost, flush: lost, truncate: lost })
  })
  // The files are lost now, but a product is half typed, so the page has to stay and the save has
  // to report the trouble.
  await wakeUp()
  await page.getByRole('textbox', { name: 'Selling Rate' }).fill('1150')
  await page.keyboard.press('Control+s')
  await shows(page, 'Phone par Tallivo band kar ke dobara kholein')
  expect(await isSame()).toBe(true)
  await page.keyboard.press('Escape')
  // With the form closed there is nothing left to lose, and the next waking may reload.
  await press(page, 'Band karein')
  await wakeUp()
  await expect.poll(isSame, { timeout: patience }).toBe(false)
  await shows(page, 'Aaj ki Sale')
})

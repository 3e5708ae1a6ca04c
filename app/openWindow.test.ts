/*
 * Drives a real browser, headless, through `openWindow`, with two small sites: one plays the
 * program's page, the other a foreign one. Each test begins with an open window, and all share one
 * folder, so the browser's profile and the accounts live on from test to test. Tests that need
 * another browser, or files that are only written at the end, close the window first and open it
 * again. Shell scripts stand in for browsers that behave in a special way.
 */
import {
  existsSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  truncateSync,
  writeFileSync,
} from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ProgramOperations } from '#core/sync/HostOperations.ts'
import { findBrowser } from './findBrowser.ts'
import { openWindow, type ProgramWindow } from './openWindow.ts'
import { ownServer } from './ownServer.ts'

/** Counts its visits, so that a page that was kept out is known never to have been asked for. */
async function startSite(title: string) {
  const site = { visits: 0, address: '', ready: Promise.resolve<unknown>(undefined), close: () => void server.close() }
  const server = createServer(async (request, response) => {
    // Both sites pass these on to the same server of the shop; they do not count as visits.
    if (request.url?.startsWith('/api/')) return api.handle(request, response)
    // Counted before the wait below, so even a request that is never answered shows.
    if (request.url !== '/favicon.ico') site.visits++
    await site.ready
    response.writeHead(200, { 'Content-Type': 'text/html' }).end(`<title>${title}</title>`)
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  site.address = `http://localhost:${(server.address() as AddressInfo).port}`
  return site
}

const folder = mkdtempSync(join(tmpdir(), 'tallivo-window-'))
const api = ownServer(folder)
const ours = await startSite('Tallivo')
const foreign = await startSite('Foreign')
const openOutside = vi.fn()
const probe = vi.fn(async () => '{"hubId":"h"}')
const operations = { probe, hubInfo: async () => null } as Partial<ProgramOperations> as ProgramOperations

let window: ProgramWindow
/**
 * Without arguments it takes the installed browser; with several, they are tried in the order
 * given.
 */
const open = async (...browsers: string[]) => {
  const origin = ours.address
  const opening = openWindow({
    browsers: browsers.length > 0 ? browsers : [findBrowser()!],
    folder,
    origin,
    operations,
    openOutside,
    browserOptions: ['--headless'],
  })
  // Set before the window is awaited: as in the program itself, the page is held back until its
  // window is ready.
  ours.ready = opening
  window = await opening
  // The title exists only once the page has been answered, so a test never meets an empty
  // document.
  await window.page.waitForFunction('document.title')
}
/** Runs a text in the page: the names of the page's scope are none that the host knows. */
const inPage = (script: string) => window.page.evaluate(script)

beforeEach(() => open())
// Some tests have closed the window already, so `close` must bear a second call.
afterEach(async () => {
  await window.close()
  openOutside.mockClear()
})
afterAll(() => {
  api.close()
  ours.close()
  foreign.close()
  rmSync(folder, { recursive: true, force: true })
})

test('our page calls the host, before and after it was loaded again', async () => {
  // The port goes in as a text and reaches the host as a number, and a missing token as an empty
  // text.
  expect(await inPage('posLan.probe("10.0.0.7", "47300")')).toBe('{"hubId":"h"}')
  expect(probe).toHaveBeenCalledWith('10.0.0.7', 47300, '')
  await window.page.reload()
  // The reload gives the page a new script context, which the bridge has to recognise as ours
  // before it answers.
  expect(await inPage('posLan.available && posLan.hubInfo()')).toBeNull()
  // The host's error crosses as a text only, and the page's promise rejects with that text.
  probe.mockRejectedValueOnce(new Error('no network'))
  expect(await inPage('posLan.probe("x", 1).catch((error) => error.message)')).toBe('no network')
})

test('a page can keep files again after a power cut has cut off the list in which the browser finds them', async () => {
  const keep = `navigator.storage.getDirectory().then((folder) => folder.getFileHandle('shop', { create: true }))
    .then(({ name }) => name)`
  // what is new in the list becomes a table at a later start
  for (let start = 0; start < 3; start++) {
    // The window of `beforeEach` is the first start and the loop adds two. After the third round
    // it stays closed, so that the files can be cut while no browser holds them.
    expect(await inPage(keep)).toBe('shop')
    await window.close()
    if (start < 2) await open()
  }
  const storage = join(folder, 'window/Default/File System')
  const tables = readdirSync(storage, { recursive: true, encoding: 'utf8' }).filter((name) => name.endsWith('.ldb'))
  // Without a table the loop below would cut nothing and the test would pass without proving
  // anything.
  expect(tables).not.toEqual([])
  for (const table of tables) truncateSync(join(storage, table), 9)
  await open()
  expect(await inPage(keep)).toBe('shop')
})

/** An element put into the page, as a text for `inPage`. */
const add = (name: string, attributes: string) =>
  `(document.body.innerHTML = '<${name} ${attributes}></${name}>', document.body.firstChild)`

// Each row gives a way to leave and the script that does it. The third entry is the address
// expected outside, where it is not the foreign site's.
test.each([
  ['the window', (address: string) => `location.href = "${address}"`],
  ['a new window', (address: string) => `open("${address}")`],
  [
    'a form in a new window',
    (address: string) => `${add('form', `action="${address}" method="post" target="_blank"`)}.submit()`,
  ],
  ['a link', (address: string) => `${add('a', `href="${address}" target="_blank"`)}.click()`],
  [
    'a link clicked with the wheel',
    (address: string) =>
      `${add('a', `href="${address}"`)}.dispatchEvent(new MouseEvent('auxclick', { button: 1, bubbles: true }))`,
  ],
  ['a link to mail', () => `${add('a', 'href="mailto:a@example.com"')}.click()`, 'mailto:a@example.com'],
])('%s that goes elsewhere opens outside, and ours stays', async (_, script, outside = `${foreign.address}/`) => {
  await inPage(script(foreign.address))
  // The address arrives through events of the browser, some time after the script has returned.
  await expect.poll(() => openOutside.mock.calls).toContainEqual([outside])
  expect(await inPage('document.title')).toBe('Tallivo')
  // The foreign server was never asked, so the request was stopped before it left the browser.
  expect(foreign.visits).toBe(0)
})

/** Draws our window; what it is to open besides, it writes down. */
const alsoTheUsualBrowser = (opened: string) => `#!/bin/sh
case "$*" in *--user-data-dir=*) exec "${findBrowser()}" "$@";; esac
echo "$*" >> "${opened}"`

test('an address that the system hands back to our window opens beside it, once', async () => {
  await window.close()
  const [browser, opened] = [join(folder, 'browser'), join(folder, 'opened')]
  writeFileSync(browser, alsoTheUsualBrowser(opened), { mode: 0o755 })
  await open(browser)
  const session = await window.page.browser().target().createCDPSession()
  // A tab made this way has no opener and does not come from our page, just like an address that
  // the system sends to the browser. That is how `admits` tells it from a window that our page
  // opened.
  const comeBack = (url: string) => session.send('Target.createTarget', { url })
  // Only the first address handed out comes back, as from a system whose usual browser is this
  // one.
  openOutside.mockImplementationOnce(comeBack)
  const tabs = async () => (await window.page.browser().pages()).length

  await inPage(`open("${foreign.address}/bill")`)
  // The script is started a second time, now without a profile folder among its words, and so
  // writes down the address instead of drawing a window.
  await expect.poll(() => existsSync(opened) && readFileSync(opened, 'utf8')).toBe(`${foreign.address}/bill\n`)
  // and once more, or never sent out by us
  await comeBack(`${foreign.address}/bill`)
  // The noted address was used up by the first return, so this tab is closed and nothing is opened
  // for it.
  await expect.poll(tabs).toBe(1)
  expect(readFileSync(opened, 'utf8')).toBe(`${foreign.address}/bill\n`)
  // The one call is from the page's own `open`; what came back took the other way.
  expect(openOutside).toHaveBeenCalledTimes(1)
  expect(foreign.visits).toBe(0)
})

test('a frame within our page is neither filled from elsewhere nor heard by the host', async () => {
  await inPage(`document.body.append(document.createElement('iframe'))`)
  expect(await inPage('typeof frames[0].posLan + typeof frames[0].callTallivo')).toBe('undefinedundefined')
  // The frame has no sandbox, so its document is refused. It is no window either, so the address
  // is not opened outside.
  await inPage(`document.querySelector('iframe').src = '${foreign.address}'`)
  // That nothing happens cannot be polled for, only waited out.
  await setTimeout(300)
  expect(foreign.visits).toBe(0)
  expect(openOutside).not.toHaveBeenCalled()
})

test('a foreign page is shown in a sandboxed frame only, and reaches neither the host nor the shop from there', async () => {
  // Either word beside `allow-scripts` is enough to have the frame refused, as every word of the
  // sandbox must be on the list of harmless ones.
  for (const allowed of ['allow-same-origin', 'allow-top-navigation']) {
    await inPage(add('iframe', `sandbox="allow-scripts ${allowed}" src="${foreign.address}"`))
    await setTimeout(300)
    expect(foreign.visits).toBe(0)
  }
  await inPage(add('iframe', `sandbox="allow-scripts allow-forms" src="${foreign.address}"`))
  const frame = await window.page.waitForFrame(`${foreign.address}/`)
  await frame.waitForFunction('document.title === "Foreign"')
  expect(await frame.evaluate('typeof posLan + typeof callTallivo')).toBe('undefinedundefined')
  // The sandbox gives the frame an origin of its own that matches no other: reading the parent,
  // opening storage and moving the top window each throw.
  for (const reach of ['parent.posLan.available', 'navigator.storage.getDirectory()', 'top.location = location.href']) {
    await expect(frame.evaluate(reach)).rejects.toThrow()
  }
  // With `no-cors` and a plain text as its body the browser sends this without asking the server
  // first, so the refusal has to come from the server.
  const signUp = { method: 'POST', mode: 'no-cors', body: JSON.stringify({ email: 'b@shop.pk', password: 'secret1' }) }
  const register = `${ours.address}/api/?action=register`
  await frame.evaluate(`fetch('${register}', ${JSON.stringify(signUp)}).catch(() => {})`)
  // the address is still free, so the frame's request was refused
  expect((await fetch(register, { method: 'POST', body: signUp.body })).status).toBe(200)
  // it may follow its own links
  await frame.evaluate('location.href = "/next"')
  // The new document is checked like the first, and passes because the frame element still has its
  // sandbox.
  await window.page.waitForFrame(`${foreign.address}/next`)
  expect(openOutside).not.toHaveBeenCalled()
})

test('what the page stored is there at the next start, and the browser may not drop it', async () => {
  // A text that is run both before and after the restart. As `create` would make a lost file anew
  // and empty, only the content read at the end proves that it was kept.
  const file = 'navigator.storage.getDirectory().then((folder) => folder.getFileHandle("shop", { create: true }))'
  await inPage(
    `${file}.then((file) => file.createWritable()).then(async (to) => { await to.write('5 bills'); await to.close() })`,
  )
  // Granted storage is not cleared by the browser when the disk runs short.
  expect(await inPage('navigator.storage.persist()')).toBe(true)
  await window.close()
  await open()
  expect(await inPage(`${file}.then((file) => file.getFile()).then((file) => file.text())`)).toBe('5 bills')
})

test('the browser of a closed window writes everything before it ends', async () => {
  await window.close()
  const [browser, ended] = [join(folder, 'browser'), join(folder, 'ended')]
  // There is no `exec` here, so the shell outlives the browser and writes its line once that has
  // ended. A shell that was killed would leave no file.
  writeFileSync(browser, `#!/bin/sh\n"${findBrowser()}" "$@"\necho by itself > "${ended}"`, { mode: 0o755 })
  await open(browser)
  await window.page.close()
  // The file is read right after this without polling, so `closed` may resolve only when the
  // process itself is gone.
  await window.closed
  expect(readFileSync(ended, 'utf8')).toBe('by itself\n')
})

test("papers are printed without the page's date and address around them", async () => {
  await window.close()
  // Read after closing, when the browser has written its settings to the profile.
  const settings = JSON.parse(readFileSync(join(folder, 'window/Default/Preferences'), 'utf8'))
  expect(settings).toMatchObject({ credentials_enable_service: false, printing: { print_header_footer: false } })
})

/** Like Chrome and Edge on Windows for an administrator: without the two words it starts itself again, without its pipe. */
const restartsItself = `#!/bin/sh
case "$*" in *--do-not-de-elevate*--edge-skip-compat-layer-relaunch*) exec "${findBrowser()}" "$@";; esac
exit 0`

test('a browser that would start itself again keeps its connection, and one that fails is no protocol error', async () => {
  await window.close()
  const browser = join(folder, 'browser')
  writeFileSync(browser, restartsItself, { mode: 0o755 })
  // Succeeds only if `openWindow` passes both words, in the order in which the script looks for
  // them; otherwise the script ends at once.
  await open(browser)
  expect(await inPage('document.title')).toBe('Tallivo')
  await window.close()
  writeFileSync(browser, '#!/bin/sh\nexit 0', { mode: 0o755 })
  // The process ends before any connection exists, and the user is to read a sentence about the
  // window instead of the library's error.
  await expect(open(browser)).rejects.toThrow(/^Browser ki window nahi khuli/)
  // The first browser still fails, so the second has to take over within the same call.
  await open(browser, findBrowser()!)
  // the next start begins with the one that works
  expect(readFileSync(join(folder, 'browser.txt'), 'utf8')).toBe(findBrowser())
})

test('after a power cut the shop opens without a question, also when the computer has another name since', async () => {
  await window.close()
  // Chromium marks a profile in use by a link that names the computer and the process. One left by
  // another computer name looks like a profile open elsewhere.
  symlinkSync('earlier-name-4711', join(folder, 'window/SingletonLock'))
  // `open` is the check itself: it returns only when the page has its title.
  await open()
})

test('only the window may choose a new password without knowing the old one', async () => {
  const post = (password: string) => ({ method: 'POST', body: JSON.stringify({ email: 'a@shop.pk', password }) })
  const fromOutside = async (action: string, password: string) =>
    (await fetch(`${ours.address}/api/?action=${action}`, post(password))).status
  expect(await fromOutside('register', 'secret1')).toBe(200)
  expect(await fromOutside('choose_password', 'stolen1')).toBe(403)
  const choose = `fetch('/api/?action=choose_password', ${JSON.stringify(post('secret2'))})`
  // The same request as the refused one, but sent from within the window's page.
  expect(await inPage(`${choose}.then((response) => response.status)`)).toBe(200)
  // The new password has to work outside the window too, which shows that it was really stored.
  expect(await fromOutside('sign_in', 'secret2')).toBe(200)
})

test('timers keep their pace in a minimised window', async () => {
  const session = await window.page.createCDPSession()
  const { windowId } = await session.send('Browser.getWindowForTarget')
  await session.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } })
  // The timers are measured only when the page itself knows that it is hidden.
  await expect.poll(() => inPage('document.hidden')).toBe(true)
  // A throttled page gets one timer a second.
  const started = Date.now()
  // Twenty waits of 10 ms, one after the other, take about 0.2 seconds at full pace and about 20
  // when throttled; the limit of 10 lies well between, even on a slow computer.
  await inPage('(async () => { for (let n = 0; n < 20; n++) await new Promise((done) => setTimeout(done, 10)) })()')
  expect(Date.now() - started).toBeLessThan(10_000)
})

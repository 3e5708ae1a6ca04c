/*
 * Starts the program, or hands over to the one that already runs. An account command is carried
 * out first and ends the process; otherwise a running instance is called, and only when none
 * answers does `start` bring up the host, the shop's own server and the window, in that order.
 * Host, server and window are shared by the functions below, and `quit` takes them down again.
 */
import { randomBytes } from 'node:crypto'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { inspect } from 'node:util'
import { createHub } from '#hub/wifi/hubServer.ts'
import { wifiSettings } from '#hub/wifi/wifiSettings.ts'
import { pageFolder, pageServer } from '#server/pageServer.ts'
import { isAccountCommand } from './accountCommands.ts'
import { computerMarks } from './computerMarks.ts'
import { copyKeeper } from './copies.ts'
import { browsersOfShop } from './findBrowser.ts'
import { hubOperations, networkFinder } from './hubOperations.ts'
import { openOutside } from './openOutside.ts'
import { openWindow, type ProgramWindow } from './openWindow.ts'
import { ownServer, runAccountCommand } from './ownServer.ts'
import { documentsFolder, hasScreen, userFolder } from './platform.ts'
import { announceInstance, callRunningInstance } from './runningInstance.ts'
import { showFailure } from './showFailure.ts'
import { type Host, startHost } from './startHost.ts'

/**
 * With `||`, an empty `TALLIVO_PORT` falls back to the usual port as well, where `??` would give
 * port 0.
 */
const port = Number(process.env.TALLIVO_PORT || 47213)
const withWindow = hasScreen() && !process.argv.includes('--no-window')
const folder = userFolder()
const browsers = browsersOfShop(folder)
/**
 * New at every start; the host and the note about this instance get the same one.
 */
const secret = randomBytes(24).toString('hex')
const servePage = pageServer(pageFolder)
const wifi = wifiSettings(process.env)
const hub = createHub(join(folder, 'wifi-sync'), wifi)
const copies = copyKeeper(folder, documentsFolder())
/**
 * Asked once, at start, and every later call shares the answer. The `catch` makes a failure an
 * empty text.
 */
const marks = computerMarks().catch(() => '')
const operations = { ...hubOperations(hub, networkFinder(wifi)), ...copies.operations, computer: () => marks }
const browserOptions = process.env.TALLIVO_BROWSER_OPTIONS?.split(' ').filter(Boolean)

let host: Host
let server: ReturnType<typeof ownServer>
/**
 * Holds the promise, not the finished window: whoever comes while it is still opening waits for
 * that one instead of opening a second.
 */
let window: Promise<ProgramWindow> | undefined
let forgetInstance = () => {}

async function showWindow(): Promise<void> {
  if (window) return (await window).comeForward()
  if (browsers.length === 0)
    throw new Error('Browser nahi mila. Google Chrome, Microsoft Edge ya Chromium install karein.')
  const origin = host.address
  const handOn = (address: string) => openOutside(address, origin)
  window = openWindow({ browsers, folder, origin, operations, openOutside: handOn, browserOptions })
  const { closed } = await window
  closed.then(quit)
}

async function start(): Promise<void> {
  host = await startHost({
    port,
    secret,
    comeForward: showWindow,
    // Without a window there is nothing to wait for and the page is served at once. With one,
    // `openWindow` must not itself wait for the page to load, or the two would wait for each other
    // for ever.
    page: async (request, response) => {
      // the page starts only when its window is ready for it
      await window
      await servePage(request, response)
    },
    api: async (request, response) => {
      // The addresses of copies are looked up first; `handle` answers false without touching any
      // other request, which then goes to the shop's server.
      if (!(await copies.handle(request, response))) await server.handle(request, response)
    },
  })
  server = ownServer(folder)
  forgetInstance = announceInstance(folder, host.address, secret)
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, closeAll)
  if (withWindow) await showWindow()
  console.log(`Tallivo runs at ${host.address}/`)
}

/** The window goes first, so that the browser can finish writing the shop's data. */
async function closeAll(): Promise<void> {
  await window?.then((opened) => opened.close())
  quit()
}

/**
 * Runs when the user closes the window, and after `closeAll`. It needs host and server to be set,
 * while `forgetInstance` does nothing until the instance is announced.
 */
function quit(): void {
  forgetInstance()
  host.close()
  server.close()
  process.exit()
}

function failureText(error: NodeJS.ErrnoException): string {
  // Only a failed `listen` is about the port; any other error is shown with its own message.
  if (error.syscall !== 'listen') return `Tallivo start nahi ho saki: ${error.message}`
  const support = process.env.TALLIVO_SUPPORT ? ` (${process.env.TALLIVO_SUPPORT})` : ''
  return [
    `Port ${port} kisi aur program ke paas hai, is liye app start nahi ho saki.`,
    `Computer restart karein ya support se rabta karein${support}`,
    '',
    error.message,
  ].join('\n')
}

/** For whoever helps the shopkeeper. */
function noteCause(text: string): void {
  try {
    writeFileSync(join(folder, 'start-error.txt'), text)
  } catch {
    // the disk may be full
    console.error(text)
  }
}

/** Two starts right after each other: the first may have the port already and not yet have said so. */
const callAgain = () => setTimeout(1000).then(() => callRunningInstance(folder, withWindow))

const [command, ...words] = process.argv.slice(2)
// Stands before the search for a running instance, so a command never brings a window forward. A
// start without words gives `undefined`, which counts as no command.
if (isAccountCommand(command)) process.exit(await runAccountCommand(folder, command, words))

const running = await callRunningInstance(folder, withWindow)
if (running) console.log(`Tallivo already runs at ${running}/`)
else {
  await start().catch(async (error) => {
    // The port is taken: if the other start answers a second later, this one ends without a
    // failure message.
    if (error.code === 'EADDRINUSE' && (await callAgain())) return
    forgetInstance()
    if (error.cause) noteCause(inspect(error.cause))
    showFailure(failureText(error), browsers, Boolean(error.cause))
    process.exit(1)
  })
}

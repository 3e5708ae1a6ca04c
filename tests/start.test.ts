import { execFileSync, spawn } from 'node:child_process'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { programEnv } from './openProgram.ts'

const folder = mkdtempSync(join(tmpdir(), 'tallivo-start-'))
const started: { stop(): Promise<unknown> }[] = []

/** Starts the program without its window; settles with its first words, or with how it ended. */
function start(port: string | number, home = 'shop', window: NodeJS.ProcessEnv = {}) {
  const env = { ...programEnv(join(folder, home), port), DISPLAY: '', WAYLAND_DISPLAY: '', ...window }
  const options = window.DISPLAY ? [] : ['--no-window']
  const program = spawn('node', [join(import.meta.dirname, '../app/main.ts'), ...options], { env })
  const ended = new Promise<number | null>((resolve) => program.once('exit', resolve))
  const said = new Promise<string>((resolve) => {
    for (const stream of [program.stdout, program.stderr]) stream.once('data', (text) => resolve(String(text)))
  })
  let all = ''
  program.stderr.on('data', (text) => {
    all += text
  })
  const stop = () => {
    program.kill()
    return ended
  }
  const address = new Promise<string>((resolve) =>
    program.stdout.on('data', (text) => {
      const [found] = String(text).match(/http:\S+/) ?? []
      if (found) resolve(found)
    }),
  )
  const running = { said, allSaid: () => all, address, ended, stop }
  started.push(running)
  return running
}

afterAll(async () => {
  await Promise.all(started.map((program) => program.stop()))
  rmSync(folder, { recursive: true })
})

test('the program serves its page and its own server, once', async () => {
  const first = start(0)
  const address = await first.address
  const page = await fetch(address)
  expect([page.status, await page.text()]).toEqual([200, expect.stringContaining('<title>Tallivo')])
  expect(await (await fetch(`${address}api/?action=ping`)).json()).toMatchObject({ ok: true })

  const second = start(0)
  expect(await second.said).toBe(`Tallivo already runs at ${address}\n`)
  expect(await second.ended).toBe(0)

  const port = new URL(address).port
  const elsewhere = start(port, 'another shop')
  expect(await elsewhere.said).toContain(`Port ${port} kisi aur program ke paas hai, is liye app start nahi ho saki.`)
  expect(await elsewhere.ended).toBe(1)

  expect(await first.stop()).toBe(0)
  const next = start(0)
  expect(await next.said).toContain('Tallivo runs at')
})

const maySetLimits = process.platform === 'linux' && process.getuid?.() === 0

test.runIf(maySetLimits)(
  'with a full disk the program starts all the same, and its server when there is room again',
  async () => {
    const disk = join(folder, 'full')
    mkdirSync(disk)
    execFileSync('mount', ['-t', 'tmpfs', '-o', 'size=3m', 'tmpfs', disk])
    onTestFinished(() => void execFileSync('umount', ['--lazy', disk]))
    expect(() => writeFileSync(join(disk, 'photos'), Buffer.alloc(4_000_000))).toThrow('ENOSPC')

    const program = start(0, 'full')
    const address = await program.address
    expect((await fetch(address)).status).toBe(200)
    const ping = async () => (await fetch(`${address}api/?action=ping`)).status
    expect(await ping()).toBe(503)
    rmSync(join(disk, 'photos'))
    expect(await ping()).toBe(200)
    await program.stop()

    writeFileSync(join(disk, 'photos'), Buffer.alloc(1_000_000))
    expect(() => writeFileSync(join(disk, 'more photos'), Buffer.alloc(4_000_000))).toThrow('ENOSPC')
    const noWindow = start(0, 'full', { DISPLAY: ':none', TALLIVO_BROWSER: '/bin/false', TMPDIR: disk })
    await expect.poll(noWindow.allSaid).toContain('Browser ki window nahi khuli')
    expect(await noWindow.ended).toBe(1)

    // as after errors on the disk
    execFileSync('mount', ['-o', 'remount,ro', disk])
    const readOnly = start(0, 'full', { DISPLAY: ':none', TALLIVO_BROWSER: '/bin/false' })
    await expect.poll(readOnly.allSaid).toContain(`likha nahi ja sakta: ${disk}`)
    expect(await readOnly.ended).toBe(1)
  },
)

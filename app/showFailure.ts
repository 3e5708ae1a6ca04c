import { spawnSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { hasScreen } from './platform.ts'

const escapeHtml = (text: string) => text.replace(/[&<]/g, (character) => `&#${character.charCodeAt(0)};`)

/** The message as a page of its own, because a computer may have no other way to show a box. Answers whether it was seen. */
function showInBrowser(browser: string, text: string): boolean {
  const page = `<meta charset="utf-8"><title>Tallivo</title>
    <body style="margin:32px;font:16px/1.5 sans-serif;background:#F5F7FB;color:#1B1F27;white-space:pre-line">${escapeHtml(text)}`
  let profile = ''
  try {
    profile = mkdtempSync(join(tmpdir(), 'tallivo-message-'))
  } catch {
    // a full disk
    return false
  }
  const args = [
    `--app=data:text/html,${encodeURIComponent(page)}`,
    `--user-data-dir=${profile}`,
    '--window-size=560,320',
  ]
  if (process.getuid?.() === 0) args.push('--no-sandbox')
  const { status } = spawnSync(browser, [...args, '--no-first-run', '--no-default-browser-check'], { stdio: 'ignore' })
  rmSync(profile, { recursive: true, force: true })
  return status === 0
}

/** The system's own message boxes; the first that is there is used. Answers whether there is one. */
function showInBox(text: string): boolean {
  const boxes: [string, ...string[]][] =
    process.platform === 'darwin'
      ? [
          [
            'osascript',
            '-e',
            'on run argv',
            '-e',
            'display alert "Tallivo" message (item 1 of argv)',
            '-e',
            'end run',
            text,
          ],
        ]
      : [
          ['zenity', '--error', '--no-markup', '--title=Tallivo', `--text=${text}`],
          ['kdialog', '--title', 'Tallivo', '--error', text],
          ['xmessage', '-center', text],
        ]
  return boxes.some(([command, ...args]) => !spawnSync(command, args, { stdio: 'ignore' }).error)
}

/** Says in the terminal, and where there is a screen in a window, why the program could not start. */
export function showFailure(text: string, browsers: string[], isOfBrowser: boolean): void {
  console.error(text)
  if (!hasScreen()) return
  const ways = [() => browsers.some((browser) => showInBrowser(browser, text)), () => showInBox(text)]
  // one that failed to open the shop may say that it has shown this
  if (isOfBrowser) ways.reverse()
  ways.some((show) => show())
}

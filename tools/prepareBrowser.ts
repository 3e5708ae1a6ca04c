import { spawnSync } from 'node:child_process'
import { findBrowser } from '#app/findBrowser.ts'

/** Installs Debian's packages, where it may. */
export function install(what: string, ...packages: string[]): void {
  if (process.platform !== 'linux' || process.getuid?.() !== 0) return
  console.log(`Installing ${what} …`)
  const options = { stdio: 'inherit', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } } as const
  if (spawnSync('apt-get', ['update'], options).status === 0)
    spawnSync('apt-get', ['install', '-y', '--no-install-recommends', ...packages], options)
}

/** Finds the browser that draws the window, installs one where it may, or says what to install. */
export function prepareBrowser(): string | undefined {
  if (!findBrowser()) install('Chromium', 'chromium')
  const browser = findBrowser()
  if (!browser)
    console.error('Please install Chromium, Google Chrome or Microsoft Edge (or name one in TALLIVO_BROWSER).')
  return browser
}

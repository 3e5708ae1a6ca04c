import { spawnSync } from 'node:child_process'
import { findBrowser } from '#app/findBrowser.ts'

function installChromium(): void {
  if (process.platform !== 'linux' || process.getuid?.() !== 0) return
  console.log('Installing Chromium …')
  const options = { stdio: 'inherit', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } } as const
  if (spawnSync('apt-get', ['update'], options).status === 0)
    spawnSync('apt-get', ['install', '-y', 'chromium'], options)
}

/** Finds the browser that draws the window, installs one where it may, or says what to install. */
export function prepareBrowser(): string | undefined {
  if (!findBrowser()) installChromium()
  const browser = findBrowser()
  if (!browser)
    console.error('Please install Chromium, Google Chrome or Microsoft Edge (or name one in TALLIVO_BROWSER).')
  return browser
}

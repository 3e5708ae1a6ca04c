import { existsSync, readFileSync, realpathSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = ['google-chrome', 'google-chrome-stable', 'chromium', 'chromium-browser', 'microsoft-edge', 'chrome']

const macApplications = ['Google Chrome', 'Microsoft Edge', 'Chromium']

const windowsPrograms = ['Google\\Chrome\\Application\\chrome.exe', 'Microsoft\\Edge\\Application\\msedge.exe']

function usualPlaces(env: NodeJS.ProcessEnv): string[] {
  if (process.platform === 'win32') {
    const folders = [env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA].filter((folder) => folder)
    return windowsPrograms.flatMap((program) => folders.map((folder) => join(folder!, program)))
  }
  if (process.platform === 'darwin') {
    const folders = ['/Applications', join(env.HOME ?? '/', 'Applications')]
    return macApplications.flatMap((name) =>
      folders.map((folder) => join(folder, `${name}.app/Contents/MacOS/${name}`)),
    )
  }
  const folders = [
    ...(env.PATH ?? '').split(delimiter),
    '/usr/bin',
    '/usr/local/bin',
    '/snap/bin',
    '/opt/google/chrome',
  ]
  return names.flatMap((name) => folders.filter((folder) => folder).map((folder) => join(folder, name)))
}

/** The installed Chromium-family browser that draws the window; `TALLIVO_BROWSER` names another one. */
export function findBrowser(env: NodeJS.ProcessEnv = process.env): string | undefined {
  return env.TALLIVO_BROWSER || usualPlaces(env).find((place) => existsSync(place))
}

const noteIn = (folder: string) => join(folder, 'browser.txt')

/** The browser that keeps this shop's data, while it exists: one that is installed later must not take that over. */
function keeperOf(folder: string): string | undefined {
  const known = existsSync(noteIn(folder)) && readFileSync(noteIn(folder), 'utf8')
  return known && existsSync(known) ? known : undefined
}

/** Those that may draw this shop's window, its keeper first; the next one takes over when that fails. */
export function browsersOfShop(folder: string, env: NodeJS.ProcessEnv = process.env): string[] {
  if (env.TALLIVO_BROWSER) return [env.TALLIVO_BROWSER]
  const found = [keeperOf(folder) ?? '', ...usualPlaces(env)].filter((place) => existsSync(place))
  const programs = found.map((place) => realpathSync(place))
  // one program can stand in several places
  return found.filter((_, at) => programs.indexOf(programs[at]) === at)
}

/** Notes the browser that has opened the shop. One that `TALLIVO_BROWSER` names for once takes over no other's shop. */
export function rememberBrowser(folder: string, browser: string, env: NodeJS.ProcessEnv = process.env): void {
  const keeper = keeperOf(folder)
  if (keeper !== browser && !(env.TALLIVO_BROWSER && keeper)) writeFileSync(noteIn(folder), browser)
}

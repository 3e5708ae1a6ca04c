import { existsSync, readFileSync, realpathSync, writeFileSync } from 'node:fs'
import { basename, delimiter, dirname, join, sep } from 'node:path'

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

const textOf = (file: string) => (existsSync(file) ? readFileSync(file, 'utf8') : '')

/** Where a browser's own files lie: beside the program, or within the same application on a Mac. */
const filesOf = (browser: string) => [
  dirname(realpathSync(browser)).replace(/\/MacOS$/, ''),
  // where `/usr/bin/chromium` is only a script
  `/usr/lib/${basename(browser)}`,
]

/** A shop from before the note was kept: its profile says where the PDF viewer of its browser lies. */
function browserOfProfile(folder: string, env: NodeJS.ProcessEnv): string | undefined {
  const profile = join(folder, 'window/Default')
  const settings = textOf(join(profile, 'Preferences')) + textOf(join(profile, 'Secure Preferences'))
  const isNamed = (files: string) => settings.includes(JSON.stringify(files + sep).slice(1, -1))
  return usualPlaces(env).find((place) => existsSync(place) && filesOf(place).some(isNamed))
}

/** The browser that keeps this shop's data, while it exists: one that is installed later must not take that over. */
function keeperOf(folder: string, env: NodeJS.ProcessEnv): string | undefined {
  const known = textOf(noteIn(folder)) || browserOfProfile(folder, env)
  return known && existsSync(known) ? known : undefined
}

/** Those that may draw this shop's window, its keeper first; the next one takes over when that fails. */
export function browsersOfShop(folder: string, env: NodeJS.ProcessEnv = process.env): string[] {
  if (env.TALLIVO_BROWSER) return [env.TALLIVO_BROWSER]
  const found = [keeperOf(folder, env) ?? '', ...usualPlaces(env)].filter((place) => existsSync(place))
  const programs = found.map((place) => realpathSync(place))
  // one program can stand in several places
  return found.filter((_, at) => programs.indexOf(programs[at]) === at)
}

/** Notes the browser that has opened the shop. One that `TALLIVO_BROWSER` names for once takes over no other's shop. */
export function rememberBrowser(folder: string, browser: string, env: NodeJS.ProcessEnv = process.env): void {
  const keeper = (env.TALLIVO_BROWSER && keeperOf(folder, env)) || browser
  if (textOf(noteIn(folder)) !== keeper) writeFileSync(noteIn(folder), keeper)
}

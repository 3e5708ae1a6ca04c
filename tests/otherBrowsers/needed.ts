import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

/** The programs that a browser's test starts, each with the Debian package that brings it. */
const needed = {
  WebKit: { WebKitWebDriver: 'webkit2gtk-driver', Xvfb: 'xvfb' },
  Firefox: { 'firefox-esr': 'firefox-esr' },
}

export const pathOf = (program: string): string | undefined =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .map((folder) => join(folder, program))
    .find(existsSync)

/** The packages that are still to be installed. */
export const missingPackages = (...browsers: (keyof typeof needed)[]): string[] =>
  browsers.flatMap((browser) =>
    Object.entries(needed[browser]).flatMap(([program, name]) => (pathOf(program) ? [] : [name])),
  )

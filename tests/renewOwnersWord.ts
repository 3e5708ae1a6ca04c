import { execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { visibleText } from './onScreen.ts'
import { programEnv } from './openProgram.ts'

const program = join(import.meta.dirname, '..')

/** The way of an owner who has forgotten his password or PIN: the login names a file, which names a command. Answers the new one. */
export async function renewOwnersWord(page: Page, home: string): Promise<string> {
  const [file] = /docs\/\S+/.exec(await visibleText(page, /docs\//).innerText())!
  const [, command] = /`npm start -- (\S+) <email>` prints a new one/.exec(readFileSync(join(program, file), 'utf8'))!
  const said = execFileSync('node', [join(program, 'app/main.ts'), command, 'rehmat@example.com'], {
    env: programEnv(home),
    encoding: 'utf8',
  })
  return /\d{6}/.exec(said)![0]
}

import { spawnSync } from 'node:child_process'
import { join } from 'node:path'

/** Runs a command of the packages, such as `vite`, and waits for it. Answers whether it went well. */
export function runTool(...command: string[]): boolean {
  return (
    spawnSync(process.execPath, [join(import.meta.dirname, 'run.mjs'), ...command], { stdio: 'inherit' }).status === 0
  )
}

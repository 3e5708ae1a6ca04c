import { existsSync, mkdirSync, readFileSync, rmdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { findBrowser } from '#app/findBrowser.ts'

const groups = '/sys/fs/cgroup'
/** Microseconds. Short, so that a browser out of time waits as for a slow processor, and not for a tenth of a second. */
const period = 20_000

/** Makes a control group, in either of Linux's two versions, whose processes together get this share of one core. */
function makeGroup(share: number): string {
  const quota = String(Math.round(period * share))
  const name = `tallivo-bench-${process.pid}`
  const first = ['cpu', 'cpu,cpuacct'].map((part) => join(groups, part)).find((root) => existsSync(join(root, 'tasks')))
  const group = join(first ?? groups, name)
  const shared = join(groups, 'cgroup.subtree_control')
  if (!first && !/\bcpu\b/.test(readFileSync(shared, 'utf8'))) writeFileSync(shared, '+cpu')
  mkdirSync(group)
  const limits = first
    ? { 'cpu.cfs_period_us': String(period), 'cpu.cfs_quota_us': quota }
    : { 'cpu.max': `${quota} ${period}` }
  for (const [file, limit] of Object.entries(limits)) writeFileSync(join(group, file), limit)
  return group
}

/** A program that starts the browser with this share of one processor core. Nothing where the system has no such limits. */
export function holdBack(share: number, folder: string) {
  let group: string
  try {
    group = makeGroup(share)
  } catch {
    return undefined
  }
  const browser = join(folder, 'slowBrowser.sh')
  const script = `#!/bin/sh\necho $$ > '${group}/cgroup.procs'\nexec '${findBrowser()}' "$@"\n`
  writeFileSync(browser, script, { mode: 0o755 })
  /** The browser's last process may end a moment after it. */
  const release = async () => {
    for (let tries = 0; tries < 50 && existsSync(group); tries++) {
      try {
        rmdirSync(group)
      } catch {
        await wait(100)
      }
    }
  }
  return { browser, release }
}

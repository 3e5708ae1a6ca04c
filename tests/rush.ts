import { execFile } from 'node:child_process'
import { availableParallelism } from 'node:os'
import { promisify } from 'node:util'
import { playRush, type RushResult, rushKinds } from './rush/playRush.ts'
import type { Transport } from './rush/RushShop.ts'
import { VirtualClock } from './rush/VirtualClock.ts'
import { workBesideStranger } from './stranger/besideStranger.ts'

// npm run rush -- [kind] [--hours 8] [--seed 1] [--at-once 8]
// npm run rush -- stranger [--shops 30] [--minutes 60]
const words = process.argv.slice(2)
const number = (name: string, otherwise: number) => {
  const place = words.indexOf(`--${name}`)
  return place < 0 ? otherwise : Number(words[place + 1])
}
const hours = number('hours', 8)
const seed = number('seed', 1)
const atOnce = number('at-once', availableParallelism())

/** Each group has a process of its own, which works under a virtual clock. */
async function play(runs: readonly string[]): Promise<RushResult[]> {
  const args = [import.meta.filename, 'play', ...runs, '--hours', String(hours), '--seed', String(seed)]
  const { stdout } = await promisify(execFile)(process.execPath, args, { maxBuffer: 1 << 28 })
  return JSON.parse(stdout)
}

async function playHere(runs: readonly string[]): Promise<RushResult[]> {
  const clock = new VirtualClock(Date.UTC(2026, 0, 5, 5))
  clock.install()
  const results = []
  for (const [kind, transport] of runs.map((run) => run.split('/')))
    results.push(await playRush(clock, kind, transport as Transport, [hours, seed]))
  return results
}

async function playAll(kinds: string[]): Promise<void> {
  const runs = kinds.flatMap((kind) => [`${kind}/wifi`, `${kind}/server`])
  const groups = Array.from({ length: Math.min(atOnce, runs.length) }, (_, group) =>
    runs.filter((_, place) => place % atOnce === group),
  )
  const played = await Promise.all(groups.map(play))
  const results = new Map(groups.flatMap((group, place) => group.map((run, at) => [run, played[place][at]] as const)))
  const rows = runs.map((run) => {
    const { papers, equalNumbers, lostLines, differences, errors, doneTwice } = results.get(run)!
    const found = [...lostLines, ...differences, ...errors]
    if (found.length > 0) console.log(`${run}:\n  ${found.slice(0, 5).join('\n  ')}`)
    const twice = Object.entries(doneTwice).map(([what, count]) => `${count} ${what}`)
    return {
      run,
      papers,
      'equal numbers': equalNumbers,
      'lost lines': lostLines.length,
      differences: differences.length,
      errors: errors.length,
      'done by two': twice.join(', '),
    }
  })
  console.table(rows)
  const isGood = rows.every((row) => row['equal numbers'] + row['lost lines'] + row.differences + row.errors === 0)
  process.exitCode = isGood ? 0 : 1
}

async function playStranger(): Promise<void> {
  console.warn = () => {}
  const { alone, beside, bills, serverMegabytes, failed, lost, deeds } = await workBesideStranger(
    number('shops', 30),
    number('minutes', 60) * 60,
  )
  console.table({ alone, 'beside a stranger': beside })
  console.table(deeds)
  console.log(`${bills} bills, the server took up to ${serverMegabytes} MB.`)
  const found = [...lost, ...failed]
  console.log(`${lost.length} shops lack something, ${failed.length} requests failed.`, ...found.slice(0, 20))
  process.exit(found.length > 0 ? 1 : 0)
}

if (words[0] === 'stranger') await playStranger()
else if (words[0] === 'play') {
  const log = console.log
  console.warn = console.error = () => {}
  log(JSON.stringify(await playHere(words.slice(1, words.indexOf('--hours')))))
  process.exit()
} else await playAll(words[0] && !words[0].startsWith('--') ? [words[0]] : Object.keys(rushKinds))

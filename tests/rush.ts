import { execFile } from 'node:child_process'
import { availableParallelism } from 'node:os'
import { promisify } from 'node:util'
import { playRush, type RushResult, rushKinds } from './rush/playRush.ts'

// npm run rush -- [kind] [--hours 8] [--seed 1]
const words = process.argv.slice(2)
const number = (name: string, otherwise: number) => {
  const place = words.indexOf(`--${name}`)
  return place < 0 ? otherwise : Number(words[place + 1])
}
const hours = number('hours', 8)
const seed = number('seed', 1)
const atOnce = number('at-once', availableParallelism())

/** Each run has a process of its own, because it takes the place of the clock. */
async function play(kind: string, transport: string): Promise<RushResult> {
  const args = [import.meta.filename, 'play', kind, transport, '--hours', String(hours), '--seed', String(seed)]
  const { stdout } = await promisify(execFile)(process.execPath, args, { maxBuffer: 1 << 28 })
  return JSON.parse(stdout)
}

async function playAll(kinds: string[]): Promise<void> {
  const runs = kinds.flatMap((kind) => (['wifi', 'server'] as const).map((transport) => ({ kind, transport })))
  const results = new Map<string, RushResult>()
  const waiting = [...runs]
  const worker = async () => {
    for (let run = waiting.shift(); run; run = waiting.shift())
      results.set(`${run.kind} ${run.transport}`, await play(run.kind, run.transport))
  }
  await Promise.all(Array.from({ length: atOnce }, worker))
  const rows = runs.map(({ kind, transport }) => {
    const { papers, equalNumbers, lostLines, differences, errors, doneTwice } = results.get(`${kind} ${transport}`)!
    const found = [...lostLines, ...differences, ...errors]
    if (found.length > 0) console.log(`${kind} over ${transport}:\n  ${found.slice(0, 5).join('\n  ')}`)
    const twice = Object.entries(doneTwice).map(([what, count]) => `${count} ${what}`)
    return {
      kind,
      over: transport,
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

if (words[0] === 'play') {
  const log = console.log
  console.warn = console.error = () => {}
  log(JSON.stringify(await playRush(words[1], words[2] as 'wifi', hours, seed)))
  process.exit()
} else await playAll(words[0] && !words[0].startsWith('--') ? [words[0]] : Object.keys(rushKinds))

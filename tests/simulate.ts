import { courses, lines, simulateMainDevices } from './simulation/mainDevices.ts'
import { simulate } from './simulation/simulate.ts'

const number = (name: string, otherwise: number) => {
  const place = process.argv.indexOf(`--${name}`)
  return place < 0 ? otherwise : Number(process.argv[place + 1])
}

const from = number('from', 1)
const most = number('most', 3)
console.warn = () => {}

async function tryAll(seeds: number, live: (seed: number) => Promise<string[]>): Promise<number> {
  let failed = 0
  for (let seed = from; seed < from + seeds; seed++) {
    const problems = await live(seed).catch((error) => [error.stack ?? String(error)])
    if (problems.length === 0) continue
    failed++
    if (failed <= most) console.log(`Seed ${seed}:\n  ${problems.slice(0, 8).join('\n  ')}`)
    if (failed === most && !isOfMainDevices) break
  }
  return failed
}

// npm run simulate -- --seeds 1000 --from 1
// npm run simulate -- --main-devices --seeds 60 --most 0
const isOfMainDevices = process.argv.includes('--main-devices')
const seeds = number('seeds', isOfMainDevices ? 10 : 1000)
const trials = isOfMainDevices
  ? Object.keys(courses).flatMap((course) =>
      lines.map((line) => ({
        name: `${course}, ${line}`,
        live: (seed: number) => simulateMainDevices(seed, line, course),
      })),
    )
  : [{ name: 'all', live: simulate }]
for (const { name, live } of trials) {
  const failed = await tryAll(seeds, live)
  console.log(`${name}: ${failed} of the seeds from ${from} failed.`)
  if (failed > 0) process.exitCode = 1
}

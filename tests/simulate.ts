import { simulate } from './simulation/simulate.ts'

const number = (name: string, otherwise: number) => {
  const place = process.argv.indexOf(`--${name}`)
  return place < 0 ? otherwise : Number(process.argv[place + 1])
}

// npm run simulate -- --seeds 1000 --from 1
const from = number('from', 1)
const seeds = number('seeds', 1000)
console.warn = () => {}
let failed = 0
for (let seed = from; seed < from + seeds; seed++) {
  const problems = await simulate(seed).catch((error) => [error.stack ?? String(error)])
  if (problems.length === 0) continue
  failed++
  console.log(`Seed ${seed}:\n  ${problems.slice(0, 8).join('\n  ')}`)
  if (failed === number('most', 3)) break
}
console.log(`${failed} of the seeds from ${from} failed.`)
process.exitCode = failed > 0 ? 1 : 0

import { join } from 'node:path'
import { runnerImport } from 'vite'
import { checkSequences, plays } from './checkSequences.ts'

const agency = join(import.meta.dirname, '../tourOperator/sequences/checkAgencySequences.ts')

// npm run sequences -- [caravo] <runs> <seed>
const words = process.argv.slice(2)
const [runs = 10_000, seed = 1] = words.filter((word) => word !== 'caravo').map(Number)
if (words.includes('caravo')) {
  // it reads the agency's reports, which draw components, and Node alone knows none
  const { module } = await runnerImport<typeof import('../tourOperator/sequences/checkAgencySequences.ts')>(agency, {
    configFile: false,
  })
  const { size } = module.checkAgencySequences(runs, seed).accepted
  console.log(`tour operator: the books agree after ${runs} sequences of ${size} different operations`)
} else {
  for (const [name, play] of Object.entries(plays)) {
    checkSequences(play, runs, seed)
    console.log(`${name}: the books agree after ${runs} sequences`)
  }
}

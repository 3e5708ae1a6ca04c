import { checkAgencySequences } from '../tourOperator/sequences/checkAgencySequences.ts'
import { checkSequences, plays } from './checkSequences.ts'

// npm run sequences -- [caravo] <runs> <seed>
const words = process.argv.slice(2)
const [runs = 10_000, seed = 1] = words.filter((word) => word !== 'caravo').map(Number)
if (words.includes('caravo')) {
  const { size } = checkAgencySequences(runs, seed).accepted
  console.log(`tour operator: the books agree after ${runs} sequences of ${size} different operations`)
} else {
  for (const [name, play] of Object.entries(plays)) {
    checkSequences(play, runs, seed)
    console.log(`${name}: the books agree after ${runs} sequences`)
  }
}

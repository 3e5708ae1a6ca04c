import { checkSequences, plays } from './checkSequences.ts'

// npm run sequences -- <runs> <seed>
const [runs = 10_000, seed = 1] = process.argv.slice(2).map(Number)
for (const [name, play] of Object.entries(plays)) {
  checkSequences(play, runs, seed)
  console.log(`${name}: the books agree after ${runs} sequences`)
}

import { updateOverBrokenLine } from './brokenLine.ts'
import { killWhileSelling } from './killWhileSelling.ts'

const report = (text: string, faults: string[]) => {
  console.log(`${text} ${faults.length} faults`, ...faults)
  process.exitCode = faults.length > 0 ? 1 : 0
}

const [what] = process.argv.slice(2)
if (what === 'update') report('Updated over a line that breaks at each package in turn.', await updateOverBrokenLine())
else {
  const rounds = Number(what) || 50
  const { sales, faults } = await killWhileSelling(rounds)
  report(`Killed ${rounds} times. ${sales} sales,`, faults)
}

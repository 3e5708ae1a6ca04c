import { killWhileSelling } from './killWhileSelling.ts'

const rounds = Number(process.argv[2]) || 50
const { sales, faults } = await killWhileSelling(rounds)
console.log(`Killed ${rounds} times. ${sales} sales, ${faults.length} faults`, ...faults)
process.exitCode = faults.length > 0 ? 1 : 0

import { agreesToRates } from '#editions/shared/questions/agreesToRates.ts'

/** Why a price is not saved: it is less than half the cost, where most often a digit is missing, and the user went back to it. */
export const lossRefusal = async (name: string, sale: number, cost: number): Promise<string | undefined> =>
  (await agreesToRates([{ name, total: sale, cost, isTyped: true }])) ? undefined : 'Selling price theek karein.'

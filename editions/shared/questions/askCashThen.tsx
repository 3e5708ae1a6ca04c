import type { Closing } from '#core/closing/drawer.ts'
import { dayKey } from '#core/formats/dates.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { moneyIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { openForm } from '#kit/overlays/openForm.tsx'

interface Payment {
  at: number
  amount: number
  method: string
}

/** "Sirf khata galat tha to 500 likhein, kuch nahi tha to 0. Phir sahi payment aaj likhein." */
interface Words {
  allOfIt: string
  next: string
  save: string
}

const ofPayment: Words = { allOfIt: 'Sirf khata galat tha', next: 'Phir sahi payment aaj likhein.', save: 'Delete' }

const isCounted = (at: number, closings: readonly Closing[]) =>
  dayKey(at) !== dayKey(Date.now()) || closings.some((closing) => closing.day === dayKey(at) && closing.at >= at)

/**
 * Asks what of a wrong cash payment was really in the drawer, or left it, when that was counted: the right payment is written
 * down now, and must not be counted again. Nothing when the user went back.
 */
export async function askCashThen(
  { at, amount, method }: Payment,
  cameIn: boolean,
  closings: readonly Closing[],
  { allOfIt, next, save } = ofPayment,
): Promise<number | undefined> {
  if (method !== 'cash' || !isCounted(at, closings)) return 0
  const word = cameIn ? 'aaye' : 'gaye'
  let cash: number | undefined
  await openForm({
    title: `${dateText(at)} ko asal mein kitne ${word}?`,
    width: 420,
    // an Enter too many must not answer
    values: { cash: '' },
    fields: ({ values, set }) => (
      <NumberField
        label={`Galle ${cameIn ? 'mein' : 'se'} ${word}`}
        help={`${allOfIt} to ${quantityText(Math.abs(amount))} likhein, kuch nahi tha to 0. ${next}`}
        value={values.cash}
        onChange={(cash) => set({ cash })}
      />
    ),
    saveLabel: save,
    save: async (values) => {
      if (typedNumber(values.cash) === undefined) return `Galle ${cameIn ? 'mein' : 'se'} ${word}: raqam ya 0 likhein`
      cash = Math.sign(amount) * moneyIn(values.cash)
      return undefined
    },
  })
  return cash
}

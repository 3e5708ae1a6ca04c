import { isDue } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { say } from '#kit/texts/say.ts'

interface Paid {
  amount: number
  /** in whose khata it can stay, if there is one */
  party?: string
  toSupplier?: boolean
}

/**
 * Asks before a bill is cancelled or deleted on which money was paid, and names it. Answers whether it stays in the khata as
 * an advance; nothing when the bill is to stay as it is.
 */
export async function askToUndoPaid(
  question: Parameters<typeof confirm>[0] & { text?: string },
  { amount, party, toSupplier }: Paid,
): Promise<boolean | undefined> {
  const sum = money(amount)
  const back = toSupplier
    ? say(`${sum} came back`, `${sum} wapas mil gaye`)
    : say(`${sum} paid back`, `${sum} wapas diye`)
  const walkIn = toSupplier
    ? say(`Take ${sum} back from the supplier.`, `${sum} supplier se wapas lein.`)
    : say(`Give ${sum} back to the customer.`, `${sum} customer ko wapas dein.`)
  const told = isDue(amount) && (party ? say(`${sum} was paid on it.`, `${sum} is par diye gaye the.`) : walkIn)
  const texts = [question.text, told].filter(Boolean)
  if (!isDue(amount) || !party) return (await confirm({ ...question, text: texts.join('\n') })) ? false : undefined
  const chosen = await chooseOption({
    title: question.title,
    subtitle: texts.join(' '),
    asksForChoice: true,
    options: [
      { key: 'back', label: back, icon: toSupplier ? 'money_in' : 'money_out' },
      {
        key: 'keep',
        label: say('Keep as advance', 'Advance rakhein'),
        detail: say(`It stays in the account of ${party}`, `${party} ke khate mein jama rahenge`),
        icon: 'ledger',
      },
    ],
  })
  return chosen && chosen === 'keep'
}

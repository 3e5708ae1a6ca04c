import { accepted } from '#core/database/refusal.ts'
import type { TradeReturn } from '#editions/shopTemplate/returns/return.ts'
import { useTrade } from '#editions/shopTemplate/useBooks.ts'
import { Chip } from '#kit/buttons/Chip.tsx'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { Text } from '#kit/typography/Text.tsx'
import type { autoPartsData } from '../data.ts'
import { claimStatuses, claimStatusLabel } from './claim.ts'

const tones = ['warning', 'success', 'danger'] as const

/** How a claim stands; a press changes it. */
export function ClaimStatus({ claim: { uid, status = 0 } }: { claim: TradeReturn }) {
  const { shop } = useTrade()
  const change = async () => {
    const options = claimStatuses.map((label, at) => ({ key: `${at}`, label }))
    const chosen = await chooseOption({ title: 'Claim status', options })
    if (chosen) accepted(await shop.calls<typeof autoPartsData>('autoparts').setClaimStatus(uid, Number(chosen)))
  }
  const label = (
    <Text size="small" tone={tones[status] ?? tones[0]} as="span">
      {claimStatusLabel(status)}
    </Text>
  )
  return <Chip label={label} onPress={change} />
}

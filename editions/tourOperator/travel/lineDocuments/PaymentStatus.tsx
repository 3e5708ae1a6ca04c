import { Pill } from '#kit/typography/Pill.tsx'
import { useAgency } from '../../access/agency.ts'
import { documentPaymentStatus } from './documentTexts.ts'
import type { LineDocument } from './lineDocument.ts'

const tones = { Paid: 'success', Partial: 'warning', 'Un Paid': 'danger', 'Not Posted': 'neutral' } as const

export function PaymentStatus({ document }: { document: LineDocument }) {
  const status = documentPaymentStatus(useAgency().shop, document)
  return <Pill tone={tones[status]}>{status}</Pill>
}

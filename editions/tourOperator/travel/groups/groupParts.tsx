import { isDue } from '#core/formats/tolerances.ts'
import type { Tone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import type { Group } from './group.ts'

const statusTones = new Map<string, Tone>([
  ['Active', 'success'],
  ['Pending', 'warning'],
  ['Completed', 'info'],
])

export const groupStatuses = [...statusTones.keys()]

export function GroupStatus({ group }: { group: Group }) {
  const status = group.status || 'Active'
  return <Pill tone={statusTones.get(status)}>{status}</Pill>
}

export const balanceTone = (balance: number): Tone => (isDue(balance) ? 'warning' : 'success')

import type { IconKey } from '../icons/IconKey.ts'

/** One of several values the user can choose from. */
export interface Choice<Value> {
  value: Value
  label: string
  icon?: IconKey
  /** a number after the label: what is waiting behind it */
  count?: number
}

import type { Choice } from '../buttons/Chips.tsx'

/** Names as choices. `own` is a record's own one, which may have left the list since. */
export const namedChoices = (usual: readonly string[], own = ''): Choice<string>[] =>
  [...new Set([...usual, own])].filter(Boolean).map((value) => ({ value, label: value }))

import type { Choice } from '../buttons/Chips.tsx'

/** Names as choices. `own` is a record's own one, which may have left the list since. */
export const namedChoices = (usual: readonly string[], own = ''): Choice<string>[] =>
  [...new Set([...usual, own])].filter(Boolean).map((value) => ({ value, label: value }))

/** Records as choices by their names. With `none`, an entry of that label comes first and stands for no record. */
export const recordChoices = (records: readonly { uid: string; name: string }[], none?: string): Choice<string>[] => [
  ...(none === undefined ? [] : [{ value: '', label: none }]),
  ...records.map(({ uid, name }) => ({ value: uid, label: name })),
]

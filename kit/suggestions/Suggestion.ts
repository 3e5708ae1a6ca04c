/** What a text field asks for; a field that says nothing is offered everything. */
export type FieldKind = 'item' | 'party' | 'doc'

export interface Suggestion {
  text: string
  /** second line, its parts joined by " • " */
  detail?: string
  /** kind word such as "Item", "Customer", "Ticket" */
  tag?: string
  /** name of a feature icon */
  icon?: string
}

/** The records of one business kind that answer these kinds; an empty set asks for all. */
export type SuggestionProvider = (kinds: ReadonlySet<FieldKind>) => Suggestion[]

type Source = readonly [offeredIn: readonly FieldKind[], list: () => Suggestion[]]

/** Offers each list in the fields that it names, and all of them in a field that says nothing. */
export const suggestionsFrom =
  (...sources: Source[]): SuggestionProvider =>
  (asked) =>
    sources.flatMap(([kinds, list]) => (asked.size === 0 || kinds.some((kind) => asked.has(kind)) ? list() : []))

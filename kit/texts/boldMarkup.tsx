import type { ReactNode } from 'react'

/** A text whose bold runs stand between `<b>` and `</b>`. Everything else, other tags too, stays text. */
export function boldMarkup(text: string): ReactNode[] {
  // a split by a pattern with one group gives plain and bold runs in turn
  return text.split(/<b>(.*?)<\/b>/).map((run, index) => (index % 2 ? <b key={index}>{run}</b> : run))
}

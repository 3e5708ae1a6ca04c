import type { CSSProperties, ReactNode } from 'react'
import { lineDirection, scriptLang } from '../texts/uiText.ts'
import { classes, type Tone, toneStyle } from '../theme/styling.ts'
import css from './Text.module.css'

type TextSize =
  | 'total'
  | 'cash'
  | 'figure'
  | 'kpi'
  | 'title'
  | 'bar'
  | 'lineTotal'
  | 'name'
  | 'heading'
  | 'body'
  | 'small'
  | 'label'
  | 'caption'

interface Props {
  /** size and weight by what the text is */
  size?: TextSize
  tone?: Tone | 'muted' | 'ink'
  /** one line, cut with an ellipsis */
  oneLine?: boolean
  /** at most two */
  twoLines?: boolean
  align?: CSSProperties['textAlign']
  as?: 'span' | 'div' | 'p' | 'h1' | 'h2' | 'h3'
  lang?: string
  children: ReactNode
}

/** A text in one of the type sizes. Screens have no sizes of their own. */
export function Text({ size = 'body', tone, oneLine, twoLines, align, as: Element = 'div', lang, children }: Props) {
  const plain = tone === 'muted' || tone === 'ink' ? tone : undefined
  return (
    <Element
      className={classes(
        css[size],
        plain && css[plain],
        tone && !plain && css.toned,
        oneLine && css.oneLine,
        twoLines && css.twoLines,
      )}
      style={{ ...(plain ? undefined : toneStyle(tone as Tone)), textAlign: align }}
      lang={lang ?? scriptLang(children)}
      dir={oneLine && !align ? lineDirection(children) : undefined}
    >
      {children}
    </Element>
  )
}

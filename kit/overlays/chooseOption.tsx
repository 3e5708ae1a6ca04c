import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import css from './chooseOption.module.css'
import { openSheet } from './openSheet.tsx'
import { goBack } from './wentBack.ts'

export interface Option<K extends string = string> {
  key: K
  label: string
  detail?: string
  icon?: IconKey
  /** destroys something: drawn red */
  danger?: boolean
}

interface Choice<K extends string> {
  title?: string
  subtitle?: string
  icon?: IconKey
  options: Option<K>[]
  /** no answer is the usual one: Enter alone gives none */
  asksForChoice?: boolean
}

/** Lets the user pick one of a few; returns its key, undefined if cancelled. */
export async function chooseOption<K extends string>({
  options,
  asksForChoice,
  ...frame
}: Choice<K>): Promise<K | undefined> {
  const chosen = await openSheet<K>({
    ...frame,
    width: 420,
    content: (close) => (
      <ul
        className={css.options}
        tabIndex={asksForChoice ? -1 : undefined}
        data-autofocus={asksForChoice || undefined}
        onKeyDown={({ key, target, currentTarget: list }) =>
          key === 'ArrowDown' && target === list && list.querySelector('button')?.focus()
        }
      >
        {options.map((option, place) => (
          <li key={option.key}>
            <button
              type="button"
              className={option.danger ? `${css.option} ${css.danger}` : css.option}
              data-autofocus={(!asksForChoice && place === 0) || undefined}
              onClick={() => close(option.key)}
              onKeyDown={(event) => moveAlong(event.key, event.currentTarget) && event.preventDefault()}
            >
              {option.icon && <FeatureIcon name={option.icon} size={26} colour={option.danger ? 'red' : undefined} />}
              <span>
                {option.label}
                {option.detail && <small>{option.detail}</small>}
              </span>
            </button>
          </li>
        ))}
      </ul>
    ),
  })
  if (chosen === undefined) goBack()
  return chosen
}

/** The arrows go from row to row. */
function moveAlong(key: string, row: HTMLElement): boolean {
  const item = row.parentElement
  const next = { ArrowDown: item?.nextElementSibling, ArrowUp: item?.previousElementSibling }[key]
  next?.querySelector('button')?.focus()
  return key === 'ArrowDown' || key === 'ArrowUp'
}

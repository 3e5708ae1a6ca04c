import { createContext, type ReactNode, use, useEffect, useRef } from 'react'
import { say } from '#core/formats/say.ts'
import { kinds } from '#core/kinds.ts'
import { Button, type ButtonKind } from '../buttons/Button.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { keepScrollable } from '../keyboard/focus.ts'
import { chooseOption } from '../overlays/chooseOption.tsx'
import { KeyCap } from '../shortcuts/KeyCap.tsx'
import { lineDirection } from '../texts/uiText.ts'
import { useLook } from '../theme/KitProvider.tsx'
import { classes } from '../theme/styling.ts'
import { shownPages } from './noticePlace.ts'
import css from './Page.module.css'
import { usePage } from './PageStack.tsx'
import { useRegistered } from './screenRegistry.ts'
import { useIsPhone } from './widths.ts'

export interface PageAction {
  label: string
  icon: IconKey
  kind?: ButtonKind
  /** its key, shown on wide windows */
  keys?: string
  disabled?: boolean
  /** the icon says enough: delete, print */
  iconOnly?: boolean
  run: () => unknown
}

interface Props {
  title: string
  /** a short line over the title, such as the part of the program */
  over?: string
  subtitle?: ReactNode
  /** on narrow windows the first two are icons and the others open from "Aur" */
  actions?: readonly PageAction[]
  /** on narrow windows all actions stay buttons with their labels, under the title */
  labelledActions?: boolean
  /** at the end of the title's line */
  trailing?: ReactNode
  /** between title and content, and never scrolled away: search, filters, tabs */
  band?: ReactNode
  /** which tab the content belongs to: another one begins at its top */
  tab?: string
  /** the content scrolls inside itself and fills the page */
  fills?: boolean
  /** stays in sight under the content: buttons, the main one last, and what belongs beside them */
  bottom?: ReactNode
  /** shows notices over the title, for counters, whose bottom edge must stay visible */
  noticesAtTitle?: boolean
  /** the main thing to do here: at the foot on the right, or the last of the actions in a wide window of a kind's own shell */
  floating?: PageAction
  children: ReactNode
}

/** A screen with its title, its actions and the way back when it lies over another one. */
export function Page(props: Props) {
  const { title, subtitle, trailing, band, fills, bottom, children } = props
  const { pushed, back } = usePage()
  const tabEnd = use(TabHeadEnd)
  const around = use(AroundTabs)
  const over = props.over ?? (pushed ? undefined : around.over)
  const isPhone = useIsPhone()
  const { kind } = useLook()
  const isInHead = !isPhone && kind && kinds[kind].ownShell
  const main = props.floating && { kind: 'primary' as const, ...props.floating }
  const actions = [...(props.actions ?? []), ...(main && isInHead ? [main] : [])]
  const floating = !isInHead && main
  const own = useRef<HTMLElement>(null)
  useRegistered(shownPages, own, { alsoCovered: true })
  const body = useRef<HTMLDivElement>(null)
  // On a phone even the figures of an empty list are taller than the window.
  useEffect(() => {
    if (isPhone && !fills && body.current) keepScrollable(body.current)
  })
  const buttons = actions.length > 0 && (
    <div className={css.actions}>
      {isPhone && !props.labelledActions ? (
        <IconActions actions={actions} shown={!pushed && tabEnd && actions.length > 2 ? 1 : 2} />
      ) : (
        actions.map((action) => <ActionButton key={action.label} {...action} size="small" />)
      )}
    </div>
  )
  const under = isPhone && props.labelledActions
  return (
    <section ref={own} className={css.page} aria-label={title}>
      <header className={css.head}>
        {pushed && (
          <Button size="small" icon="back" iconOnly label={say('Back', 'Wapas')} enter="skip" onPress={back} />
        )}
        <div className={css.titles} data-notice-place={props.noticesAtTitle || undefined}>
          {over && <p className={css.over}>{over}</p>}
          <h1 dir={lineDirection(title)}>{title}</h1>
          {subtitle && <p className={css.subtitle}>{subtitle}</p>}
        </div>
        {!under && buttons}
        {trailing}
        {!pushed && tabEnd}
      </header>
      {under && buttons}
      {band && <div className={css.band}>{band}</div>}
      <div key={props.tab} ref={body} className={classes(css.body, fills && css.fills)}>
        {children}
        {!pushed && !fills && around.foot && <div className={css.tabFoot}>{around.foot}</div>}
      </div>
      {(bottom || floating) && (
        <footer className={css.bottom}>
          <div className={css.bottomContent}>{bottom}</div>
          {floating && <ActionButton {...floating} />}
        </footer>
      )}
    </section>
  )
}

function ActionButton({ keys, run, ...button }: PageAction & { size?: 'small' }) {
  const cap = !useIsPhone() && keys && <KeyCap keys={keys} light={button.kind === 'primary'} />
  return <Button {...button} end={cap} onPress={run} />
}

function IconActions({ actions, shown }: { actions: readonly PageAction[]; shown: number }) {
  const beside = actions.slice(0, shown)
  const rest = actions.slice(beside.length)
  async function openRest() {
    const options = rest.filter((action) => !action.disabled)
    const chosen = await chooseOption({
      options: options.map(({ label, icon, kind }) => ({ key: label, label, icon, danger: kind === 'danger' })),
    })
    await options.find((action) => action.label === chosen)?.run()
  }
  return (
    <>
      {beside.map(({ label, icon, kind, disabled, run }) => (
        <Button key={label} size="small" iconOnly {...{ label, icon, kind, disabled }} onPress={run} />
      ))}
      {rest.length > 0 && <Button size="small" iconOnly icon="dots" label={say('More', 'Aur')} onPress={openRest} />}
    </>
  )
}

/** What a shell adds to each of its tabs: a line over the title, and one after the content where that scrolls. */
export const AroundTabs = createContext<{ over?: string; foot?: ReactNode }>({})

/** What a shell shows at the end of the title line of each of its tabs, such as the state of sync on a phone. */
export const TabHeadEnd = createContext<ReactNode>(undefined)

import { type ReactNode, useRef } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { say } from '#core/formats/say.ts'
import { Button } from '../buttons/Button.tsx'
import type { Command } from '../command.ts'
import { openPage } from '../frame/openPage.ts'
import { useIsPhone } from '../frame/widths.ts'
import { TopBar } from '../menus/TopBar.tsx'
import { shortcutMenu, useShortcutLabels } from '../shortcuts/shortcuts.ts'
import { useShortcuts } from '../shortcuts/useShortcuts.ts'
import { type SearchGroup, SearchPage } from './SearchPage.tsx'

export const searchShortcuts = {
  ...shortcutMenu('Search', '', { 'shell.search': ['Search', 'Ctrl+K'] }),
  inShell: true,
  get subtitle() {
    return say('On every page', 'Har screen par')
  },
}

interface Props {
  hint: string
  /** where the typed text is looked for, in this order; asked for at each search */
  groups: () => readonly SearchGroup<unknown>[]
  /** what is done most, such as a new sale */
  action: Pick<Command, 'icon' | 'label' | 'open'>
  leading?: ReactNode
  /** state chips and further buttons */
  children?: ReactNode
}

/** The bar over an edition's pages on wide windows: search, today, the main action and how sync stands. */
export function EditionTopBar({ hint, groups, action, leading, children }: Props) {
  const field = useRef<HTMLInputElement>(null)
  const shortcut = useShortcutLabels(searchShortcuts)('shell.search')
  useShortcuts(searchShortcuts, { 'shell.search': () => field.current?.focus() })
  if (useIsPhone()) return null
  const onSearch = (text: string) => void openPage(<SearchPage text={text} groups={groups()} />)
  return (
    <TopBar search={{ hint, shortcut, field, onSearch }} date={formatDate(Date.now(), 'd MMM yyyy')} leading={leading}>
      <Button kind="primary" icon={action.icon} label={action.label} onPress={action.open} />
      {children}
    </TopBar>
  )
}

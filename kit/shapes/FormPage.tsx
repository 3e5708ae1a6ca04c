import { type ReactNode, useEffect, useRef } from 'react'
import { Button } from '../buttons/Button.tsx'
import { leadToField } from '../fields/leadToField.ts'
import { refuseNoNumber } from '../fields/refuseNoNumber.ts'
import { photoDrawn } from '../files/pickPhoto.ts'
import { Page, type PageAction } from '../frame/Page.tsx'
import { useLeaveQuestion, usePage } from '../frame/PageStack.tsx'
import { useNarrowerThan } from '../frame/widths.ts'
import type { IconKey } from '../icons/IconKey.ts'
import { isNumberField, retypeNumber } from '../keyboard/focus.ts'
import { confirmDiscard } from '../overlays/confirm.tsx'
import { dismissNotices, notice } from '../overlays/notice.ts'
import { formShortcuts, refusalOfSave } from '../overlays/openForm.tsx'
import { wentBack } from '../overlays/wentBack.ts'
import { KeyCap } from '../shortcuts/KeyCap.tsx'
import { useFixedKeys, useShortcuts } from '../shortcuts/useShortcuts.ts'

interface Props {
  title: string
  over?: string
  subtitle?: ReactNode
  actions?: readonly PageAction[]
  /** something was typed: going back asks first */
  isChanged: boolean
  saveLabel: string
  canSave?: boolean
  /** totals that stay in sight beside the button */
  summary?: ReactNode
  /** Returns why it refuses, or nothing. Closing the page is up to it. Runs once at a time. */
  save: () => Promise<string | undefined> | string | undefined
  /** Goes where a page of the menu leads once it is saved. Who went elsewhere while it was being saved stays there. */
  onSaved?: () => void
  /** further ways to end the form, such as saving and printing; each has a button and may have its keys */
  otherSaves?: readonly { label: string; icon: IconKey; keys?: string; save: Props['save'] }[]
  children: ReactNode
}

/** A form too large for a dialog. Its button stays in sight, Ctrl+S saves, and a refusal keeps what was typed and leads to the field that it names. */
export function FormPage({
  isChanged,
  saveLabel,
  canSave = true,
  summary,
  save,
  onSaved,
  otherSaves = [],
  children,
  ...page
}: Props) {
  const fields = useRef<HTMLDivElement>(null)
  const busy = useRef(false)
  // a form that leads elsewhere once it is saved has nothing to lose
  const isSaved = useRef(false)
  const isTypedOn = useRef(false)
  // a proposed amount gives way to a typed one
  useEffect(retypeNumber, [])

  const ways = useRef([save])
  ways.current = [save, ...otherSaves.map((other) => other.save)]

  /** ends with whether the form was saved */
  const saving = useRef<Promise<boolean>>(undefined)
  async function saveOnce(way = 0): Promise<void> {
    if (busy.current || !canSave) return
    busy.current = true
    saving.current = saveBy(way)
    await saving.current
  }

  async function saveBy(way: number): Promise<boolean> {
    isTypedOn.current = false
    const form = fields.current
    try {
      // remove the notice of an earlier refusal
      dismissNotices()
      await photoDrawn()
      const problem = refuseNoNumber(fields.current)
      const refused = problem ?? (await refusalOfSave(ways.current[way]))
      if (refused && !wentBack()) notice(refused, true)
      if (refused && !problem) leadToField(fields.current, refused)
      const field = document.activeElement
      // what is typed after a wrong number takes its place
      if (refused && !isTypedOn.current && isNumberField(field) && fields.current?.contains(field)) field.select()
      isSaved.current = !refused
      if (!refused && form?.isConnected) onSaved?.()
      return !refused
    } finally {
      busy.current = false
    }
  }

  const button = useRef<HTMLButtonElement>(null)
  useShortcuts(formShortcuts, { 'form.save': () => button.current?.click() })
  useFixedKeys(Object.fromEntries(otherSaves.map(({ keys }, at) => [keys, () => saveOnce(at + 1)])))
  const { pushed } = usePage()
  const isNarrow = useNarrowerThan(700)
  useLeaveQuestion(() => {
    if (!isChanged || (!pushed && (busy.current || isSaved.current))) return true
    // who goes on while it is being saved has left nothing unsaved, unless it is refused
    return (busy.current && saving.current) || confirmDiscard()
  })
  return (
    <Page
      {...page}
      bottom={
        <>
          {summary && <div>{summary}</div>}
          {otherSaves.map(({ label, icon, keys }, at) => (
            <Button
              key={label}
              size="main"
              enter="skip"
              label={label}
              icon={icon}
              iconOnly={isNarrow}
              end={keys && !isNarrow && <KeyCap keys={keys} />}
              disabled={!canSave}
              onPress={() => saveOnce(at + 1)}
            />
          ))}
          <Button
            ref={button}
            kind="primary"
            size="main"
            label={saveLabel}
            enter="save"
            disabled={!canSave}
            onPress={() => saveOnce()}
          />
        </>
      }
    >
      <div
        ref={fields}
        onInput={() => {
          isSaved.current = false
          isTypedOn.current = true
        }}
      >
        {children}
      </div>
    </Page>
  )
}

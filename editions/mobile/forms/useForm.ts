import { useRef, useState } from 'react'
import { refuse } from '#core/database/refusal.ts'
import { refuseNoNumber } from '#kit/fields/refuseNoNumber.ts'
import { numberProblem } from '#kit/formats/typedNumber.ts'
import { useLeaveQuestion } from '#kit/frame/PageStack.tsx'
import { confirmDiscard } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { bound, type PageForm, usePageForm } from '#kit/shapes/usePageForm.ts'

export interface BoundForm<V> extends PageForm<V> {
  /** what a field needs to edit one value */
  bind: <Key extends keyof V>(key: Key) => ReturnType<typeof bound<V, Key>>
  /** for a change after a dialog or a scan, when the values may have moved on */
  update: (change: (now: V) => V) => void
}

/** The values of a page with buttons of its own. Going back asks first when something was typed. */
export function useForm<V extends object>(initial: () => V): BoundForm<V> {
  const form = usePageForm(initial)
  useLeaveQuestion(() => form.changed.length === 0 || confirmDiscard())
  return {
    ...form,
    bind: (key) => bound(form, key),
    update: (change) => form.set(change(form.latest())),
  }
}

/** Runs a save when the page's numbers can be read, and one at a time: a held key or a second button does nothing meanwhile. */
export function useSaving(): [busy: boolean, run: (save: () => Promise<unknown>) => Promise<void>] {
  const [busy, setBusy] = useState(false)
  const running = useRef(false)
  const run = async (save: () => Promise<unknown>) => {
    if (running.current) return
    const problem = refuseNoNumber()
    if (problem) return notice(problem, true)
    running.current = true
    setBusy(true)
    try {
      await save()
    } finally {
      running.current = false
      setBusy(false)
    }
  }
  return [busy, run]
}

/** Stops a save when one of the typed amounts cannot be taken. */
export function checkAmounts(...texts: string[]): void {
  const problem = texts.map(numberProblem).find(Boolean)
  if (problem) refuse(problem)
}

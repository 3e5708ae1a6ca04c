import { type ReactNode, useRef, useState } from 'react'
import { errorText } from '#core/formats/texts.ts'
import { printNewPaper, sendPaper } from '#editions/shared/papers/paper.tsx'
import { refuseNoNumber } from '#kit/fields/refuseNoNumber.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { retypeNumber } from '#kit/keyboard/focus.ts'
import { notice } from '#kit/overlays/notice.ts'
import { BillView } from '../bills/BillView.tsx'
import { type BooksBill, billNumberText } from '../bills/bill.ts'
import { billPaper } from '../papers/billPaper.ts'
import { useBooks, useScreens } from '../useBooks.ts'
import type { SearchFocus } from './useCounterSearch.ts'

/** What follows the saving of a bill: it is printed, sent, shown, or only confirmed. */
export type SaveMode = 'print' | 'wa' | 'view' | 'plain'

/** What every counter does with a document once it is stored. */
export function useAfterSave() {
  const books = useBooks()
  const { billLayout } = useScreens()
  const page = usePage()
  // On a phone, going back from the document leads to where the counter was opened from.
  const givesWay = useIsPhone() && page.pushed
  const show = (view: ReactNode) => void (givesWay ? page.replace(view) : openPage(view))

  /** `between` runs after the printing and before anything else is opened. */
  async function handOut(bill: BooksBill, mode: SaveMode, between?: () => unknown): Promise<void> {
    const paper = () => billPaper(books, bill, billLayout)
    if (mode === 'print') await printNewPaper(books.shop, paper())
    await between?.()
    if (mode === 'wa') await sendPaper(books.shop, paper(), 'thermal80')
    else if (mode === 'view' || givesWay) show(<BillView id={bill.uid} />)
    else notice(`Bill ${billNumberText(books, bill)} save ho gaya`)
  }
  return { show, handOut }
}

/** Runs a counter's save when its numbers can be read, and no second one while it lasts. */
export function useSaveOnce({ field, focus }: SearchFocus) {
  const [isBusy, setBusy] = useState(false)
  // The state comes too late for a second press in the same moment.
  const running = useRef(false)

  async function once<T>(store: () => Promise<T | undefined>): Promise<T | undefined> {
    if (running.current) return undefined
    const problem = refuseNoNumber()
    if (problem) return void notice(problem, true)
    running.current = true
    setBusy(true)
    const saved = await store().catch(reportFailedSave)
    running.current = false
    setBusy(false)
    // what is typed there already is the next customer's
    if (saved && document.activeElement !== field.current) focus()
    if (!saved) retypeNumber()
    return saved
  }
  return { once, isBusy }
}

/** Tells why a save has failed; the cart stays as it is. */
function reportFailedSave(error: unknown): undefined {
  const isRefusal = error instanceof Error && error.name === 'Refusal'
  if (!isRefusal) console.error(error)
  notice(isRefusal ? error.message : `Save nahi hua: ${errorText(error)}`, true)
}

import type { ReactNode } from 'react'
import { dismissNotices } from '../overlays/notice.ts'
import { type SharedValue, sharedValue } from '../sharedValue.ts'

/** Asked before the user leaves a page; `false` keeps it open. */
export type LeaveQuestion = () => boolean | Promise<boolean>

export interface OpenPage {
  key: number
  page: ReactNode
  mayLeave?: LeaveQuestion
  answer: (result: unknown) => void
}

/** Pages opened one over the other. Each keeps its state while others cover it. */
export interface OpenPages {
  list: SharedValue<readonly OpenPage[]>
  /** what lies under all pages; a shell may ask it before it shows something else there */
  base: Pick<OpenPage, 'mayLeave'>
  /** Opens a page on top; returns what the page closed with, nothing when the user went back. */
  open<T = void>(page: ReactNode): Promise<T | undefined>
  /** The user goes back one page; the page may refuse. */
  back(): Promise<boolean>
  /** Closes all pages from the top; stops at one that refuses. */
  closeAll(): Promise<boolean>
  /** Closes this page and what lies over it without asking: the page itself is done. */
  close(page: OpenPage, result?: unknown): void
  /** Replaces a page with another, without showing the page below in between. */
  replace(page: OpenPage, next: ReactNode): void
}

let keys = 0

export function createOpenPages(): OpenPages {
  const list = sharedValue<readonly OpenPage[]>([])
  const base: OpenPages['base'] = {}
  let asking = false

  async function back(): Promise<boolean> {
    const top = list.get().at(-1)
    if (!top || asking) return false
    asking = true
    try {
      if (top.mayLeave && !(await top.mayLeave())) return false
    } finally {
      asking = false
    }
    close(top)
    return true
  }

  function close(page: OpenPage, result?: unknown): void {
    const open = list.get()
    const place = open.indexOf(page)
    if (place < 0) return
    // what lies under all pages says it again when it is shown
    if (place === 0) base.mayLeave = undefined
    list.set(open.slice(0, place))
    for (const closed of open.slice(place).reverse()) closed.answer(closed === page ? result : undefined)
  }

  return {
    list,
    base,
    back,
    close,
    open: <T>(page: ReactNode) =>
      new Promise<T | undefined>((resolve) => {
        const answer = (result: unknown) => resolve(result as T | undefined)
        dismissNotices()
        list.set([...list.get(), { key: ++keys, page, answer }])
      }),
    replace(page, next) {
      const place = list.get().indexOf(page)
      dismissNotices()
      if (place >= 0) list.set(list.get().with(place, { key: ++keys, page: next, answer: page.answer }))
    },
    async closeAll() {
      while (list.get().length > 0) if (!(await back())) return false
      return true
    },
  }
}

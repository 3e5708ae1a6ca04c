import { createContext, type ReactNode, use, useEffect, useState } from 'react'
import { useShared } from '../sharedValue.ts'
import { useBackRequest } from './backRequests.ts'
import { stacks } from './openPage.ts'
import { createOpenPages, type LeaveQuestion, type OpenPage, type OpenPages } from './openPages.ts'
import { PageGuard } from './PageGuard.tsx'
import { Kept } from './Stage.tsx'
import { useRegistered } from './screenRegistry.ts'
import { useUnsaved, wouldAsk } from './unsaved.ts'

interface Place {
  pages: OpenPages
  page?: OpenPage
}

const PlaceContext = createContext<Place | undefined>(undefined)

/**
 * The part of a shell in which pages open over `children` (its tabs). Going back and Escape close the top page.
 * A shell that steers the pages itself makes them with `createOpenPages` and hands them in.
 */
export function PageStack({ pages: given, children }: { pages?: OpenPages; children: ReactNode }) {
  const [own] = useState(createOpenPages)
  const pages = given ?? own
  const list = useShared(pages.list)
  useRegistered(stacks, pages, { alsoCovered: true })
  useBackRequest(() => void pages.back(), { enabled: list.length > 0, byEscape: true })
  // also those that another page hides
  useUnsaved(() => [pages.base, ...list].some(({ mayLeave }) => mayLeave && wouldAsk(mayLeave)))
  return (
    <>
      <PlaceContext value={{ pages }}>
        <Kept shown={list.length === 0}>
          <PageGuard>{children}</PageGuard>
        </Kept>
      </PlaceContext>
      {list.map((page, place) => (
        <PlaceContext key={page.key} value={{ pages, page }}>
          <Kept shown={place === list.length - 1}>
            <PageGuard onBack={() => pages.close(page)}>{page.page}</PageGuard>
          </Kept>
        </PlaceContext>
      ))}
    </>
  )
}

/** The page the component stands on. */
export function usePage<T = void>() {
  const place = use(PlaceContext)
  const { pages, page } = place ?? {}
  return {
    /** opened over another one, so that it has a way back */
    pushed: page !== undefined,
    /** the user goes back; the page may refuse */
    back: () => void pages?.back(),
    /** the page is done and gives this result to whoever opened it */
    close: (result?: T) => page && pages?.close(page, result),
    /** the next step takes this page's place */
    replace: (next: ReactNode) => page && pages?.replace(page, next),
  }
}

/**
 * Asks before the user leaves this page, for example when something typed is not saved yet. Answer `true` at once when there
 * is nothing to ask: the browser has no time to wait when its window is closed.
 */
export function useLeaveQuestion(mayLeave: LeaveQuestion): void {
  const { page, pages } = use(PlaceContext) ?? {}
  useEffect(() => {
    if (page) page.mayLeave = mayLeave
    if (page || !pages) return
    pages.base.mayLeave = mayLeave
    return () => {
      // under another page it still has its question
      if (pages.list.get().length === 0) pages.base.mayLeave = undefined
    }
  })
}

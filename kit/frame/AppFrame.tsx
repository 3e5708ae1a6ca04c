import { type ReactNode, useLayoutEffect } from 'react'
import { FeedbackLayer } from '../feedback/FeedbackLayer.tsx'
import { tellRefusal } from '../fields/leadToField.ts'
import { useKeyboard } from '../keyboard/useKeyboard.ts'
import { layers } from '../overlays/layers.ts'
import { Notices } from '../overlays/Notices.tsx'
import { notice } from '../overlays/notice.ts'
import { useDoubleClickGuard } from '../overlays/useDoubleClickGuard.ts'
import { useShared } from '../sharedValue.ts'
import { SuggestionPanel } from '../suggestions/SuggestionPanel.tsx'
import { useLook } from '../theme/KitProvider.tsx'
import css from './AppFrame.module.css'
import { useBackKeys } from './backRequests.ts'
import { PageStack } from './PageStack.tsx'
import { Stage } from './Stage.tsx'

/**
 * The root component, directly inside the providers that dialogs need too (`KitProvider`, the shop). It renders the
 * dialogs, notices and pages that functions such as `confirm`, `openForm`, `notice` and `openPage` open, and holds the
 * one global key listener. Opened pages cover `children`, unless a shell has its own `PageStack`.
 */
export function AppFrame({ children }: { children: ReactNode }) {
  const open = useShared(layers)
  const { widthCap } = useLook()
  useKeyboard()
  useBackKeys()
  useDoubleClickGuard()
  useFailureNotices()
  return (
    <>
      <Stage active={open.length === 0}>
        <div className={css.page} style={{ maxWidth: widthCap }}>
          <PageStack>{children}</PageStack>
        </div>
      </Stage>
      {open.map((layer, place) => (
        <Stage key={layer.key} active={place === open.length - 1}>
          {layer.content}
        </Stage>
      ))}
      <SuggestionPanel />
      <FeedbackLayer />
      <Notices />
    </>
  )
}

/** What nobody expected ends here: the user hears that his last press was not done, and can try again. */
function useFailureNotices(): void {
  // listens before the first screen is painted, whose own work may already fail
  useLayoutEffect(() => {
    const tell = (event: PromiseRejectionEvent) => {
      const { reason } = event
      if (reason?.name === 'Refusal') {
        // A refused write is no fault of the program: only its reason is shown, and nothing is logged.
        event.preventDefault()
        tellRefusal(reason.message)
      } else if (reason?.name !== 'AbortError') notice(`Yeh kaam nahi ho saka. ${reason?.message ?? reason}`, true)
    }
    window.addEventListener('unhandledrejection', tell)
    return () => window.removeEventListener('unhandledrejection', tell)
  }, [])
}

import { useEffect, useLayoutEffect, useRef } from 'react'
import { FeedbackToast } from '../feedback/FeedbackToast.tsx'
import { shownCard, shownToast } from '../feedback/showFeedbackAnimation.ts'
import { keepInNoticePlace } from '../frame/noticePlace.ts'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import { useShared } from '../sharedValue.ts'
import { classes } from '../theme/styling.ts'
import { layers } from './layers.ts'
import css from './Notices.module.css'
import { dismissDone, dismissNotice, notices } from './notice.ts'

const icons = { done: 'done', info: 'done', warning: 'warning', error: 'failed' }

/** Shows the notices, in the place that the active screen leaves free for them. */
export function Notices() {
  const said = useShared(notices)
  const card = useShared(shownCard)
  const open = useShared(layers)
  const toast = useShared(shownToast) ?? (open.length > 0 ? card : undefined)
  const own = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a dialog that opens or closes changes the place
  useLayoutEffect(() => {
    if (own.current && (toast || said.length > 0)) return keepInNoticePlace(own.current)
  }, [toast, said, open])
  useEffect(() => {
    if (toast || card) dismissDone()
  }, [toast, card])
  return (
    <div ref={own} className={css.notices} aria-live="polite">
      {said.map((one) => (
        <button
          key={one.key}
          type="button"
          tabIndex={-1}
          className={classes(css.notice, css[one.kind])}
          // the cursor stays in the field where somebody types
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => dismissNotice(one)}
        >
          <FeatureIcon name={icons[one.kind]} size={20} />
          <span role={one.kind === 'error' || one.kind === 'warning' ? 'alert' : undefined}>{one.text}</span>
        </button>
      ))}
      {toast && <FeedbackToast feedback={toast} />}
    </div>
  )
}

import { useEffect, useLayoutEffect, useRef } from 'react'
import { FeedbackToast } from '../feedback/FeedbackToast.tsx'
import { shownToast } from '../feedback/showFeedbackAnimation.ts'
import { noticePlace } from '../frame/noticePlace.ts'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import { useShared } from '../sharedValue.ts'
import css from './Notices.module.css'
import { dismissDone, dismissNotice, notices } from './notice.ts'

/** What the page says in passing, in the place that the screen in use leaves for it. */
export function Notices() {
  const said = useShared(notices)
  const toast = useShared(shownToast)
  const own = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (own.current && (toast || said.length > 0)) own.current.style.inset = noticePlace()
  }, [toast, said])
  useEffect(() => {
    if (toast) dismissDone()
  }, [toast])
  return (
    <div ref={own} className={css.notices} aria-live="polite">
      {said.map((one) => (
        <button
          key={one.key}
          type="button"
          tabIndex={-1}
          className={one.error ? css.error : css.done}
          onClick={() => dismissNotice(one)}
        >
          <FeatureIcon name={one.error ? 'failed' : 'done'} size={20} />
          <span role={one.error ? 'alert' : undefined}>{one.text}</span>
        </button>
      ))}
      <FeedbackToast />
    </div>
  )
}

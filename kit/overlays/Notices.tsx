import { useEffect } from 'react'
import { FeedbackToast } from '../feedback/FeedbackToast.tsx'
import { shownToast } from '../feedback/showFeedback.ts'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import { useShared } from '../sharedValue.ts'
import css from './Notices.module.css'
import { dismissDone, dismissNotice, notices } from './notice.ts'

/** What the page says in passing, in the place that the screen in use leaves for it (`useNoticePlace`). */
export function Notices() {
  const said = useShared(notices)
  const toast = useShared(shownToast)
  useEffect(() => {
    if (toast) dismissDone()
  }, [toast])
  return (
    <div className={css.notices} aria-live="polite">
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

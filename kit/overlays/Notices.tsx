import { shownToast } from '../feedback/showFeedback.ts'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import { useShared } from '../sharedValue.ts'
import css from './Notices.module.css'
import { dismissNotice, notices } from './notice.ts'

export function Notices() {
  const said = useShared(notices)
  const toast = useShared(shownToast)
  return (
    <div className={css.notices} data-over-toast={toast && ''} aria-live="polite">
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
    </div>
  )
}

import { animationsOn, showFeedbackAnimation, toastIsFresh } from './showFeedbackAnimation.ts'

const refusal = /nahi|failed|fail\b|error|masla|pehle |dabayein|ghalat|kar sakte|ho sakta/
const finished = /saved|restored|ho gaya|tayyar|mukammal|successful/
const deletion = /delete ho|deleted|delete kar di|hata di(ya|e)? gay|cancel ho gaya/
const saving = /\bsave\b|\bsaved\b|save ho|save hu|mehfooz|update ho gaya|updated|\badded$/

/** Read at a glance. What is longer, or says more than that it was saved, has to stand as a notice until it is read. */
const isShort = (text: string) => text.length <= 40 && !text.includes('•')

/**
 * Shows a notice about saving, deleting or a backup as an animation. Returns true if the text need not be shown too.
 */
export function feedbackForNotice(notice: string): boolean {
  const text = notice.toLowerCase()
  if (!animationsOn() || refusal.test(text)) return false
  if ((text.includes('backup') && finished.test(text)) || text.includes('restore ho gaya')) {
    const title = text.includes('restor') ? 'Restore ho gaya' : 'Backup ho gaya'
    showFeedbackAnimation({ kind: 'backupDone', title, note: notice.length > 70 ? `${notice.slice(0, 70)}…` : notice })
    return true
  }
  if (toastIsFresh() || !isShort(notice)) return false
  const kind = deletion.test(text) ? 'deleted' : saving.test(text) ? 'saved' : undefined
  if (kind) showFeedbackAnimation({ kind, title: notice })
  return kind !== undefined
}

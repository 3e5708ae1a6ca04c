import { hasUnsentChanges, type SignInAnswer } from '../../core/account/signIn.ts'
import { confirm } from '../../kit/overlays/confirm.tsx'
import { dismissNotices, notice } from '../../kit/overlays/notice.ts'

/**
 * Signs in; `attempt` is called again with `true` when the user agrees to discard another account's unsent changes on this
 * device. On a refusal it shows the reason and returns false.
 */
export async function enterAccount(attempt: (discard: boolean) => Promise<SignInAnswer>): Promise<boolean> {
  let answer = await attempt(false)
  if (hasUnsentChanges(answer)) {
    const discard = await confirm({
      title: 'Doosre account ka kaam baqi hai',
      text: `Is device par doosre account ki ${answer.unsent} tabdeeliyan server par nahi gayin. Aage barhne par woh hamesha ke liye mit jayengi.`,
      yes: 'Mita dein aur aage barhein',
      no: 'Wapas',
      danger: true,
    })
    if (!discard) return false
    answer = await attempt(true)
  }
  if (typeof answer === 'string') notice(answer, true)
  else dismissNotices()
  return answer === undefined
}

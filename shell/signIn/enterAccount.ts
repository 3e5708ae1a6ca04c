import { createElement } from 'react'
import { hasUnsentChanges, type SignInAnswer } from '#core/account/signIn.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { dismissNotices, notice } from '#kit/overlays/notice.ts'

/**
 * Signs in; `attempt` is called again with `true` when the user agrees to discard another account's unsent changes on this
 * device. On a refusal it shows the reason and returns false.
 */
export async function enterAccount(attempt: (discard: boolean) => Promise<SignInAnswer>): Promise<boolean> {
  let answer = await attempt(false)
  if (hasUnsentChanges(answer)) {
    if (!(await mayDiscard(answer.unsent))) return false
    answer = await attempt(true)
  }
  if (typeof answer === 'string') notice(answer, true)
  else dismissNotices()
  return answer === undefined
}

const mayDiscard = (unsent: number) =>
  confirm({
    title: 'Doosre account ka kaam baqi hai',
    text: `Is device par doosre account ki ${unsent} tabdeeliyan server par nahi gayin. Aage barhne par woh hamesha ke liye mit jayengi.`,
    yes: 'Mita dein aur aage barhein',
    no: 'Wapas',
    danger: true,
  })

/** Signs in without an e-mail, by joining the shop's Main device. */
export async function enterByWifi(): Promise<void> {
  const { WifiJoinScreen } = await import('#lan/screens/WifiJoinScreen.tsx')
  void openPage(createElement(WifiJoinScreen, { wifiLogin: { mayDiscard } }))
}

import { signOutAndFlush } from '../../../core/account/signOutAndFlush.ts'
import type { ShopController } from '../../../core/shop/ShopController.ts'
import { confirm } from '../../../kit/overlays/confirm.tsx'
import { Dialog } from '../../../kit/overlays/Dialog.tsx'
import { openLayer } from '../../../kit/overlays/layers.ts'
import { Waiting } from '../../../shell/start/Waiting.tsx'

const romanUrdu = {
  question: 'Pehle baqi tabdeeliyan upload hon gi. Dobara sign in karne par sara data wapas aa jata hai.',
  uploading: 'Tabdeeliyan upload ho rahi hain...',
  unsent: (count: number) => `${count} tabdeeliyan upload nahi huin!`,
  warning:
    'Abhi sign out karne par woh hamesha ke liye mit jayengi. Internet ya server chalne par dobara koshish karein.',
  stay: 'Ruk jayein',
  force: 'Phir bhi sign out',
}

const english: typeof romanUrdu = {
  question: 'Pending changes are uploaded first. All data comes back when you sign in again.',
  uploading: 'Uploading changes...',
  unsent: (count) => `${count} changes were not uploaded!`,
  warning: 'They will be lost for good if you sign out now. Try again when the internet or the server is back.',
  stay: 'Stay',
  force: 'Sign out anyway',
}

/** Asks before signing out, and a second time when changes would be lost. */
export async function confirmSignOut(shop: ShopController, { inEnglish = false } = {}): Promise<void> {
  const texts = inEnglish ? english : romanUrdu
  if (!(await confirm({ title: 'Sign out?', text: texts.question, yes: 'Sign out' }))) return
  const unsent = await blocking(texts.uploading, signOutAndFlush(shop, false))
  if (unsent === 0) return
  const question = { title: texts.unsent(unsent), text: texts.warning, yes: texts.force, no: texts.stay, danger: true }
  if (await confirm(question)) await blocking(texts.uploading, signOutAndFlush(shop, true))
}

/** Nothing may be entered while the sign-out runs: it would be thrown away with the shop's data. */
function blocking<T>(title: string, work: Promise<T>): Promise<T> {
  void openLayer((close) => {
    const end = () => close()
    work.then(end, end)
    return (
      <Dialog title={title} width={360} onDismiss={() => undefined}>
        <Waiting />
      </Dialog>
    )
  })
  return work
}

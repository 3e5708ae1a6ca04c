/*
 * Signs the user out in up to two rounds. The first calls signOutAndFlush without force and gets
 * back the number of changes that were not uploaded. Only if that is above zero and the user
 * accepts the loss does a second call force it. Both run under a dialog that blocks the screen.
 */
import { signOutAndFlush } from '#core/account/signOutAndFlush.ts'
import { say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { Dialog } from '#kit/overlays/Dialog.tsx'
import { openLayer } from '#kit/overlays/layers.ts'
import { Waiting } from '../start/Waiting.tsx'

/** Asks before signing out, and a second time when changes would be lost. */
export async function confirmSignOut(shop: ShopController): Promise<void> {
  const text = say(
    'Pending changes are uploaded first. All data comes back when you sign in again.',
    'Pehle baqi tabdeeliyan upload hon gi. Dobara sign in karne par sara data wapas aa jata hai.',
  )
  const email = `${say('Sign in again with', 'Dobara isi email se sign in hoga')}: ${shop.account.email}`
  if (!(await confirm({ title: 'Sign out?', text: `${text}\n\n${email}`, yes: 'Sign out' }))) return
  const unsent = await blocking(signOutAndFlush(shop, false))
  // The second argument, true, is what gives up the unsent changes, so it must never be passed
  // before confirmLoss was answered with yes.
  if (unsent > 0 && (await confirmLoss(unsent))) await blocking(signOutAndFlush(shop, true))
}

const confirmLoss = (unsent: number) =>
  confirm({
    title: say(`${unsent} changes were not uploaded!`, `${unsent} tabdeeliyan upload nahi huin!`),
    text: say(
      'They will be lost for good if you sign out now. Try again when the internet or the server is back.',
      'Abhi sign out karne par woh hamesha ke liye mit jayengi. Internet ya server chalne par dobara koshish karein.',
    ),
    yes: say('Sign out anyway', 'Phir bhi sign out'),
    no: say('Stay', 'Ruk jayein'),
    danger: true,
  })

/** Nothing may be entered while the sign-out runs: it would be thrown away with the shop's data. */
function blocking<T>(work: Promise<T>): Promise<T> {
  const title = say('Uploading changes...', 'Tabdeeliyan upload ho rahi hain...')
  void openLayer((close) => {
    const end = () => close()
    // Closes the dialog on success and on failure alike; with one handler a failed sign-out would
    // leave the screen blocked. The empty onDismiss keeps the user from closing it early.
    work.then(end, end)
    return (
      <Dialog title={title} width={360} onDismiss={() => undefined}>
        <Waiting />
      </Dialog>
    )
  })
  // The caller gets the original promise, so it still receives the count, or the error.
  return work
}

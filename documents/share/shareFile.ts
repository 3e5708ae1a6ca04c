import { say } from '#core/formats/say.ts'
import { askYesNo } from '#kit/overlays/confirm.tsx'
import { inform } from '#kit/overlays/notice.ts'
import { copyImageToClipboard } from '../files/clipboard.ts'
import { fileName, saveFile } from '../files/saveFile.ts'

type ShareOutcome = 'shared' | 'cancel' | 'saved' | 'fail'

/**
 * Shares a file by the system's share sheet. Where the device has none, a picture is copied and the file saved, and the
 * user is told how to send it.
 */
export async function shareFile(content: Blob, name: string, text: string): Promise<ShareOutcome> {
  const file = new File([content], fileName(name), { type: content.type })
  let answer = await webShareFile(file, text)
  if (answer === 'activation') {
    const wanted = await askYesNo({
      title: say('Share it?', 'Share karein?'),
      text: say('The file is ready.', 'File tayyar hai.'),
      yes: say('Share', 'Share karein'),
    })
    if (wanted === undefined) return 'cancel'
    // who declines still gets the file
    answer = wanted ? await webShareFile(file, text) : 'unsupported'
  }
  if (answer === 'ok') return 'shared'
  if (answer === 'cancel') return 'cancel'
  const copied = content.type.startsWith('image/') && (await copyImageToClipboard(content))
  const saved = saveFile(content, content.type, file.name)
  if (copied) {
    inform(
      say(
        'Picture copied (and saved). Open WhatsApp and press Ctrl+V to send it.',
        'Tasveer copy ho gayi (aur save bhi). WhatsApp kholein aur Ctrl+V dabayein — tasveer chali jayegi.',
      ),
    )
  } else if (saved) {
    inform(
      say(
        'This device cannot share directly. The picture was saved: attach it in WhatsApp.',
        'Is device par seedha share nahi hota — tasveer save ho gayi, WhatsApp mein attach karein.',
      ),
    )
  }
  return copied || saved ? 'saved' : 'fail'
}

/** `activation`: the page may share only straight from a press of the user. */
type ShareAnswer = 'ok' | 'cancel' | 'activation' | 'unsupported' | 'error'

/** Opens the system's share sheet with a file and, where it takes both, a text. */
async function webShareFile(file: File, text: string): Promise<ShareAnswer> {
  if (!navigator.share || !navigator.canShare) return 'unsupported'
  const shared = [{ files: [file], text }, { files: [file] }].find((data) => navigator.canShare(data))
  if (!shared) return 'unsupported'
  try {
    await navigator.share(shared)
    return 'ok'
  } catch (error) {
    const reason = error instanceof Error ? error.name : ''
    return reason === 'AbortError' ? 'cancel' : reason === 'NotAllowedError' ? 'activation' : 'error'
  }
}

import { hiddenFrame } from '../hiddenFrame.ts'
import { titleOfJob } from './jobTitle.ts'

/** the user may look at the dialog for long, and no browser tells when a PDF's dialog is closed */
const life = 10 * 60_000

/** the dialog reads the page's title only when it has the PDF, which takes a busy computer many seconds */
const naming = 30_000

/** Opens the browser's print dialog for a finished PDF. Ends when the dialog opens; a PDF that cannot be read throws. */
export async function printPdfDocument(title: string, pdf: Blob): Promise<void> {
  const address = URL.createObjectURL(pdf)
  const frame = hiddenFrame(address)
  const remove = () => {
    frame.remove()
    URL.revokeObjectURL(address)
  }
  setTimeout(remove, life)
  await new Promise<void>((resolve, reject) => {
    frame.onload = () => resolve()
    frame.onerror = () => reject(new Error('PDF nahi khula.'))
  })
  setTimeout(titleOfJob(title), naming)
  const focused = document.activeElement
  frame.contentWindow?.focus()
  frame.contentWindow?.print()
  // keys and scans would otherwise go to the hidden frame from now on
  frame.blur()
  if (focused instanceof HTMLElement) focused.focus()
}

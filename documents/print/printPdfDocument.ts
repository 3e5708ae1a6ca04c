import { hiddenFrame } from '../hiddenFrame.ts'

/** the user may look at the dialog for long, and no browser tells when a PDF's dialog is closed */
const life = 10 * 60_000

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
  const ownTitle = document.title
  // the job is called by the page's own title, which the dialog reads some time after this
  document.title = title
  setTimeout(() => {
    if (document.title === title) document.title = ownTitle
  }, 3000)
  const focused = document.activeElement
  frame.contentWindow?.focus()
  frame.contentWindow?.print()
  // keys and scans would otherwise go to the hidden frame from now on
  frame.blur()
  if (focused instanceof HTMLElement) focused.focus()
}

/** Puts a picture on the clipboard; false where the page may not. */
export async function copyImageToClipboard(picture: Blob): Promise<boolean> {
  try {
    await navigator.clipboard.write([new ClipboardItem({ [picture.type]: picture })])
    return true
  } catch {
    return false
  }
}

/** Hands every picture that is pasted into the page to `take`, until the returned function is called. */
export function onPastedPicture(take: (picture: File) => void): () => void {
  const paste = (event: ClipboardEvent) => {
    const picture = [...(event.clipboardData?.files ?? [])].find(({ type }) => type.startsWith('image/'))
    if (!picture) return
    event.preventDefault()
    take(picture)
  }
  document.addEventListener('paste', paste)
  return () => document.removeEventListener('paste', paste)
}

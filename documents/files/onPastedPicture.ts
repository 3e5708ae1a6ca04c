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

/** `activation`: the page may share only straight from a press of the user. */
export type ShareAnswer = 'ok' | 'cancel' | 'activation' | 'unsupported' | 'error'

/** Opens the system's share sheet with a file and, where it takes both, a text. */
export async function webShareFile(file: File, text: string): Promise<ShareAnswer> {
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

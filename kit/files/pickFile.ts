/** Lets the user choose a file, for example `pickFile('.xlsx')`; nothing when he chooses none. */
export function pickFile(accept: string, { camera = false } = {}): Promise<File | undefined> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = accept
  if (camera) input.setAttribute('capture', 'environment')
  input.hidden = true
  // outside the page the browser may clear it away while the chooser is open, and nobody hears of the file
  document.body.append(input)
  const chosen = new Promise<File | undefined>((resolve) => {
    input.onchange = () => resolve(input.files?.[0])
    input.oncancel = () => resolve(undefined)
    input.click()
  })
  return chosen.finally(() => input.remove())
}

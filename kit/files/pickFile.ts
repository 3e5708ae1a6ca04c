/** Lets the user choose a file, for example `pickFile('.xlsx')`; nothing when he chooses none. */
export function pickFile(accept: string, { camera = false } = {}): Promise<File | undefined> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = accept
  if (camera) input.setAttribute('capture', 'environment')
  return new Promise((resolve) => {
    input.onchange = () => resolve(input.files?.[0])
    input.oncancel = () => resolve(undefined)
    input.click()
  })
}

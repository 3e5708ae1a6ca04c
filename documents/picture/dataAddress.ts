/** A file of the page, or any blob, as an address that carries its content. */
export async function dataAddress(source: string | Blob): Promise<string> {
  if (typeof source === 'string') {
    if (source.startsWith('data:')) return source
    const answer = await fetch(source)
    if (!answer.ok) throw new Error(`${source}: ${answer.status}`)
    return dataAddress(await answer.blob())
  }
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(source)
  })
}

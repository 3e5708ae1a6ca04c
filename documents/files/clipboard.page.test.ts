import { expect, test } from 'vitest'
import { onPastedPicture } from './clipboard.ts'

function paste(...files: File[]): boolean {
  const clipboardData = new DataTransfer()
  for (const file of files) clipboardData.items.add(file)
  return document.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
}

test('a pasted picture is taken, anything else goes where it was meant, and nothing is taken any more at the end', () => {
  const taken: string[] = []
  const stop = onPastedPicture((picture) => taken.push(picture.name))
  const text = new File(['x'], 'note.txt', { type: 'text/plain' })
  const picture = new File(['x'], 'screenshot.png', { type: 'image/png' })
  expect([paste(text), paste(text, picture)]).toEqual([true, false])
  stop()
  paste(picture)
  expect(taken).toEqual(['screenshot.png'])
})

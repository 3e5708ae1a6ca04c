/** A key at a moment that the test sets, however busy this computer is. False when the program takes it. */
export function pressAt(time: number, key: string, held: KeyboardEventInit = {}): boolean {
  const event = new KeyboardEvent('keydown', { key, ...held, bubbles: true, cancelable: true })
  Object.defineProperty(event, 'timeStamp', { value: time })
  return document.activeElement!.dispatchEvent(event)
}

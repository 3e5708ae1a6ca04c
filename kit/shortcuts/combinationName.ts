const names: Record<string, string> = {
  Escape: 'Esc',
  Delete: 'Del',
  Insert: 'Ins',
  ' ': 'Space',
  ArrowUp: 'Up',
  ArrowDown: 'Down',
  ArrowLeft: 'Left',
  ArrowRight: 'Right',
}

const modifiers = ['Control', 'Alt', 'AltGraph', 'Shift', 'Meta', 'CapsLock', 'NumLock', 'Dead', 'Unidentified']

/** The pressed keys as they are stored and shown: "Ctrl+S", "Alt+1", "F2", "Esc"; nothing for a modifier alone. */
export function combinationName(event: KeyboardEvent): string | undefined {
  if (!event.key || modifiers.includes(event.key)) return undefined
  const control = event.ctrlKey || event.metaKey
  const key = keyName(event, control || event.altKey)
  // a capital letter alone is still that letter
  const shift = event.shiftKey && (control || event.altKey || /^F\d/.test(key))
  return `${control ? 'Ctrl+' : ''}${event.altKey ? 'Alt+' : ''}${shift ? 'Shift+' : ''}${key}`
}

/** Whether the key is pressed as a shortcut. With AltGr it types a character, such as "@". */
export const holdsShortcutKey = (event: KeyboardEvent): boolean =>
  (event.ctrlKey || event.altKey || event.metaKey) && !event.getModifierState('AltGraph')

function keyName({ key, code }: KeyboardEvent, held: boolean): string {
  // with Alt, or on an Urdu keyboard, the key types another character than the one printed on it
  const printed = /^(?:Key|Digit)(.)$/.exec(code)?.[1]
  if (held && printed && !/^[a-z0-9]$/i.test(key)) return printed
  return names[key] ?? (key.length === 1 ? key.toUpperCase() : key)
}

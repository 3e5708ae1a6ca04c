const longest = 120

/**
 * A name that every system takes, whatever a title or a customer's name put into it: no path, no reserved signs, not
 * too long. The ending stays.
 */
export function fileName(wanted: string): string {
  const clean = wanted.replace(/[\p{Cc}\p{Cf}<>:"/\\|?*]+/gu, '-').replace(/^[\s.-]+|[\s.]+$/g, '')
  const ending = /\.[A-Za-z0-9]{1,5}$/.exec(clean)?.[0] ?? ''
  const stem = clean.slice(0, clean.length - ending.length)
  return `${[...stem].slice(0, longest).join('').trim() || 'Tallivo'}${ending}`
}

/**
 * A value made from one that is replaced at every change, such as a list's handle: made when it is first asked for and
 * kept until the next change.
 */
export function memoize<K extends object, V>(make: (source: K) => V): (source: K) => V {
  const made = new WeakMap<K, V>()
  return (source) => {
    if (!made.has(source)) made.set(source, make(source))
    return made.get(source) as V
  }
}

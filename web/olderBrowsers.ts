// What the program uses and the oldest browsers named in docs/server.md lack. The page and its database worker load it first.

/** Any Safari lacks these; a little later is quiet enough. */
globalThis.requestIdleCallback ??= (run) => Number(setTimeout(run, 50, { didTimeout: false, timeRemaining: () => 0 }))
globalThis.cancelIdleCallback ??= clearTimeout

Promise.withResolvers ??= <T>() => {
  const made = {} as PromiseWithResolvers<T>
  made.promise = new Promise((resolve, reject) => Object.assign(made, { resolve, reject }))
  return made
}

Map.groupBy ??= <Key, Item>(items: Iterable<Item>, keyOf: (item: Item, index: number) => Key) => {
  const groups = new Map<Key, Item[]>()
  let index = 0
  for (const item of items) {
    const key = keyOf(item, index++)
    const group = groups.get(key)
    if (group) group.push(item)
    else groups.set(key, [item])
  }
  return groups
}

Object.groupBy ??= <Key extends PropertyKey, Item>(items: Iterable<Item>, keyOf: (item: Item, index: number) => Key) =>
  Object.fromEntries(Map.groupBy(items, keyOf)) as Partial<Record<Key, Item[]>>

URL.parse ??= (address, base) => {
  try {
    return new URL(address, base)
  } catch {
    return null
  }
}

AbortSignal.any ??= (signals) => {
  const first = new AbortController()
  for (const signal of signals) {
    const abort = () => first.abort(signal.reason)
    if (signal.aborted) abort()
    else signal.addEventListener('abort', abort, { once: true, signal: first.signal })
  }
  return first.signal
}

/**
 * What Safari 16.4, the last one for many iPhones, has not learned yet. The page's scripts find a browser that has
 * forgotten it.
 */
const notYetKnown: Record<string, readonly string[]> = {
  AbortSignal: ['any'],
  'ArrayBuffer.prototype': ['transfer', 'transferToFixedLength'],
  'Blob.prototype': ['bytes'],
  'CanvasRenderingContext2D.prototype': ['reset'],
  'Document.prototype': ['startViewTransition'],
  'Element.prototype': ['checkVisibility'],
  'HTMLElement.prototype': ['hidePopover', 'showPopover', 'togglePopover'],
  'Iterator.prototype': [
    'drop',
    'every',
    'filter',
    'find',
    'flatMap',
    'forEach',
    'map',
    'reduce',
    'some',
    'take',
    'toArray',
  ],
  Map: ['groupBy'],
  Object: ['groupBy'],
  Promise: ['try', 'withResolvers'],
  RegExp: ['escape'],
  'Response.prototype': ['bytes'],
  'Set.prototype': [
    'difference',
    'intersection',
    'isDisjointFrom',
    'isSubsetOf',
    'isSupersetOf',
    'symmetricDifference',
    'union',
  ],
  Uint8Array: ['fromBase64', 'fromHex'],
  'Uint8Array.prototype': ['setFromBase64', 'setFromHex', 'toBase64', 'toHex'],
  URL: ['canParse', 'parse'],
  globalThis: ['Iterator', 'cancelIdleCallback', 'requestIdleCallback'],
}

function forget(known: typeof notYetKnown): void {
  for (const [path, names] of Object.entries(known)) {
    const owner = path.split('.').reduce((at, name) => at?.[name], Object(globalThis))
    for (const name of names) if (owner) delete owner[name]
  }
}

/**
 * WebKit's build for Linux lacks the file access in which the page keeps its database. This stands in for it: files in
 * the worker's memory, which go to the test's disk whenever the worker has ended a piece of work, and are there again
 * after a reload.
 */
function keepFilesOn(disk: string): void {
  const ask = (name: string, changed?: FormData) => {
    const request = new XMLHttpRequest()
    request.open(changed ? 'POST' : 'GET', disk + name, false)
    request.responseType = 'arraybuffer'
    request.send(changed)
    return new Uint8Array(request.response)
  }
  const flushed = new Map<string, Uint8Array<ArrayBuffer>>()
  const save = () => {
    if (flushed.size === 0) return
    const files = new FormData()
    for (const [name, content] of flushed) files.append(name, new Blob([content]))
    flushed.clear()
    ask('', files)
  }
  class FileSystemFileHandle {
    kind = 'file'
    name: string
    constructor(name: string) {
      this.name = name
    }
    async createSyncAccessHandle() {
      let content = ask(this.name)
      let size = content.length
      const truncate = (wanted: number) => {
        const old = content
        if (wanted > old.length) {
          content = new Uint8Array(2 * wanted)
          content.set(old)
        }
        content.fill(0, wanted, size)
        size = wanted
      }
      return {
        getSize: () => size,
        read(into: Uint8Array, { at = 0 } = {}) {
          const read = content.subarray(at, Math.min(at + into.length, size))
          into.set(read)
          return read.length
        },
        write(bytes: Uint8Array, { at = 0 } = {}) {
          if (at + bytes.length > size) truncate(at + bytes.length)
          content.set(bytes, at)
          return bytes.length
        },
        truncate,
        flush: () => {
          flushed.set(this.name, content.subarray(0, size))
          queueMicrotask(save)
        },
        close() {},
      }
    }
  }
  const folder = {
    getDirectoryHandle: async () => folder,
    getFileHandle: async (name: string) => new FileSystemFileHandle(name),
    // only a trial file that was never written
    removeEntry: async () => {},
    async *[Symbol.asyncIterator]() {
      const names: string[] = JSON.parse(new TextDecoder().decode(ask('')))
      for (const name of names) yield [name, new FileSystemFileHandle(name)]
    },
  }
  Object.assign(globalThis, { FileSystemHandle: Object, FileSystemDirectoryHandle: Object, FileSystemFileHandle })
  Object.defineProperty(navigator, 'storage', {
    value: { getDirectory: async () => folder, persist: async () => true },
  })
}

/** The script that the page and its database worker run first. */
export const asSafariOf2023 = (disk: string): string =>
  `(${forget})(${JSON.stringify(notYetKnown)});(${keepFilesOn})(${JSON.stringify(disk)});`

/** A file of the page's storage. */
const { prototype }: { prototype: { write(...values: unknown[]): number } } = Object(self).FileSystemSyncAccessHandle
const { write } = prototype
/** The worker's name says how often it may write. */
let left = Number(self.name)

prototype.write = function (...values) {
  if (left-- > 0) return write.apply(this, values)
  postMessage('stopped')
  // until it is killed
  for (;;);
}

/** An event emitter without a payload. */
export class Signal<T = void> {
  private readonly listeners = new Set<(value: T) => void>()

  /** Returns a function that unsubscribes. */
  listen = (listener: (value: T) => void): (() => void) => {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  emit(value: T): void {
    for (const listener of [...this.listeners]) listener(value)
  }
}

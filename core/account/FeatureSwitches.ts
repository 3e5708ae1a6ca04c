import { asMap, type DataMap, isMap, listOf, parseMap, text, type ValuesOf } from '../database/field.ts'

const linkFields = { key: text(), label: text(), type: text(), url: text(), parent: text() }

/** An entry that the server adds to the menus. */
type ExtraLink = ValuesOf<typeof linkFields>

/**
 * Which menu entries and pages the account has, as the internet server last said; without an answer every entry is on.
 * Immutable: an update makes a new instance.
 */
export class FeatureSwitches {
  /** add-on modules beside the account's own kind of business */
  readonly modules: readonly string[]
  readonly extra: readonly ExtraLink[]
  readonly unreadReplies: number
  /** as it is kept for the next start */
  readonly installed: string
  private readonly settings: DataMap
  /** the pages opened since the last report, shared with the values that follow */
  private readonly used: Set<string>

  constructor(installed = '', unreadReplies = 0, used = new Set<string>()) {
    const stored = parseMap(installed || '{}')
    this.installed = installed
    this.unreadReplies = unreadReplies
    this.used = used
    this.settings = asMap(stored.f)
    this.modules = Array.isArray(stored.modules) ? stored.modules.filter((name) => typeof name === 'string') : []
    this.extra = listOf(linkFields)
      .read(stored.extra)
      .filter((link) => link.key)
  }

  /** Whether a menu entry or page is there, by a key such as `autoparts.sale`. */
  isOn(key: string): boolean {
    return asMap(this.settings[key]).on !== false
  }

  /** The server's own name for an entry, or the usual one. */
  labelFor(key: string, usual: string): string {
    const { label } = asMap(this.settings[key])
    return typeof label === 'string' && label.trim() ? label : usual
  }

  /** Remembers for the next report that a page was opened. */
  noteUse(key: string): void {
    this.used.add(key)
  }

  /** The pages to report; a report that failed puts them back by `noteUse`. */
  takeUsed(): string[] {
    const keys = [...this.used]
    this.used.clear()
    return keys
  }

  /** Applies an answer of the server; returns the same instance when nothing changes. */
  after(answer: DataMap): FeatureSwitches {
    const unread = typeof answer.sp === 'number' ? Math.trunc(answer.sp) : 0
    const { f, modules, extra } = answer
    const installed = JSON.stringify({ f: isMap(f) ? f : {}, modules: modules ?? [], extra: extra ?? [] })
    if (installed === this.installed && unread === this.unreadReplies) return this
    return new FeatureSwitches(installed, unread, this.used)
  }

  /** After the support chat has shown the replies. */
  withUnread(count: number): FeatureSwitches {
    return new FeatureSwitches(this.installed, count, this.used)
  }
}

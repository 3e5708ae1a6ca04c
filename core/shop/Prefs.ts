import type { Change, PreferenceValue, Tx } from '../database/Tx.ts'

/** One shared empty list, so that a screen reading a missing list does not draw again at every change. */
const noTexts: string[] = []

/** What may be stored where a shop has left something empty. */
const placeholders = ['Your Business Name', 'Main Commercial Market, City', '0300 0000000']

/** Keys that change in the background: no screen shows them. */
const isSilent = (key: string) => key === 'bill_sequence' || key.startsWith('srv_mark_')

/**
 * The device's settings and small state, read at once from a copy in the page and stored beside the shop's data.
 * A restored backup does not touch them.
 */
export class Prefs {
  private readonly values = new Map<string, PreferenceValue>()
  /** pending writes: the answer to an earlier one must not bring the old value back */
  private readonly writing = new Map<string, number>()
  private readonly store: (values: Record<string, PreferenceValue | null>) => Promise<unknown>
  private readonly changed: () => void

  constructor(store: (values: Record<string, PreferenceValue | null>) => Promise<unknown>, changed: () => void) {
    this.store = store
    this.changed = changed
  }

  load(values: Record<string, PreferenceValue>): void {
    this.values.clear()
    for (const [key, value] of Object.entries(values)) this.values.set(key, value)
  }

  /** Applies the preferences that an operation has changed. */
  apply(changes: readonly Change[]): void {
    for (const { key, row } of changes)
      if (!this.writing.get(String(key))) this.put(String(key), row as PreferenceValue)
  }

  /** A value as it is stored. */
  get(key: string): PreferenceValue | undefined {
    return this.values.get(key)
  }

  text(key: string, fallback = ''): string {
    const value = this.values.get(key)
    return typeof value === 'string' ? value : fallback
  }

  /** True or false as stored; anything else gives the fallback. */
  flag(key: string, fallback = false): boolean {
    const value = this.values.get(key)
    return typeof value === 'boolean' ? value : fallback
  }

  texts(key: string): string[] {
    const value = this.values.get(key)
    return Array.isArray(value) ? value : noTexts
  }

  keys(prefix: string): string[] {
    return [...this.values.keys()].filter((key) => key.startsWith(prefix))
  }

  /** Stores values together; none removes a key. The page sees them at once. */
  async set(values: Record<string, PreferenceValue | undefined>): Promise<void> {
    const entries = Object.entries(values)
    for (const [key, value] of entries) {
      this.put(key, value)
      this.writing.set(key, (this.writing.get(key) ?? 0) + 1)
    }
    if (entries.some(([key]) => !isSilent(key))) this.changed()
    try {
      await this.store(Object.fromEntries(entries.map(([key, value]) => [key, value ?? null])))
    } finally {
      for (const [key] of entries) this.writing.set(key, (this.writing.get(key) ?? 1) - 1)
    }
  }

  /** What the shop says of itself, as its papers show it. */
  private ownText(key: string): string {
    const text = this.text(key)
    return placeholders.includes(text) ? '' : text
  }

  get businessName(): string {
    return this.ownText('business_name')
  }
  get businessAddress(): string {
    return this.ownText('business_address')
  }
  get businessPhone(): string {
    return this.ownText('business_phone')
  }
  get currencySymbol(): string {
    return this.text('currency_symbol', 'PKR')
  }
  get paperSize(): string {
    return this.text('printer_paper_size', '58mm')
  }
  get language(): string {
    return this.text('selected_language', 'en')
  }
  get allowNegativeStock(): boolean {
    return this.flag('allow_negative_stock')
  }
  get autoPrint(): boolean {
    return this.flag('bt_auto_print')
  }
  get darkMode(): boolean {
    return this.flag('ui_dark_mode')
  }
  get animations(): boolean {
    return this.flag('ui_animations', true)
  }
  get sounds(): boolean {
    return this.flag('ui_sounds', true)
  }
  get designReceipt(): boolean {
    return this.flag('bt_design_receipt', true)
  }
  get serverUrl(): string {
    return this.text('server_url')
  }

  saveBusinessProfile(name: string, address: string, phone: string, currency: string): Promise<void> {
    return this.set({
      business_name: name,
      business_address: address,
      business_phone: phone,
      currency_symbol: currency,
    })
  }

  hiddenTools(businessKind: string): string[] {
    return this.texts(`hidden_tools_${businessKind}`)
  }

  private put(key: string, value: PreferenceValue | undefined): void {
    if (value === undefined || value === null) this.values.delete(key)
    else this.values.set(key, value)
  }
}

/** Stores settings of this device together; null removes one. */
export function setPreferences(tx: Tx, values: Record<string, PreferenceValue | null>): void {
  for (const [key, value] of Object.entries(values)) tx.setPreference(key, value ?? undefined)
}

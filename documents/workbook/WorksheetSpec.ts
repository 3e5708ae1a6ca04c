export interface WorksheetSpec {
  name: string
  header: readonly string[]
  rows: readonly (readonly string[])[]
  /** lines above the header: the shop, the period, counts */
  titleLines?: readonly (readonly string[])[]
}

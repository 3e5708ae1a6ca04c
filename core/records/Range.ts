/** A stretch of time in milliseconds; both ends belong to it. */
export interface Range {
  start: number
  end: number
}

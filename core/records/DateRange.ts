/** A stretch of time in milliseconds; both ends belong to it. */
export interface DateRange {
  start: number
  end: number
}

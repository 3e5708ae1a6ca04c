const twoDigits = (value: number) => String(value).padStart(2, '0')

/** Local time as part of a file name: 20260214_1745, with the seconds when asked. */
export function fileStamp(time: Date, withSeconds = false): string {
  const day = `${time.getFullYear()}${twoDigits(time.getMonth() + 1)}${twoDigits(time.getDate())}`
  const clock = [time.getHours(), time.getMinutes(), ...(withSeconds ? [time.getSeconds()] : [])]
  return `${day}_${clock.map(twoDigits).join('')}`
}

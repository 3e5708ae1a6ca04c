/** Spreads a grey over 4 by 4 dots: the higher the grey, the fewer of them are black. */
const thresholds = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5].map((order) => 120 + 6 * order)

/** Makes a picture pure black and white in place, as a thermal printer prints it. Clear pixels count as white. */
export function ditherForThermal({ data, width }: Pick<ImageData, 'data' | 'width'>): void {
  const dots = new Uint32Array(data.buffer, data.byteOffset, data.length / 4)
  for (let at = 0, x = 0, y = 0; at < data.length; at += 4) {
    const grey = ((299 * data[at] + 587 * data[at + 1] + 114 * data[at + 2]) / 1000) | 0
    const isBlack = grey + 255 - data[at + 3] < thresholds[(y & 3) * 4 + (x & 3)]
    dots[at >> 2] = isBlack ? 0xff000000 : 0xffffffff
    if (++x === width) {
      x = 0
      y++
    }
  }
}

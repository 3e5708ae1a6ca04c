import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import reader from 'zxing-wasm/reader/zxing_reader.wasm?url'

// served with the page: a shop without internet scans too
prepareZXingModule({ overrides: { locateFile: () => new URL(reader, import.meta.url).href } })

const detector = new BarcodeDetector()

/** The texts of the barcodes and QR codes in a picture. Loaded only when a camera is used: the reader is large. */
export async function readCodes(picture: ImageBitmapSource): Promise<string[]> {
  const codes = await detector.detect(picture)
  return codes.map((code) => code.rawValue)
}

/** What a new item begins with, when nothing was found for this text: a scanned code is no name. */
export const nameOrBarcode = (searched: string): { name?: string; barcode?: string } =>
  /^\d{6,}$/.test(searched) ? { barcode: searched } : { name: searched }

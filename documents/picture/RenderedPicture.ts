/** A drawn document, ready to be printed, shared, copied or saved. */
export interface RenderedPicture {
  png: Blob
  /** pixels */
  width: number
  height: number
}

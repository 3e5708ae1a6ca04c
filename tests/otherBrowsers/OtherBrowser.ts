/** A browser that is not Chromium, as far as a test needs it: its scripts, its mouse and its keyboard. */
export interface OtherBrowser {
  open(address: string): Promise<void>
  /** as by the back button or gesture */
  goBack(): Promise<unknown>
  /** Runs the body of an async function in the page. */
  run(script: string): Promise<unknown>
  click(x: number, y: number): Promise<void>
  type(text: string): Promise<void>
  close(): Promise<void>
}

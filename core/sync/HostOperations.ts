/** What the page may ask of the desktop program, as `posLan` in its global scope. Records travel as JSON texts. */
export interface HostOperations {
  /** Answers `{"ok": true, "info": …}` or `{"ok": false, "message": …}`. */
  startHub(configuration: string): Promise<string>
  stopHub(): Promise<null>
  /** Sends what waits to the internet server, and answers how many batches are left. */
  flushHub(): Promise<number>
  hubInfo(): Promise<string | null>
  removeDevice(token: string): Promise<null>
  update(configuration: string): Promise<null>
  /** Rises with every change of the hub's data. */
  changeCounter(): Promise<number>
  /** Answers the list of Main devices found on the Wi-Fi within so many milliseconds. */
  discover(timeout: number): Promise<string>
  /** With the token of a pairing, the answer also says whether the Main device knows it. */
  probe(host: string, port: number, token?: string): Promise<string | null>
}

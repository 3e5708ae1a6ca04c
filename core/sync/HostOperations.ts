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

/** The same for copies of the shop's database. The e-mail address of its account says which shop. */
export interface CopyOperations {
  /** Answers a `CopyPlaces`. */
  copies(shop: string): Promise<string>
  /** Answers why copies cannot be kept there. */
  keepCopiesIn(place: string): Promise<string | null>
  /** Answers where the page can send the copy, or fetch it, once. */
  copyAddress(shop: string, name: string): Promise<string>
  removeCopy(shop: string, name: string): Promise<null>
}

export interface CopyPlaces {
  /** where copies are kept */
  place: string
  /** where else they could be: a stick, a synced folder */
  others: string[]
  /** the names of the copies; missing while the place cannot be reached */
  copies?: string[]
}

export interface ProgramOperations extends HostOperations, CopyOperations {
  /** Marks of this computer's parts, for `settleOn`. */
  computer(): Promise<string>
}

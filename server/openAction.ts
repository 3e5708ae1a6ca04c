import type { ApiRequest } from '#hub/api/apiRequest.ts'

/** Whoever asks without a login. */
export interface Stranger {
  /** of the network; the proxy's own where the server does not know that it stands behind one */
  address: string
  isOwnWindow: boolean
}

/** An action that needs no login. */
export type OpenAction = (request: ApiRequest, from: Stranger) => Promise<object | string> | object | string

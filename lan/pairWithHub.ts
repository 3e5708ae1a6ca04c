import { accountFollowUp } from '#core/account/signIn.ts'
import { readFields, text } from '#core/database/field.ts'
import { filled } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { errorText } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { LanHubRecord } from '#core/sync/lanClient.ts'
import { hubPort, uidFingerprint } from '#core/sync/lanProtocol.ts'
import { setSync } from '#core/sync/runs/syncStatus.ts'
import { seededKey, wifiLoginKey } from '#core/sync/syncKeys.ts'
import { hubApiUrl, postToHub } from './hubCalls.ts'
import type { WifiClient } from './WifiClient.ts'

/** Lets a device without a login of its own work under the Main device's account. */
export interface WifiLogin {
  /** Asked when another account left changes on this device that were never sent. */
  mayDiscard(unsent: number): Promise<boolean>
}

const pairingFields = { token: text(), uid: text(), email: text(), hubId: text(), name: text() }

/** Joins a Main device and starts the first sync. Returns why not, when it fails. */
export async function pairWithHub(
  client: WifiClient,
  hub: LanHubRecord,
  pin: string,
  wifiLogin?: WifiLogin,
): Promise<string | undefined> {
  const { shop } = client
  const ownUid = shop.account.currentUid
  if (!ownUid && !wifiLogin) return say('Please sign in first.', 'Pehle login karein.')
  if (client.role === 'hub') await client.stopLanSync()
  const pairing = await askToPair(client, hub, pin)
  if (typeof pairing === 'string') return pairing
  const { token, uid, email } = pairing
  if (!token || !uid) return say('The answer of the Main device is not right.', 'Main device ka jawab sahi nahi.')
  if (ownUid && ownUid !== uid)
    return say('The Main device is on another account.', 'Main device doosre account par hai.')
  if (!ownUid && wifiLogin && !(await claimShop(shop, uid, wifiLogin)))
    return say('Work of the other account is still to be sent.', 'Doosre account ka kaam abhi baqi hai.')

  const joined = { ...hub, ...filled({ hubId: pairing.hubId, name: pairing.name }), uidHash: uidFingerprint(uid) }
  // What this device did alone or with another Main device since an earlier pairing may be missing there.
  await shop.prefs.set({ [seededKey(`${uid}@lan_${joined.hubId}`)]: false })
  await client.joined(joined, token)
  if (!ownUid) {
    setSync(shop, { firstRunDone: false, isSynced: false })
    await shop.prefs.set({ [wifiLoginKey]: uid, lan_session_email: email })
  }
  accountFollowUp(shop)
  return undefined
}

/** Joins the Main device at a typed "host" or "host:port". */
export async function pairByAddress(client: WifiClient, address: string, pin: string, wifiLogin?: WifiLogin) {
  const [host, ...rest] = address.trim().split(':')
  const port = /^\d+$/.test(rest.at(-1) ?? '') ? Number(rest.at(-1)) : hubPort
  const hub = await client.bridge.probe(host, port)
  if (!hub)
    return say(
      `No Main device at ${host}. Check the address and the WiFi.`,
      `${host} par Main device nahi mila. Address aur WiFi check karein.`,
    )
  return pairWithHub(client, hub, pin, wifiLogin)
}

async function askToPair(client: WifiClient, hub: LanHubRecord, pin: string) {
  const { account, db, ports } = client.shop
  const { installId } = await db.deviceIdentity()
  const body = { pin: pin.trim(), name: client.deviceName, installId, uid: account.currentUid ?? '' }
  try {
    const { ok, status, answer, message } = await postToHub(
      `${hubApiUrl(hub)}?action=pair`,
      { body, timeout: 10_000 },
      ports.fetch,
    )
    return ok
      ? readFields(pairingFields, answer)
      : message || say(`Could not join (HTTP ${status}).`, `Jur nahi saka (HTTP ${status}).`)
  } catch (error) {
    if ((error as Error).name === 'TimeoutError')
      return say(
        'The Main device did not answer. Both have to be on the same WiFi.',
        'Main device ne jawab nahi diya. Dono ek hi WiFi par hon.',
      )
    return say(
      `No contact with the Main device. Both have to be on the same WiFi. (${errorText(error)})`,
      `Main device se rabta nahi ho saka. Dono ek hi WiFi par hon. (${errorText(error)})`,
    )
  }
}

/** Empties the device of another account's data. False when the user wants to keep what was never sent. */
async function claimShop({ db, runs }: ShopController, uid: string, { mayDiscard }: WifiLogin): Promise<boolean> {
  const claim = (discard: boolean) => runs.exclusive(() => db.claimShop(uid, discard))
  const unsent = await claim(false)
  return unsent === 0 || ((await mayDiscard(unsent)) && (await claim(true)) === 0)
}

/*
 * Answers one API request that has already been read, and builds the public description the hub
 * gives of itself. `answerHub` settles the open actions first; whatever remains must pass
 * `checkCaller` before it reaches the status, the wait or the store. All of it works on one
 * LanHub, whose `running` part is absent while the hub is stopped, so requests get the store
 * through `runningOf`.
 */
import { ApiError } from '#core/sync/client/ApiError.ts'
import { uidFingerprint, waitMilliseconds } from '#core/sync/lanProtocol.ts'
import { answerFromStore } from '../api/answerFromStore.ts'
import { type ApiRequest, needPost, textOf } from '../api/apiRequest.ts'
import { waitForChange } from '../api/waitForChange.ts'
import type { LanHub } from './LanHub.ts'
import { addDevice, checkToken, isAskedOf, proofs } from './pairedDevices.ts'
import { maskEmail } from './pairing.ts'

/*
 * The actions of a Main device: `ping` and `pair` for anybody; for paired devices `status`, `wait` and the sync actions.
 */

export const appName = 'POS LAN Hub'
const version = '1.0.0'

/**
 * The HTTP layer uses this too, to decide whether a token is needed before the body is read. An
 * action added here must also be answered above `checkCaller` in `answerHub`, or it stays closed.
 */
export const isOpenAction = (action: string) => action === 'ping' || action === 'pair'

/** What the hub tells anybody about itself. */
export function pingInfo({ config, running, now }: LanHub, question = '') {
  // Spreading undefined or '' adds nothing, so without a question there is no `proofs` field at
  // all. The cut at 64 fits what `probe` sends: 32 hex digits, an @ and at most 15 characters of
  // IPv4 address make 48.
  return {
    ...(running && question && { proofs: proofs(running.store, question.slice(0, 64)) }),
    ok: true,
    app: appName,
    version,
    hubId: running?.store.hubId ?? '',
    name: config.name || 'Main PC',
    email: maskEmail(config.email),
    uidHash: uidFingerprint(config.uid),
    port: running?.listener?.port,
    time: now(),
  }
}

function runningOf({ running }: LanHub) {
  if (!running) throw new ApiError(503, 'stopped', 'Main device band hai.')
  return running
}

/** Refuses a caller that is neither a paired device nor the Main device's own page. */
export function checkCaller(hub: LanHub, token: string, address: string): void {
  if (checkToken(runningOf(hub).store, token, address) === undefined)
    throw new ApiError(401, 'not_paired', 'Yeh device Main device se jura hua nahi (dobara PIN se jorein).')
}

export async function answerHub(
  hub: LanHub,
  request: ApiRequest,
  address: string,
  ownAddress = '',
): Promise<object | string> {
  const { store, forwarder } = runningOf(hub)
  const { action } = request
  const question = request.query.get('question') ?? ''
  // A question that names another address than the one this request came in on gets a plain ping
  // without proofs.
  if (action === 'ping') return pingInfo(hub, isAskedOf(ownAddress, question) ? question : '')
  if (action === 'pair') return pair(hub, request, address)
  checkCaller(hub, request.token, address)
  if (action === 'status') return status(hub)
  if (action === 'wait') return waitForChange(hub, request.body.seen, waitMilliseconds)
  const answer = answerFromStore(store, request)
  if (answer === undefined) throw new ApiError(400, 'unknown_action', 'Unknown action.')
  // A repeated commit is still answered, but it changed nothing, so it neither wakes waiting
  // devices nor starts the forwarder.
  if (action === 'commit' && !Object(answer).duplicate) {
    hub.bump()
    forwarder.kick()
  }
  return answer
}

function pair(hub: LanHub, request: ApiRequest, address: string): object {
  needPost(request)
  const { body } = request
  const { uid, email, name, pin } = hub.config
  // The PIN comes before the account check, so the masked e-mail in the 409 message reaches just
  // those who know the PIN. A PIN sent as the number 123456 is compared as '123456'.
  hub.pins.check(typeof body.pin === 'number' ? String(body.pin) : textOf(body.pin).trim(), pin, address)
  if (textOf(body.uid) !== '' && body.uid !== uid) {
    const message = `Main device doosre account (${maskEmail(email)}) par hai. Dono par ek hi email se login karein.`
    throw new ApiError(409, 'other_account', message)
  }
  hub.pins.reset(address)
  const { store } = runningOf(hub)
  const token = addDevice(store, textOf(body.name).slice(0, 100), textOf(body.installId), address)
  hub.bump()
  return { ok: true, token, hubId: store.hubId, name, uid, email }
}

function status(hub: LanHub): object {
  const { store } = runningOf(hub)
  const { uid, email, name } = hub.config
  const records = hub.records(store)
  return { ok: true, uid, email, records, serverTime: hub.now(), version, lan: true, hubId: store.hubId, name }
}

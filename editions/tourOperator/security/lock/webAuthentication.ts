import { errorText } from '#core/formats/texts.ts'

// The device's fingerprint or face sensor. Failures are answers: "cancel", or "error:" and the reason.

const timeout = 60_000
const [es256, rs256] = [-7, -257]

const randomBytes = (count: number) => crypto.getRandomValues(new Uint8Array(count))

/** An address of digits is no valid relying party, and for localhost the browser's own choice is right. */
const relyingPartyId = (host: string): string | undefined => (/^(localhost|[\d.]*)$/.test(host) ? undefined : host)

async function askSensor(ask: () => Promise<string>): Promise<string> {
  if (!globalThis.PublicKeyCredential) return 'error:not supported'
  try {
    return await ask()
  } catch (error) {
    return error instanceof DOMException && error.name === 'NotAllowedError' ? 'cancel' : `error:${errorText(error)}`
  }
}

export async function jdBioAvailable(): Promise<boolean> {
  try {
    return await PublicKeyCredential.isUserVerifyingPlatformAuthenticatorAvailable()
  } catch {
    return false
  }
}

/** Answers the new credential's id in base64. */
export const jdBioRegister = (email: string): Promise<string> =>
  askSensor(async () => {
    const credential = await navigator.credentials.create({
      publicKey: {
        challenge: randomBytes(32),
        rp: { name: 'Caravo', id: relyingPartyId(location.hostname) },
        user: { id: randomBytes(16), name: email || 'staff', displayName: email || 'Caravo staff' },
        pubKeyCredParams: [es256, rs256].map((alg) => ({ type: 'public-key', alg })),
        authenticatorSelection: {
          authenticatorAttachment: 'platform',
          userVerification: 'required',
          residentKey: 'preferred',
        },
        timeout,
      },
    })
    if (!(credential instanceof PublicKeyCredential)) return 'error:no credential'
    return btoa(String.fromCharCode(...new Uint8Array(credential.rawId)))
  })

/** Answers "ok" when the sensor has recognised the user. */
export const jdBioVerify = (credentialId: string): Promise<string> =>
  askSensor(async () => {
    const id = Uint8Array.from(atob(credentialId), (letter) => letter.charCodeAt(0))
    const assertion = await navigator.credentials.get({
      publicKey: {
        challenge: randomBytes(32),
        rpId: relyingPartyId(location.hostname),
        allowCredentials: credentialId ? [{ type: 'public-key', id }] : undefined,
        userVerification: 'required',
        timeout,
      },
    })
    return assertion ? 'ok' : 'cancel'
  })

/** The reason in an answer that reports a failure. */
export const sensorError = (answer: string): string | undefined => /^error:(.*)/s.exec(answer)?.[1]

import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop } from '#core/shop/useShop.ts'
import { say } from '#kit/texts/say.ts'
import { Text } from '#kit/typography/Text.tsx'

/** Where the command has to run: on the computer that keeps the shop's records for its devices. */
function resetPlace({ account, ports }: ShopController) {
  if (ports.lan.role === 'client') return 'main'
  return account.isOnOwnServer ? 'here' : 'server'
}

/** Names the way back for an owner who has forgotten his own password or PIN. Nobody can take it at the counter. */
export function OwnerReset({ word = 'password' }: { word?: 'password' | 'PIN' }) {
  const email = useShop(({ account }) => account.email)
  const place = useShop(resetPlace)
  const where = {
    main: say('on the Main device', 'Main device par'),
    here: say('on this computer', 'is computer par'),
    server: say('on the server', 'server par'),
  }[place]
  return (
    <Text size="label">
      {say(
        `Owner has forgotten his ${word}? Run this command ${where} for a new one:`,
        `Malik apna ${word} bhool gaye? Naye ke liye ${where} yeh command chalayein:`,
      )}
      <br />
      <b>{`npm ${place === 'server' ? 'run server' : 'start'} -- reset-owner ${email}`}</b>
    </Text>
  )
}

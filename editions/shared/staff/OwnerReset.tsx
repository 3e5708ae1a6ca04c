import { say } from '#core/formats/say.ts'
import { Text } from '#kit/typography/Text.tsx'

/**
 * Names the way back for an owner who has forgotten his own password or PIN. It begins with the program's files: his staff read
 * this, too.
 */
export function OwnerReset({ word = 'password' }: { word?: 'password' | 'PIN' }) {
  return (
    <Text size="label">
      {say(
        `Owner has forgotten his ${word}? The program's folder tells him the way to a new one:`,
        `Malik apna ${word} bhool gaye? Naye ka tareeqa program ke folder mein hai:`,
      )}{' '}
      <b>docs/passwords.md</b>
    </Text>
  )
}

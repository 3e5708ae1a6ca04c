import { tileColours } from '../icons/tileColours.ts'
import { Avatar } from './Avatar.tsx'
import { Photo } from './Photo.tsx'

interface Props {
  name: string
  /** a stored picture or its address; empty for none */
  photo?: string
  size?: number
}

/** An item's photo, else its first letter in a colour of its own: sizes of one item share it. */
export function ItemPicture({ name, photo = '', size = 34 }: Props) {
  const letter = <Avatar name={name.trim().charAt(0)} tone={colourOf(name)} size={size} square />
  return <Photo source={photo} size={size} fallback={letter} />
}

function colourOf(name: string) {
  const [words] = name.toLowerCase().split(/\d/, 1)
  let sum = 0
  for (const character of words.trim()) sum = (sum * 31 + character.charCodeAt(0)) % 9973
  return tileColours[sum % tileColours.length]
}

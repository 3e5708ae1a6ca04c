import { Avatar } from '../pictures/Avatar.tsx'
import css from './UserButton.module.css'

interface Props {
  name: string
  /** role or e-mail, where there is space for texts */
  detail?: string
  size?: number
  onOpen: () => void
}

/** The signed-in user; opens what belongs to him. */
export function UserButton({ name, detail, size = 34, onOpen }: Props) {
  return (
    <button type="button" className={css.user} title={detail ? undefined : name} onClick={onOpen}>
      <Avatar name={name} size={size} solid={!detail} />
      {detail !== undefined && (
        <span className={css.texts}>
          <b>{name}</b>
          <small>{detail}</small>
        </span>
      )}
    </button>
  )
}

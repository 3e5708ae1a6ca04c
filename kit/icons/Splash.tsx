import { Mark } from './Mark.tsx'
import styles from './Splash.module.css'

/** Tallivo's logo and name, drawn within 900 ms while the program starts. */
export function Splash({ size = 128 }: { size?: number }) {
  return (
    <div className={styles.splash}>
      <Mark size={size} className={styles.mark} />
      <span className={styles.name}>Tallivo</span>
    </div>
  )
}

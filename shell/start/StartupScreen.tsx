import { Button } from '#kit/buttons/Button.tsx'
import { Spinner } from '#kit/icons/Spinner.tsx'
import { Splash } from '#kit/icons/Splash.tsx'
import css from './StartupScreen.module.css'

interface Props {
  /** why the program could not start; empty while it is starting */
  problem: string
  animated: boolean
  onRetry: () => void
  /** offered when the data is damaged and must be restored from a backup */
  onRestore?: () => void
  /** the user skips the splash */
  onEnd: () => void
}

export function StartupScreen({ problem, animated, onRetry, onRestore, onEnd }: Props) {
  if (animated && !problem) {
    return (
      <button type="button" className={css.splash} onClick={onEnd} aria-label="Tallivo">
        <Splash size={112} />
      </button>
    )
  }
  return (
    <main className={css.plain}>
      <img className={css.logo} src="assets/images/logo.png" alt="" />
      <h1>Tallivo</h1>
      <p>Dukaan ka hisaab, aasaan</p>
      {problem ? (
        <div className={css.problem} role="alert">
          <p>
            App start nahi ho saki:
            <br />
            {problem}
          </p>
          <Button kind="primary" label="Dobara koshish karein" onPress={onRetry} />
          {onRestore && <Button label="Backup file chunein" onPress={onRestore} />}
        </div>
      ) : (
        <Spinner form="start" label="Tallivo load ho raha hai" className={css.ring} />
      )}
      <footer>Aap ka data isi computer par rehta hai</footer>
    </main>
  )
}

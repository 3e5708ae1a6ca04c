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
  /** offered with it: sign in again and get the data from the server or the Main device */
  onBeginEmpty?: () => void
  /** the user skips the splash */
  onEnd: () => void
}

export function StartupScreen({ problem, animated, onRetry, onRestore, onBeginEmpty, onEnd }: Props) {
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
            {!onRestore && (
              <>
                App start nahi ho saki:
                <br />
              </>
            )}
            {problem}
          </p>
          <Button kind="primary" label="Dobara koshish karein" onPress={onRetry} />
          {onRestore && <Button label="Backup file chunein" onPress={onRestore} />}
          {onBeginEmpty && (
            <>
              <Button label="Login kar ke data wapas layein" onPress={onBeginEmpty} />
              <p>
                Login ke baad data server ya Main device se wapas aata hai. Jo abhi wahan nahi pohncha tha, wo nahi
                aayega. Kharab file computer par rehti hai.
              </p>
            </>
          )}
        </div>
      ) : (
        <Spinner form="start" label="Tallivo load ho raha hai" className={css.ring} />
      )}
      <footer>Aap ka data isi computer par rehta hai</footer>
    </main>
  )
}

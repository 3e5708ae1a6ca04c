import { useEffect } from 'react'
import { notice } from '../overlays/notice.ts'

/** What nobody expected ends here: the user hears that his last press was not done, and can try again. */
export function useFailureNotices(): void {
  useEffect(() => {
    const tell = ({ reason }: PromiseRejectionEvent) => {
      if (reason?.name !== 'AbortError') notice(`Yeh kaam nahi ho saka. ${reason?.message ?? reason}`, true)
    }
    window.addEventListener('unhandledrejection', tell)
    return () => window.removeEventListener('unhandledrejection', tell)
  }, [])
}

import { useRef, useState } from 'react'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'

/** Checks a password or a code, one at a time. A check answers why it failed, or nothing. */
export function useAttempt() {
  const [problem, setProblem] = useState<string>()
  const [busy, setBusy] = useState(false)
  const running = useRef(false)

  async function attempt(check: () => Promise<string | undefined>): Promise<void> {
    if (running.current) return
    running.current = true
    setBusy(true)
    try {
      setProblem(await check())
    } finally {
      running.current = false
      setBusy(false)
    }
  }
  return { problem, busy, attempt }
}

export const ProblemBanner = ({ problem }: { problem: string | undefined }) =>
  problem && (
    <div role="alert">
      <InfoBox tone="danger" icon="failed">
        {problem}
      </InfoBox>
    </div>
  )

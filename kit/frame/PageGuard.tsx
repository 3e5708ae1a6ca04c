import { Component, type ReactNode } from 'react'
import { Button } from '../buttons/Button.tsx'
import { Stack } from '../layout/Stack.tsx'
import { EmptyState } from '../surfaces/EmptyState.tsx'

interface Props {
  /** out of a page that lies over another one */
  onBack?: () => void
  children: ReactNode
}

/** An error boundary: when one page fails, the rest of the program keeps working and the page can be opened again. */
export class PageGuard extends Component<Props, { failed: boolean }> {
  override state = { failed: false }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  override render() {
    if (!this.state.failed) return this.props.children
    const { onBack } = this.props
    return (
      <EmptyState
        icon="failed"
        title="Yeh page ruk gaya"
        text="Jo save ho chuka hai woh mehfooz hai."
        action={
          <Stack row justify="center">
            {onBack && <Button icon="back" label="Wapas" onPress={onBack} />}
            <Button
              kind="primary"
              icon="refresh"
              label="Dobara kholein"
              onPress={() => this.setState({ failed: false })}
            />
          </Stack>
        }
      />
    )
  }
}

/**
 * A foreign web page inside ours. The sandbox takes its origin away, so it reaches neither our storage nor the window,
 * even when it leads to our own address. The desktop program fills no frame that allows more.
 */
export function WebFrame({ title, address }: { title: string; address: string }) {
  return (
    <iframe
      title={title}
      src={address}
      sandbox="allow-scripts allow-forms"
      referrerPolicy="no-referrer"
      style={{
        display: 'block',
        width: '100%',
        height: 'clamp(420px, 100vh - 250px, 2000px)',
        border: '1px solid var(--line)',
        borderRadius: 16,
        background: 'var(--surface)',
      }}
    />
  )
}

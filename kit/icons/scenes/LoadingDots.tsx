import styles from './Scene.module.css'

/** Three dots that hop in turn, in the theme's colour, while a page loads for the first time. */
export function LoadingDots({ width = 48 }: { width?: number }) {
  return (
    <svg className={styles.scene} viewBox="0 0 48 24" width={width} fill="var(--primary)" aria-hidden="true">
      {[10, 24, 38].map((x, index) => (
        <circle key={x} className={styles.hop} cx={x} cy={16} r={4} style={{ animationDelay: `${index * 140}ms` }} />
      ))}
    </svg>
  )
}

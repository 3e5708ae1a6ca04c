const pointsOfAnEnd = 12

/**
 * A clip path whose lower edge hangs in round ends, like the cloth over a shop's door. A path and not a mask: it stays
 * sharp on paper.
 */
export function awningEdge(ends: number, depth: number): string {
  const points = ['0 0', '100% 0']
  for (let end = ends; end > 0; end--)
    for (let point = 0; point <= pointsOfAnEnd; point++) {
      const angle = (Math.PI * point) / pointsOfAnEnd
      const across = ((end - 0.5 + Math.cos(angle) / 2) / ends) * 100
      points.push(`${across.toFixed(3)}% calc(100% - ${(depth * (1 - Math.sin(angle))).toFixed(2)}px)`)
    }
  return `polygon(${points.join()})`
}

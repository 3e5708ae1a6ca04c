type Compare<R> = (a: R, b: R) => number

/** Where the record stands in the sorted rows, or would stand. */
export function placeIn<R>(rows: readonly R[], record: R, compare: Compare<R>, end = rows.length): number {
  let low = 0
  let high = end
  while (low < high) {
    const middle = (low + high) >> 1
    if (compare(rows[middle], record) < 0) low = middle + 1
    else high = middle
  }
  return low
}

/**
 * Takes records out of sorted rows and puts others in, in place. Each is found by binary search, and no row moves more
 * than twice however many there are. All three lists are in the order of `compare`, which calls no two records equal.
 */
export function patchSorted<R>(rows: R[], removed: readonly R[], added: readonly R[], compare: Compare<R>): void {
  if (removed.length > 0) removeSorted(rows, removed, compare)
  // One new bill moves all the older ones, which the engine does many times faster than a loop.
  if (added.length === 1) return void rows.splice(placeIn(rows, added[0], compare), 0, added[0])
  let end = rows.length
  const isAppended = end === 0 || added.length === 0 || compare(rows[end - 1], added[0]) < 0
  for (const record of added) rows.push(record)
  if (isAppended) return
  for (let left = added.length; left > 0; left--) {
    const place = placeIn(rows, added[left - 1], compare, end)
    for (let at = end - 1; at >= place; at--) rows[at + left] = rows[at]
    rows[place + left - 1] = added[left - 1]
    end = place
  }
}

function removeSorted<R>(rows: R[], removed: readonly R[], compare: Compare<R>): void {
  let kept = placeIn(rows, removed[0], compare)
  let next = 0
  for (let at = kept; at < rows.length; at++) {
    if (rows[at] === removed[next]) next++
    else rows[kept++] = rows[at]
  }
  rows.length = kept
}

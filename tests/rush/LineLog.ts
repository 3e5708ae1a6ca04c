import { type DataMap, isMap } from '#core/database/field.ts'

/** One state of a line, and the state that its writer had seen. */
interface Version {
  text?: string
  seen?: Version
  device?: number
}

/** The lines of a document's lists by their ids; those without one by what they say. */
function linesOf(data: DataMap = {}): Map<string, string> {
  const lines = new Map<string, string>()
  for (const [key, list] of Object.entries(data)) {
    // of two payments of one bill one counts, with what that has paid for
    if (!Array.isArray(list) || key === 'closedLines') continue
    for (const line of list) {
      const text = JSON.stringify(line)
      let name = `${key} ${isMap(line) && typeof line.id === 'string' ? line.id : text}`
      while (lines.has(name)) name += '+'
      lines.set(name, text)
    }
  }
  return lines
}

/** Who changed which line, knowing what. A change is lost when the last word comes from somebody who never saw it. */
export class LineLog {
  private readonly versions = new Map<string, Map<string, Version[]>>()

  note(device: number, document: string, before: DataMap | undefined, after: DataMap | undefined): void {
    if (!before || !after) return
    const [was, is] = [linesOf(before), linesOf(after)]
    for (const line of new Set([...was.keys(), ...is.keys()])) {
      const [old, text] = [was.get(line), is.get(line)]
      if (old === text) continue
      const lines = this.versions.get(document) ?? new Map<string, Version[]>()
      const versions = lines.get(line) ?? []
      this.versions.set(document, lines.set(line, versions))
      const known = versions.findLast((version) => version.text === old)
      const seen = known ?? { text: old }
      versions.push(...(known ? [] : [seen]), { text, seen, device })
    }
  }

  findLost(documentNow: (document: string) => DataMap | undefined): string[] {
    return [...this.versions].flatMap(([document, lines]) => {
      const data = documentNow(document)
      const now = linesOf(data)
      // What was paid for is on the bill, whoever struck it off meanwhile.
      const isPaid = data?.status === 'paid'
      return [...lines].flatMap(([line, versions]) => {
        const last = versions.findLast(({ text }) => text === now.get(line))
        const known = new Set<Version | undefined>()
        for (let version = last; version; version = version.seen) known.add(version)
        // Of two changes of one line the later one holds. What counts is whether the line is there.
        const isLost = ({ text, device }: Version) =>
          device !== undefined && (text === undefined) !== (last?.text === undefined) && !(isPaid && text === undefined)
        return data
          ? versions
              .filter((version) => !known.has(version) && isLost(version))
              .map(({ text }) => `${document}: ${line} is ${now.get(line)}, not ${text}`)
          : []
      })
    })
  }
}

import { commaList } from '#editions/shared/settings/settingsDocument.ts'

/** The sites in a text that parts them by commas. A known one such as "Plot 45, Model Town" stays one: bills name it. */
export function typedSites(text: string, known: readonly string[]): string[] {
  const parts = commaList(text)
  const longestFirst = known.toSorted((a, b) => b.length - a.length)
  const comesNext = (site: string) => site.includes(parts[0]) && commaList(site).every((part, at) => part === parts[at])
  const sites: string[] = []
  while (parts.length > 0) {
    const site = longestFirst.find(comesNext) ?? parts[0]
    sites.push(site)
    parts.splice(0, commaList(site).length)
  }
  return sites
}

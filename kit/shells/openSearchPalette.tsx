import type { SearchedTexts } from '../formats/matchesSearch.ts'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { openSheet } from '../overlays/openSheet.tsx'
import { SearchList } from '../pickers/SearchList.tsx'
import { KeyCap } from '../shortcuts/KeyCap.tsx'
import { TwoLineText } from '../typography/TwoLineText.tsx'

/** Something the palette can lead to: a menu entry, a bill, a customer. */
export interface SearchPaletteEntry {
  icon: IconKey
  title: string
  subtitle: string
  /** by what it is found: its own name or number first */
  texts: SearchedTexts
  group: string
  open: () => void
}

interface Palette {
  title?: string
  hint: string
  find: (text: string) => readonly SearchPaletteEntry[] | Generator<void, readonly SearchPaletteEntry[]>
  /** what stands there when nothing was found for a text */
  none?: (text: string) => string
}

const keyHelp = (
  <>
    <KeyCap keys="Up" />
    <KeyCap keys="Down" text="chunein" />
    <KeyCap keys="Enter" text="kholein" />
    <KeyCap keys="Esc" text="band karein" />
  </>
)

/** One search over everything. What is chosen opens after the palette has closed, so that it lands on the page below. */
export async function openSearchPalette(palette: Palette): Promise<void> {
  const entry = await openSheet<SearchPaletteEntry>({
    title: palette.title,
    width: 640,
    content: (close) => (
      <SearchList
        hint={palette.hint}
        find={palette.find}
        texts={(found) => found.texts}
        foundKey={(_, index) => index}
        heading={(found) => found.group}
        onPick={close}
        none={(text) => palette.none?.(text) ?? 'Koi result nahi mila.'}
        row={(found, highlighted) => (
          <>
            <FeatureIcon name={found.icon} size={24} />
            <TwoLineText title={found.title} sub={found.subtitle} />
            {highlighted && <Glyph name="key_enter" size={16} />}
          </>
        )}
      />
    ),
    foot: () => keyHelp,
  })
  entry?.open()
}

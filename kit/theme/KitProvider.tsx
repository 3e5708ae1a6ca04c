import './theme.css'
import './fonts.css'
// only what the popover needs: the library's whole style sheet has 317 KB
import '@mantine/core/styles/baseline.layer.css'
import '@mantine/core/styles/default-css-variables.layer.css'
import '@mantine/core/styles/global.layer.css'
import '@mantine/core/styles/Popover.layer.css'
import { createTheme, MantineProvider } from '@mantine/core'
import { createContext, type ReactNode, useContext, useLayoutEffect, useMemo } from 'react'
import { type BusinessType, kinds } from '#core/kinds.ts'
import { setCurrentTheme } from './currentTheme.ts'
import { type KindTheme, themeFor } from './KindTheme.ts'
import { themeVariables } from './themeVariables.ts'

interface Look extends KindTheme {
  dark: boolean
}

const LookContext = createContext<Look>({ ...themeFor(), dark: false })

interface Props {
  /** none while nobody is signed in */
  kind?: BusinessType
  /** the user's wish; kinds that are always light pass it over */
  dark?: boolean
  animations?: boolean
  /** the shop's own currency symbol, instead of the kind's */
  currency?: string
  children: ReactNode
}

/** Gives the page the look of a business kind: window title, colours, the background of every component. */
export function KitProvider({ kind, dark = false, animations = true, currency, children }: Props) {
  const look = useMemo<Look>(() => {
    const theme = themeFor(kind)
    return { ...theme, currency: currency ? `${currency} ` : theme.currency, dark: dark && theme.darkAllowed }
  }, [kind, dark, currency])
  // set before the children draw: they write amounts by it
  setCurrentTheme(look)
  useLayoutEffect(() => applyToDocument(look, animations), [look, animations])
  const mantine = useMemo(() => mantineTheme(look, animations), [look, animations])
  return (
    <LookContext value={look}>
      <MantineProvider theme={mantine} forceColorScheme={look.dark ? 'dark' : 'light'}>
        {children}
      </MantineProvider>
    </LookContext>
  )
}

/** The look of the page, for components whose measures depend on the kind. */
export function useLook(): Look {
  return useContext(LookContext)
}

function applyToDocument(look: Look, animations: boolean): void {
  const page = document.documentElement
  page.dataset.scheme = look.dark ? 'dark' : 'light'
  page.dataset.animations = animations ? 'on' : 'off'
  for (const [name, value] of Object.entries(themeVariables(look, look.dark))) page.style.setProperty(name, value)
  document.title = look.kind ? kinds[look.kind].title : 'Tallivo'
}

function mantineTheme(look: Look, animations: boolean) {
  const mixed = (share: number, other: string) => `color-mix(in srgb, ${look.primary} ${share}%, ${other})`
  const lighter = [16, 28, 42, 60, 80].map((share) => mixed(share, 'white'))
  return createTheme({
    fontFamily: 'var(--font)',
    primaryColor: 'touch',
    primaryShade: 6,
    colors: {
      touch: [
        look.primaryTint,
        ...(lighter as [string, string, string, string, string]),
        look.primary,
        mixed(88, 'black'),
        mixed(80, 'black'),
        look.primaryText,
      ],
    },
    defaultRadius: 14,
    respectReducedMotion: true,
    components: animations ? {} : { Popover: { defaultProps: { transitionProps: { duration: 0 } } } },
  })
}

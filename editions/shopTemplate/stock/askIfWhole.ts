import { chooseOption } from '#kit/overlays/chooseOption.tsx'

interface Count {
  /** where the books have more of the same goods */
  elsewhere: string
  there: string
  counted: string
  together: string
}

/** Whether a count is of the whole stock or of one part of it. Nothing when the user goes back. */
export const askIfWhole = ({ elsewhere, there, counted, together }: Count): Promise<'whole' | 'part' | undefined> =>
  chooseOption({
    title: `${elsewhere} mein bhi maal hai?`,
    subtitle: `${elsewhere} mein ${there} likhe hain`,
    asksForChoice: true,
    options: [
      { key: 'whole', label: `Nahi, kul ${counted} hain`, icon: 'store' },
      { key: 'part', label: `Haan, ${elsewhere} mein ${there} aur hain`, detail: `Kul ${together}`, icon: 'warehouse' },
    ],
  })

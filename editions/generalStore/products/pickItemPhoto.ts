import { pickPhoto } from '#kit/files/pickPhoto.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { notice } from '#kit/overlays/notice.ts'

const mostBytes = 307_200

/** Lets the user take or choose the photo of a product or article; nothing when that was cancelled or failed. */
export async function pickItemPhoto(): Promise<string | undefined> {
  // offer the camera only on phones and tablets
  const source = matchMedia('(pointer: coarse)').matches ? await askSource() : 'file'
  if (!source) return undefined
  const photo = await pickPhoto({
    side: 320,
    quality: 70,
    camera: source === 'camera',
    problem: (error) => `Image error: ${error}`,
  })
  if (!photo || photo.bytes <= mostBytes) return photo?.url
  notice('Photo bohat bari hai (300 KB se kam ho). Chhoti tasveer chunein.', true)
  return undefined
}

const askSource = () =>
  chooseOption({
    title: 'Photo',
    options: [
      { key: 'camera', label: 'Camera se lein', icon: 'photo' },
      { key: 'file', label: 'Mobile se chunein', icon: 'upload' },
    ],
  })

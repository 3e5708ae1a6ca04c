import { ItemPicture } from '#kit/pictures/ItemPicture.tsx'

/** The address of a dish's picture, built in or its own. */
export const photoSource = (photo: string): string =>
  photo.startsWith('asset:')
    ? new URL(`assets/food/${encodeURIComponent(photo.slice('asset:'.length))}`, document.baseURI).href
    : photo

export const DishPhoto = ({ name, photo = '', size = 40 }: { name: string; photo?: string; size?: number }) => (
  <ItemPicture name={name} photo={photoSource(photo)} size={size} />
)

const texts = {
  busy: 'Tallivo pehle se kisi aur window ya tab mein khula hua hai. Usay band karein, phir dobara koshish karein.',
  full: 'Computer ki storage bhar gayi hai ya kaam nahi kar rahi, is liye yeh save nahi hua. Kuch files hata kar dobara koshish karein.',
  refused:
    'Browser is page ko data rakhne nahi de raha. Private window band karein ya browser ki storage settings dekhein.',
}

export type StorageProblem = keyof typeof texts

/** A failure of the device's storage, in words that a shopkeeper can act on. */
export function storageProblem(problem: StorageProblem, cause?: unknown): Error {
  return Object.assign(new Error(texts[problem], { cause }), { name: `storage:${problem}` })
}

export const isStorageProblem = (error: unknown, problem?: StorageProblem): boolean =>
  error instanceof Error && error.name.startsWith(problem ? `storage:${problem}` : 'storage:')

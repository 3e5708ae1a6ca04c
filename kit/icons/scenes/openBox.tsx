/** An empty carton with its flaps up, as the strokes of a scene. */
export const openBox = (
  <path d="M24 20v17a3 3 0 0 0 3 3h18a3 3 0 0 0 3 -3v-17zM24 20l-6 -6M48 20l6 -6M24 20l5 -7h14l5 7" />
)

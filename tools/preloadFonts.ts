import type { HtmlTagDescriptor, Plugin } from 'vite'

const firstScreen = /poppins-latin-(400|600|700)/

/** Has the page fetch its text fonts together with its code. The figures need no fetching, they stand in the style sheet. */
export function preloadFonts(): Plugin {
  return {
    name: 'preload-fonts',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      // The guests' menu page uses the phone's own fonts.
      handler: (_html, { bundle, path }) =>
        Object.keys(bundle ?? {})
          .filter((file) => firstScreen.test(file) && !path.startsWith('/menu/'))
          .map((file): HtmlTagDescriptor => {
            const attrs = { rel: 'preload', as: 'font', type: 'font/woff2', crossorigin: true, href: `/${file}` }
            return { tag: 'link', attrs, injectTo: 'head' }
          }),
    },
  }
}

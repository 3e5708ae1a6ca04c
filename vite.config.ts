import { join, relative } from 'node:path'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'
import { listFiles } from './tools/listFiles.ts'
import { preloadFonts } from './tools/preloadFonts.ts'

const page = (file: string) => join(import.meta.dirname, 'web', file)
const isShared = (id: string) => /^(core|kit)[\\/]/.test(relative(import.meta.dirname, id))

// Left to itself the bundler makes a file of every small module that two screens share, and a start asks for well
// over a hundred of them. A group takes its modules with all they import, except what a group above it has taken.
const groups = [
  // the little that `start.ts` needs to open the database
  { name: 'link', test: /preload-helper|[\\/]workerLink\.ts$/ },
  // what every start runs, in three files that the browser parses side by side
  { name: 'react', test: /[\\/]node_modules[\\/]react(-dom)?[\\/]/ },
  { name: 'rules', test: /[\\/]web[\\/]data\.ts$/ },
  { name: 'program', test: /[\\/]web[\\/]main\.tsx$/ },
  // the components and rules that screens share; the screens of each kind stay in files of their own
  { name: 'shared', test: isShared, minShareCount: 2 },
]

export default defineConfig({
  root: 'web',
  publicDir: 'public',
  plugins: [react(), preloadFonts(), listFiles()],
  worker: { format: 'es' },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  build: {
    outDir: '../build/web',
    emptyOutDir: true,
    target: 'es2023',
    chunkSizeWarningLimit: 1500,
    rolldownOptions: {
      // the program, and the page that a restaurant's guests open
      input: { index: page('index.html'), guest: page('menu/index.html') },
      output: { codeSplitting: { groups } },
    },
  },
})

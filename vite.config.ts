import { join } from 'node:path'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'
import { listFiles } from './tools/listFiles.ts'
import { preloadFonts } from './tools/preloadFonts.ts'

const page = (file: string) => join(import.meta.dirname, 'web', file)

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
    // the program, and the page that a restaurant's guests open
    rolldownOptions: { input: { index: page('index.html'), guest: page('menu/index.html') } },
  },
})

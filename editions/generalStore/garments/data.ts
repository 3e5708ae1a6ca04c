import { defineData } from '#core/database/operations.ts'
import { deleteArticle, saveArticleStock } from './articles/articleWrites.ts'
import { saveArticle } from './editor/saveArticle.ts'
import { importArticles } from './import/importArticles.ts'

/** What the database worker gets from the garments shop. */
export const garmentsData = defineData({
  name: 'garments',
  operations: [
    {
      writes: { deleteArticle, saveArticleStock, saveArticle, importArticles },
    },
  ],
})

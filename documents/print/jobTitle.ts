let last = { job: '', page: '' }

/** Browsers call a print job by the title of the page. This gives it the job's, and returns the way back to its own. */
export function titleOfJob(job: string): () => void {
  // that of another job may still stand there
  const page = document.title === last.job ? last.page : document.title
  const own = { job, page }
  last = own
  document.title = job
  return () => {
    // the same paper may have been printed again meanwhile
    if (last === own && document.title === job) document.title = page
  }
}

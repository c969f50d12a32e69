import { serve } from '../server/server'

// A stand-in for the social network's embedded view of a post.
serve('/facebook/plugins/', () => ({
  type: 'text/html',
  body: `<!doctype html>
<html lang="en">
  <title>Embedded post</title>
  <body style="margin: 0; font-family: sans-serif">
    <article style="padding: 0 1rem; border: 1px solid #ccc; border-radius: 8px">
      <h1 style="font-size: 1rem">Trovana</h1>
      <p>Don't throw it away, give it away! Somebody near you may be looking for just that.</p>
    </article>
  </body>
</html>`,
}))

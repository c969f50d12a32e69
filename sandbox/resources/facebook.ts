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

// A stand-in for the server's page that links a community to its page on the social network.
serve('/facebook/facebook_request.php', () => ({
  type: 'text/html',
  body: `<!doctype html>
<html lang="en">
  <title>Link a page</title>
  <p style="font-family: sans-serif">The sample network is not connected to Facebook, so no page can be linked.</p>
</html>`,
}))

import { Hono } from 'hono';
import { html } from 'hono/html';

const DEMO_VIDEO = /^demo_[\w-]{6}$/;

/**
 * Stands in for YouTube's embed page and sends the same messages. It plays a clip for the demo's trailers,
 * and reports any other video as not embeddable, so that the application offers to open the real one.
 */
export function trailerRoutes(clipAddress: string) {
  return new Hono().get('/:id', (context) =>
    context.html(html`<!doctype html>
      <title>Trailer</title>
      <style>
        body { margin: 0; background: #000; color-scheme: dark }
        video { display: block; width: 100vw; height: 100vh }
      </style>
      ${DEMO_VIDEO.test(context.req.param('id')) && html`<video src="${clipAddress}" controls autoplay playsinline></video>`}
      <script>
        const video = document.querySelector('video');
        const send = (event, info) => parent.postMessage(JSON.stringify({ event, info, channel: 'widget' }), '*');
        const NOT_EMBEDDABLE = 150;
        const PLAYER_ERROR = 5;
        addEventListener('message', ({ data }) => {
          if (!String(data).includes('"listening"')) return;
          if (!video || video.error) send('onError', video ? PLAYER_ERROR : NOT_EMBEDDABLE);
          else if (video.readyState > 0) send('initialDelivery', { playerState: video.paused ? 5 : 1 });
        });
        for (const [name, state] of Object.entries({ ended: 0, playing: 1, pause: 2, waiting: 3 }))
          video?.addEventListener(name, () => send('onStateChange', state));
        video?.addEventListener('error', () => send('onError', PLAYER_ERROR));
      </script>`),
  );
}

import { createMiddleware } from 'hono/factory';

/** A page from elsewhere could reach us under a name of its own that leads to this machine. */
export const isLocalHost = createMiddleware(async (context, next) => {
  const { hostname } = new URL(context.req.url);
  if (hostname !== '127.0.0.1' && hostname !== 'localhost') return context.text('Unknown host', 403);
  await next();
});

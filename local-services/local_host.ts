import { createMiddleware } from 'hono/factory';

/** Refuses other host names, which a foreign page could point at this machine (DNS rebinding). */
export const isLocalHost = createMiddleware(async (context, next) => {
  const { hostname } = new URL(context.req.url);
  if (hostname !== '127.0.0.1' && hostname !== 'localhost') return context.text('Unknown host', 403);
  await next();
});

import type { App } from '../support/signed_in.ts';

/** Makes the backend offer no agenda, so that Next Up is shown, and gives its calendar these events. */
export async function withoutAgenda(app: App, events: object[]) {
  await app.weather.on('/api/agenda', {
    status: 404,
    body: JSON.stringify({ success: false, code: 'NOT_FOUND' }),
  });
  await app.weather.on('/calendar?', {
    body: JSON.stringify({ success: true, data: { events, utcOffsetMinutes: 0 } }),
  });
}

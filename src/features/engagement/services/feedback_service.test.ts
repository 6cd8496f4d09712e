/*
 * Runs the feedback service against local services with an in-memory store and checks both the
 * request body and the result names. A single test walks through the signed-out case, a successful
 * send and then three provoked failures, and the later steps rely on the registration made in
 * between.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { openDevice, TEST_DEVICE } from '#app/testing/open_device.ts';
import { type Services, startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';
import { FeedbackService } from './feedback_service.ts';

let services: Services;
beforeAll(async () => {
  services = await startServices({ store: new MemoryStore() });
});
// Shuts down the services that were started for the whole file.
afterAll(() => services.close());

it('sends what a viewer says, and tells what became of it', async () => {
  const { auth, session, http } = await openDevice(services.settings);
  // Observes the calls, which still go through, so the test can show that no post is made while
  // signed out and can read the body of the last one.
  const post = vi.spyOn(http, 'post');
  // Two equal types and a missing one: the context is expected to count 3 playlists but to list
  // 'm3u' once and null as 'unknown'.
  const playlists = { playlists: [{ type: 'm3u' }, { type: null }, { type: 'm3u' }] };
  const feedback = new FeedbackService({
    http,
    session,
    playlists,
    device: TEST_DEVICE,
    language: () => 'pt-BR',
  });
  const send = (message: string) =>
    feedback.sendFeedback({
      source: 'account_deletion',
      kind: 'exit',
      reasons: ['other'],
      message,
      context: feedback.deviceContext(),
    });
  expect(await send('Bye')).toBe('failed'); // nobody is signed in
  expect(post).not.toHaveBeenCalled();

  await auth.register('ada@example.org', 'correct horse');
  expect(await send(' Bye ')).toBe('sent');
  // The body is encoded form data. Wrapping it in a `Response` with the headers of the request
  // lets the platform decode it again, since the content type carries the boundary between the
  // parts.
  const [, body, options] = post.mock.lastCall!;
  const form = await new Response(body as BodyInit, { headers: options!.headers! }).formData();
  expect(JSON.parse(String(form.get('payload')))).toEqual({
    source: 'account_deletion',
    kind: 'exit',
    reasons: ['other'],
    message: 'Bye',
    wantsReply: false,
    context: {
      device: 'Phone',
      os: 'android',
      osVersion: 'Linux 6.1.0',
      tier: 'mid',
      tv: false,
      language: 'pt-BR',
      playlistCount: 3,
      playlistTypes: ['m3u', 'unknown'],
    },
  });

  for (const [storm, result] of [
    [{ status: 429 }, 'rateLimited'],
    [{ status: 400 }, 'invalid'],
    [{ reset: true }, 'failed'],
  ] as const) {
    // `times: 1` limits the disturbance to one request, so each round meets just its own failure.
    services.weather.on('/api/feedback', { ...storm, times: 1 });
    expect(await send('')).toBe(result);
  }
});

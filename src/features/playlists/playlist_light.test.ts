import { expect, it } from 'vitest';
import { MINUTE_MS } from '#core/days.ts';
import { shownStatus } from './playlist_light.ts';

it.each([
  // backend status, provider's health, minutes since its last response → what is shown
  ['online', 'blocked', 1, 'offline', false],
  ['offline', 'paused', 1, 'warning', false],
  ['offline', 'fine', 5, 'online', false],
  ['offline', 'fine', 10, 'offline', true],
  ['offline', 'fine', null, 'offline', true],
  ['warning', 'fine', 1, 'warning', true],
  [null, 'fine', 1, null, true],
] as const)('%s, %s, %s minutes ago', (own, health, minutes, status, isOwn) => {
  const now = 1e12;
  const provider = {
    blocked: health === 'blocked',
    paused: health === 'paused',
    lastSuccessAt: minutes === null ? null : now - minutes * MINUTE_MS,
  };
  expect(shownStatus(own, provider, now)).toEqual({ status, isOwn });
});

import { expect, it } from 'vitest';
import { KnownPlayers, providerUserAgents } from './provider_agents.ts';

it.each([
  [461, 'list', true],
  [513, 'list', true],
  [884, 'list', true],
  [403, 'guide', true],
  [461, 'guide', false],
  [500, 'list', false],
])('after the status %s for a %s, other names are tried: %s', async (status, kind, areTried) => {
  const names: string[] = [];
  const ask = async (name: string) => {
    names.push(name);
    return { status, isPage: false };
  };
  await new KnownPlayers().ask('http://tv.example/list', ask, { isList: kind === 'list' });
  expect(names).toEqual(providerUserAgents.slice(0, areTried ? undefined : 1));
});

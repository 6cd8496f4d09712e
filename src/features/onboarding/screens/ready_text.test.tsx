import { expect, it } from 'vitest';
import { renderWith } from '#app/testing/render_with.tsx';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { Failure } from '#platform/contract.ts';
import { useReadyText } from './use_ready_text.ts';

const list = (facts: object) =>
  Object.assign(new ChangeNotifier(), { items: [], activePlaylistId: 'a', failure: null, ...facts });
const EMPTY = list({ knowledge: 'whole' });
const LOADING = list({ knowledge: 'loading' });
const FAILED = list({ knowledge: 'failed', failure: new Failure('timeout') });
const FILLED = list({ items: [{}], knowledge: 'whole' });
const RUNS = { id: 'a', status: 'online', statusReason: null, expirationDate: null };
const ENDED = { ...RUNS, expirationDate: '2020-01-01' };

function Page() {
  const { title, text } = useReadyText();
  return `${title}. ${text}`;
}

it.each([
  ['nothing was added', null, [LOADING], 'You’re all set. Your account is ready'],
  ['one list is there', RUNS, [FAILED, LOADING, FILLED], 'You’re all set. Your playlist is ready'],
  ['the lists are on their way', RUNS, [EMPTY, LOADING, FAILED], 'Your playlist is still loading'],
  ['a list has failed', RUNS, [EMPTY, FAILED], 'There is nothing to watch yet. Your provider is not sending'],
  ['all are empty', RUNS, [EMPTY], 'There is nothing to watch yet. The playlist was added, but'],
  ['the subscription has ended', ENDED, [EMPTY], 'There is nothing to watch yet. Your subscription'],
])('says what is known at the end of the set-up when %s', async (_, playlist, lists, said) => {
  const [liveTv, films = liveTv, series = films] = lists;
  const playlists = Object.assign(new ChangeNotifier(), {
    playlists: playlist ? [playlist] : [],
    activePlaylist: playlist,
  });
  const providerHealth = Object.assign(new ChangeNotifier(), { blocked: false, hasServed: true });
  const { container } = await renderWith(<Page />, { playlists, providerHealth, liveTv, films, series });
  expect(container.textContent).toContain(said);
});

import { expect, it } from 'vitest';
import { WholeAnswer } from '#core/net/whole_answer.ts';
import { Failure } from '#platform/contract.ts';
import { PlaylistService } from './playlist_service.ts';

/** Creates a service whose translations return their keys. */
function open(answer: { status: number; body: unknown } | Failure) {
  const ask = async () => {
    if (answer instanceof Failure) throw answer;
    const bytes = new TextEncoder().encode(JSON.stringify(answer.body));
    return new WholeAnswer({ status: answer.status, address: '', headers: [] }, bytes);
  };
  const known = ['error.PLAYLIST_DUPLICATE', 'error.VALIDATION_ERROR'];
  return new PlaylistService({
    http: { get: ask, post: ask, put: ask, delete: ask },
    texts: { t: (key: string) => key, exists: (key: string) => known.includes(key) } as never,
    checkXtreamAccount: () => Promise.reject(new Error('not asked')),
    onAdded() {},
  });
}

const details = { errorDetails: { userMessage: 'Wrong port' } };
it.each<[string, number, unknown, string]>([
  ['a known code', 409, { code: 'PLAYLIST_DUPLICATE', message: 'Twice' }, 'error.PLAYLIST_DUPLICATE'],
  ['a code that nobody translated', 409, { code: 'PLAYLIST_NEW', message: 'Twice' }, 'Twice'],
  ['the most exact words', 400, { data: details, errors: ['a'], message: 'b' }, 'Wrong port'],
  ['a list of words', 400, { errors: ['One', 'Two'], message: 'b' }, 'One, Two'],
  ['words that begin with a code', 400, { message: 'VALIDATION_ERROR: url' }, 'error.VALIDATION_ERROR'],
  ['words that only look like it', 400, { message: 'URL is empty' }, 'URL is empty'],
  ['no words', 502, '<html>', 'errors.addError'],
  ['a lost session', 401, {}, 'errors.sessionExpired'],
  ['success without a playlist', 201, { success: true, data: {} }, 'errors.invalidFormat'],
])('tells %s', async (_, status, body, error) => {
  const service = open({ status, body });
  const result = await service.addPlaylist({ name: 'A', type: 'm3u', url: 'tv.example' });
  expect(result).toMatchObject({ success: false, error });
});

it('counts a playlist as deleted that is already gone, and as lost what got no answer', async () => {
  expect(await open({ status: 404, body: {} }).deletePlaylist('a/b')).toMatchObject({ success: true });
  const lost = {
    success: false,
    error: 'errors.timeoutError',
    errorCode: 'REQUEST_TIMEOUT',
    networkError: 'timeout',
  };
  expect(await open(new Failure('timeout')).deletePlaylist('a')).toEqual(lost);
});

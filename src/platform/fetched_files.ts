import { Failure, type FilePath } from './contract.ts';
import type { Files } from './platform.ts';

/** Reads whole files by plain HTTP, which brings long ones five times faster than the door. */
export function withFetchedFiles(files: Files): Files {
  return {
    ...files,
    async read(path) {
      return new Uint8Array(await orClosed((await fetchFile(path)).arrayBuffer()));
    },
    async open(path, from = 0) {
      if (from > 0) return files.open(path, from);
      const [facts, { body }] = await Promise.all([files.facts(path), fetchFile(path)]);
      if (!facts || !body) throw new Failure('unavailable', 'no such file');
      return { ...facts, body };
    },
  };
}

async function fetchFile(path: FilePath) {
  const address = `/files/${path.split('/').map(encodeURIComponent).join('/')}`;
  // The file itself is as near as the browser's cache, which would only keep a second copy.
  const answer = await orClosed(fetch(address, { cache: 'no-store' }));
  if (answer.ok) return answer;
  await answer.body?.cancel();
  throw new Failure('unavailable', 'no such file');
}

/** Whatever breaks on the way to our own host means that it is gone. */
function orClosed<Answer>(answer: Promise<Answer>) {
  return answer.catch(() => {
    throw new Failure('closed');
  });
}

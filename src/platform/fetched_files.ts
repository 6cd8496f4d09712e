import { Failure, type FilePath } from './contract.ts';
import { whenHostIsKnown } from './known_host.ts';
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
      if (!facts || !body) throw new Failure('no-file');
      return { ...facts, body };
    },
  };
}

async function fetchFile(path: FilePath) {
  await whenHostIsKnown();
  const address = `/files/${path.split('/').map(encodeURIComponent).join('/')}`;
  // The file is local already, so the browser's cache would only hold a second copy.
  const answer = await orClosed(fetch(address, { cache: 'no-store' }));
  if (answer.status === 200) return answer;
  await answer.body?.cancel();
  throw new Failure('no-file');
}

/** Any network error on the way to our own host means that the host is gone. */
function orClosed<Answer>(answer: Promise<Answer>) {
  return answer.catch(() => {
    throw new Failure('closed');
  });
}

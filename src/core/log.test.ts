import { afterEach, expect, it } from 'vitest';
import { createLog, setLogSink } from './log.ts';

afterEach(() => setLogSink(null));

it('names who speaks and hides what addresses carry', () => {
  const lines: string[] = [];
  const log = createLog('Xtream');
  log('nobody listens yet');
  setLogSink((line) => lines.push(line));
  log('refused:', 'http://tv.example/get.php?username=anna&password=s3cret');
  expect(lines).toEqual([expect.stringMatching(/ \[Xtream\] refused: http:\/\/tv\.example\/get\.php$/)]);
});

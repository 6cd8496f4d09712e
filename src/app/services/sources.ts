import { createSourceWork, type SourceWork } from '../../sources/source_work.ts';
import { StreamHeaders } from '../../sources/streams/stream_headers.ts';
import { XtreamClient } from '../../sources/xtream/xtream_client.ts';
import type { Builders } from '../services.ts';

interface SourceServices {
  readonly sourceWork: SourceWork;
  readonly streamHeaders: StreamHeaders;
  readonly xtream: XtreamClient;
}
declare module '../services.ts' {
  interface Services extends SourceServices {}
}

export default {
  sourceWork: ({ platform }) => createSourceWork(platform),
  streamHeaders: () => new StreamHeaders(),
  xtream: ({ platform, sourceWork }) => new XtreamClient({ platform, work: sourceWork }),
} satisfies Builders<SourceServices>;

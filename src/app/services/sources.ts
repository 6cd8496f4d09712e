import { StalkerPortalClient } from '../../sources/portal/stalker_portal_client.ts';
import { createSourceWork, type SourceWork } from '../../sources/source_work.ts';
import { StreamHeaders } from '../../sources/streams/stream_headers.ts';
import { XtreamClient } from '../../sources/xtream/xtream_client.ts';
import type { Builders } from '../services.ts';

interface SourceServices {
  readonly sourceWork: SourceWork;
  readonly streamHeaders: StreamHeaders;
  readonly xtream: XtreamClient;
  readonly portal: StalkerPortalClient;
}
declare module '../services.ts' {
  interface Services extends SourceServices {}
}

export default {
  sourceWork: ({ platform }) => createSourceWork(platform),
  streamHeaders: () => new StreamHeaders(),
  xtream: ({ platform, sourceWork }) => new XtreamClient({ platform, work: sourceWork }),
  portal: ({ platform, sourceWork, streamHeaders }) =>
    new StalkerPortalClient({ platform, work: sourceWork, streamHeaders }),
} satisfies Builders<SourceServices>;

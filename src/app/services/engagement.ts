import { FeedbackService } from '#features/engagement';
import type { Builders } from '../services.ts';

interface FeedbackServices {
  readonly feedback: FeedbackService;
}
declare module '../services.ts' {
  interface Services extends FeedbackServices {}
}

export default {
  feedback: ({ http, session, device, texts, playlists }) =>
    new FeedbackService({ http, session, device, language: () => texts.language, playlists }),
} satisfies Builders<FeedbackServices>;

import type { DateTime, Maybe } from './contract.ts';

/** What the field `payload` of the form holds, as JSON. */
export interface Feedback {
  source: 'settings' | 'tv_settings' | 'onboarding' | 'tv_onboarding' | 'add_playlist' | 'account_deletion';
  kind: 'bug' | 'idea' | 'question' | 'other' | 'add_failed' | 'exit';
  reasons: string[];
  message?: Maybe<string>;
  wantsReply: boolean;
  context: object;
  handoffCode?: Maybe<string>;
}

export interface FeedbackCalls {
  /** The only call that is sent as a form (multipart), with up to three pictures named `attachments`. */
  'POST /feedback': { data: { id?: string }; status: 201 };
  /**
   * A television shows the code for a phone to go on. `url` leads there to `korvello://feedback?code=CODE`.
   */
  'POST /feedback/handoff': {
    body: { source: Feedback['source']; context: object };
    data: { code: string; url: string; expiresAt?: Maybe<DateTime> };
    status: 201;
  };
}

import type { SessionStore } from '#core/auth/session_store.ts';
import type { DeviceRecord } from '#core/device_facts.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { readMembers } from '#core/net/response_envelope.ts';

export interface Feedback {
  source: 'settings' | 'tv_settings' | 'add_playlist' | 'onboarding' | 'tv_onboarding' | 'account_deletion';
  kind: 'bug' | 'idea' | 'question' | 'other' | 'add_failed' | 'exit';
  reasons?: readonly string[];
  message?: string;
  wantsReply?: boolean;
  /** From `deviceContext`. */
  context: Record<string, unknown>;
  /** Joins this feedback to the one that a television began. */
  handoffCode?: string | undefined;
  /** PNG pictures. */
  attachments?: readonly Blob[];
}
export interface FeedbackHandoff {
  /** Leads a phone to the feedback form. */
  url: string;
}
export type FeedbackSendResult = 'sent' | 'rateLimited' | 'invalid' | 'failed';

export interface FeedbackServiceOptions {
  http: Pick<BackendClient, 'post'>;
  session: Pick<SessionStore, 'hasSession'>;
  device: DeviceRecord;
  language: () => string;
  playlists: { readonly playlists: readonly { readonly type: string | null }[] };
}

export const MOST_ATTACHMENTS = 3;
const SEND_MS = 45_000;
const HANDOFF_MS = 15_000;
const RESULTS: Readonly<Record<number, FeedbackSendResult>> = {
  201: 'sent',
  400: 'invalid',
  429: 'rateLimited',
};
const log = createLog('Feedback');

/** Sends the viewer's feedback together with facts about the device. */
export class FeedbackService {
  readonly #options: FeedbackServiceOptions;

  constructor(options: FeedbackServiceOptions) {
    this.#options = options;
  }

  /** Never fails. */
  async sendFeedback(feedback: Feedback): Promise<FeedbackSendResult> {
    const {
      source,
      kind,
      reasons = [],
      message,
      wantsReply = false,
      context,
      handoffCode,
      attachments = [],
    } = feedback;
    const { http, session } = this.#options;
    if (!session.hasSession()) return 'failed';
    const text = message?.trim();
    const form = new FormData();
    form.set(
      'payload',
      JSON.stringify({
        source,
        kind,
        reasons,
        ...(text && { message: text }),
        wantsReply,
        context,
        handoffCode,
      }),
    );
    for (const [index, picture] of attachments.slice(0, MOST_ATTACHMENTS).entries())
      form.append(
        'attachments',
        picture.slice(0, picture.size, 'application/octet-stream'),
        `capture-${index + 1}.png`,
      );
    // Encoded to bytes, because a stream could not be sent again after a refused token.
    const encoded = new Response(form);
    const headers = { 'Content-Type': encoded.headers.get('Content-Type')! };
    try {
      const body = new Uint8Array(await encoded.arrayBuffer());
      const { status } = await http.post('/feedback', body, { headers, timeoutMs: SEND_MS });
      return RESULTS[status] ?? 'failed';
    } catch (error) {
      log('not sent:', error);
      return 'failed';
    }
  }

  /** Returns null when it fails. */
  async createFeedbackHandoff(
    request: Pick<Feedback, 'source' | 'context'>,
  ): Promise<FeedbackHandoff | null> {
    const { http, session } = this.#options;
    if (!session.hasSession()) return null;
    try {
      const response = await http.post('/feedback/handoff', request, { timeoutMs: HANDOFF_MS });
      const { code, url } = readMembers(response);
      return response.status === 201 && code && url ? { url: String(url) } : null;
    } catch (error) {
      log('no QR code:', error);
      return null;
    }
  }

  /** Describes the device and its playlist, without anything that identifies the owner. */
  deviceContext(extra: object = {}): Record<string, unknown> {
    const { device, language, playlists } = this.#options;
    const context = {
      device: device.deviceName,
      os: 'android',
      osVersion: device.osVersion,
      tier: device.performanceTier,
      tv: device.isTvDevice,
      language: language(),
      playlistCount: playlists.playlists.length,
      playlistTypes: [...new Set(playlists.playlists.map(({ type }) => type ?? 'unknown'))],
      ...extra,
    };
    return Object.fromEntries(
      Object.entries(context).filter(([, value]) => value !== null && value !== undefined),
    );
  }
}

/** The key of the text that tells the viewer what became of their feedback. */
export function feedbackResultMessage(result: FeedbackSendResult, wantsReply = false) {
  if (result === 'sent') return wantsReply ? 'feedback.sentReply' : 'feedback.sent';
  return result === 'rateLimited' ? 'feedback.rateLimited' : 'feedback.error';
}

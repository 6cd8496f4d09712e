import type { SupabaseService } from '#core/auth/supabase_service.ts';
import type { DeviceRecord } from '#core/device_facts.ts';
import { createLog } from '#core/log.ts';
import type { AuthHttpClient } from '#core/net/auth_http_client.ts';

export interface Feedback {
  source: 'settings' | 'add_playlist' | 'onboarding' | 'account_deletion';
  kind: 'bug' | 'idea' | 'question' | 'other' | 'add_failed' | 'exit';
  reasons?: readonly string[];
  message?: string;
  wantsReply?: boolean;
  /** From `deviceContext`. */
  context: Record<string, unknown>;
}
export type FeedbackSendResult = 'sent' | 'rateLimited' | 'invalid' | 'failed';

export interface FeedbackServiceOptions {
  http: Pick<AuthHttpClient, 'postAuthorized'>;
  session: Pick<SupabaseService, 'hasSession'>;
  device: DeviceRecord;
  language: () => string;
  playlists: { readonly playlists: readonly { readonly type: string | null }[] };
}

const SEND_MS = 45_000;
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
  async sendFeedback({ source, kind, reasons = [], message, wantsReply = false, context }: Feedback) {
    const { http, session } = this.#options;
    if (!session.hasSession()) return 'failed';
    const text = message?.trim();
    const form = new FormData();
    form.set(
      'payload',
      JSON.stringify({ source, kind, reasons, ...(text && { message: text }), wantsReply, context }),
    );
    const encoded = new Response(form);
    const headers = { 'Content-Type': encoded.headers.get('Content-Type')! };
    try {
      const body = new Uint8Array(await encoded.arrayBuffer());
      const { status } = await http.postAuthorized('/feedback', body, { headers, timeoutMs: SEND_MS });
      return RESULTS[status] ?? 'failed';
    } catch (error) {
      log('envoi échoué:', error);
      return 'failed';
    }
  }

  /** Describes the device and its playlist, without anything that identifies the owner. */
  deviceContext(): Record<string, unknown> {
    const { device, language, playlists } = this.#options;
    return {
      ...(device.deviceName && { device: device.deviceName }),
      os: 'android',
      osVersion: device.osVersion,
      tier: device.performanceTier,
      tv: device.isTvDevice,
      language: language(),
      playlistCount: playlists.playlists.length,
      playlistTypes: [...new Set(playlists.playlists.map(({ type }) => type ?? 'unknown'))],
    };
  }
}

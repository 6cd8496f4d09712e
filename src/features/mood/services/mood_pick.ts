import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { BackendRefusal, readEnvelope, readMembers } from '#core/net/response_envelope.ts';
import { type ArtworkUrls, type BackendTitle, parseBackendTitles } from '#features/metadata';
import { describeQuiz, type MoodQuiz } from './mood_quiz.ts';

export interface MoodRequest {
  /** A mood's id, or "free_text" for a typed wish. */
  readonly mood: string;
  /** The wish or the mood's label, as the header shows it. */
  readonly displayText: string;
  readonly prompt?: string | undefined;
  readonly quiz?: MoodQuiz | undefined;
  /** Each from 0 to 1. */
  readonly intensity: number;
  readonly humor: number;
  readonly complexity: number;
}

const TIMEOUT_MS = 30_000;
const USUAL_WAIT_SECONDS = 60;

export const freeTextRequest = (wish: string): MoodRequest => ({
  mood: 'free_text',
  displayText: wish,
  prompt: wish,
  intensity: 0.5,
  humor: 0.5,
  complexity: 0.5,
});

export class RateLimited extends BackendRefusal {
  constructor(readonly retryAfter: number) {
    super(429, 'RATE_LIMITED', null, null);
  }
}

export interface MoodAnswer {
  readonly picks: readonly BackendTitle[];
  /** The playlist does not say which titles fit, so these are only its best ones. */
  readonly isUnsorted: boolean;
}

export async function getMoodPick(
  { http, artworkUrls }: { http: Pick<BackendClient, 'get'>; artworkUrls: ArtworkUrls },
  request: MoodRequest,
  reroll: boolean,
): Promise<MoodAnswer> {
  const prompt = [request.prompt?.trim(), describeQuiz(request.quiz ?? {})].filter(Boolean).join(', ');
  const path = pathTo('/explorer/mood-pick', {
    mood: request.mood,
    intensity: request.intensity.toFixed(1),
    humor: request.humor.toFixed(1),
    complexity: request.complexity.toFixed(1),
    reroll: reroll ? 'true' : null,
    prompt,
  });
  const response = await http.get(path, { timeoutMs: TIMEOUT_MS });
  if (response.status === 429) {
    const { retryAfter } = readEnvelope(response);
    throw new RateLimited(
      Number.isSafeInteger(retryAfter) && Number(retryAfter) >= 0 ? Number(retryAfter) : USUAL_WAIT_SECONDS,
    );
  }
  const { items, isUnsorted } = readMembers(response);
  return { picks: parseBackendTitles(items, artworkUrls), isUnsorted: isUnsorted === true };
}

import { ignoreExpectedFailure } from '#core/services/failure.ts';

type Find<Found> = () => Promise<Found | null> | undefined;

/** Turns a failed search for a stream's address, or an empty result, into null. */
export async function findOrNull<Found>(find: Find<Found>) {
  try {
    return (await find()) || null;
  } catch (error) {
    ignoreExpectedFailure(error);
    return null;
  }
}

/**
 * How channels and films are reopened: with a fresh address, because a portal's links expire, else with
 * the old one. While the provider is away, opening the old one shows the cause, and the player tries again
 * once the provider is back.
 */
export const freshAddress = async <Found, Old extends Found | null>(find: Find<Found>, old: Old) =>
  (await findOrNull(find)) ?? old;

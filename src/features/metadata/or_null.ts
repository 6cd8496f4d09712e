import { ignoreExpectedFailure } from '#core/services/failure.ts';

/** For `.catch(orNull)`: an expected failure gives null, and a bug is reported first. */
export const orNull = (error: unknown) => ignoreExpectedFailure(error) ?? null;

/*
 * Works out where recap, intro and credits of an episode lie from its runtime and number.
 */
import { titleById } from '../../world.ts';
import { playlistFor } from '../playlists.ts';
import { answer, queryOf, routes } from '../routes.ts';

/** Intros and credits are only known for the demo provider's episodes. Other playlists get no segments. */
export function introSegmentRoutes(demoAddress: string) {
  return routes().get('/intro-segments', (context) => {
    const { tmdbId, season, episode } = queryOf(context);
    const title = playlistFor(context)?.url.startsWith(demoAddress) ? titleById('tv', Number(tmdbId)) : null;
    const number = Number(episode);
    // Missing or unreadable numbers fail these comparisons, and an unknown season has 0 episodes.
    if (!title || !(number >= 1 && number <= (title.seasons[Number(season) - 1] ?? 0)))
      return answer(context, { segments: {} });
    // A runtime of 50 minutes is 3000 s, which puts the credits at 2950 to 2995. A first episode
    // has no recap, so its intro starts at 0.
    const seconds = title.runtimeMinutes * 60;
    const hasRecap = number > 1;
    return answer(context, {
      segments: {
        ...(hasRecap && { recap: { startSec: 0, endSec: 20 } }),
        intro: hasRecap ? { startSec: 30, endSec: 75 } : { startSec: 0, endSec: 45 },
        outro: { startSec: seconds - 50, endSec: seconds - 5 },
      },
    });
  });
}

import { SubtitlesAccountPage } from '#features/player';
import type { Places } from '../places.ts';

export default { settings: { openSubtitles: { Page: SubtitlesAccountPage } } } satisfies Places;

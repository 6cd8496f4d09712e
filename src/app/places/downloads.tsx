import { DownloadSettingsPage } from '#features/settings';
import type { Places } from '../places.ts';

export default { settings: { downloads: { Page: DownloadSettingsPage } } } satisfies Places;

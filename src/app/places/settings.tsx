import { LanguageScreen, TvPlaybackPanel } from '#features/settings';
import type { Places } from '../places.ts';

export default {
  settings: { language: { Page: LanguageScreen } },
  tvSettings: { playback: { Panel: TvPlaybackPanel } },
  links: {
    'settings/language': {
      open(_, { destinations }) {
        destinations.open('languageSettings');
      },
    },
  },
} satisfies Places;

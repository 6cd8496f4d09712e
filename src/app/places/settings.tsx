import {
  LanguageScreen,
  showCountrySelector,
  TvPlaybackPanel,
  useCountryName,
} from '../../features/settings/index.ts';
import type { Places } from '../places.ts';

export default {
  settings: {
    language: { Page: LanguageScreen },
    tvCountry: { open: showCountrySelector, useValue: useCountryName },
  },
  tvSettings: { playback: { Panel: TvPlaybackPanel } },
  links: {
    'settings/language': {
      open(_, { destinations }) {
        destinations.open('languageSettings');
      },
    },
  },
} satisfies Places;

import { LanguageScreen } from '../../features/settings/index.ts';
import type { Places } from '../places.ts';

export default {
  settings: { language: { Page: LanguageScreen } },
  links: {
    'settings/language': {
      open(_, { destinations }) {
        destinations.open('languageSettings');
      },
    },
  },
} satisfies Places;

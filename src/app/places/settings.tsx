import { LegalPage, openLegalDocument } from '#features/accounts';
import {
  AboutPanel,
  AutoRefreshScreen,
  ClearHistoryScreen,
  CommunityPage,
  HiddenCategoriesScreen,
  LanguageScreen,
  PushPreferencesScreen,
  StreamQualityScreen,
  TvCategoriesPanel,
  TvCountryScreen,
  TvHelpPanel,
  TvPlaybackPanel,
  UserAgentScreen,
} from '#features/settings';
import { useScreen } from '#kit/screen_context.ts';
import type { Places } from '../places.ts';
import { useServices } from '../services.ts';

export default {
  settings: {
    notifications: { Page: PushPreferencesScreen },
    language: { Page: LanguageScreen },
    tvCountry: { Page: TvCountryScreen },
    videoQuality: { Page: StreamQualityScreen },
    hiddenCategories: { Page: HiddenCategoriesScreen },
    clearHistory: { Page: ClearHistoryScreen },
    userAgent: { Page: UserAgentScreen },
    autoRefresh: { Page: AutoRefreshScreen },
    community: { Page: CommunityPage },
    legal: { Page: LegalPage },
    about: { Page: AboutPanel },
  },
  tvSettings: {
    playback: { Panel: TvPlaybackPanel },
    categories: { Panel: TvCategoriesPanel },
    help: { Panel: TvHelpSection },
  },
  links: {
    'settings/language': {
      open(_, { destinations }) {
        destinations.open('languageSettings');
      },
    },
  },
} satisfies Places;

function TvHelpSection() {
  const screen = useScreen();
  const services = useServices();
  return <TvHelpPanel onShowPrivacyText={() => void openLegalDocument(screen, services, 'privacy')} />;
}

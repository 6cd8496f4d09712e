/*
 * Lists the ways to give feedback, get in touch and see what is planned. Rows that lead out of the
 * application share `openExternalLink`, which hands an address to the platform. Feedback, feature
 * support and the roadmap are opened on the current screen instead and need no address, so these
 * three rows are present in every setup.
 */
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { openFeedbackScreen } from '#features/engagement';
import { showFeatureSupportSheet } from '#features/playlists';
import { OptionRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useSettings } from '../../settings_services.ts';
import { RoadmapSheet } from './roadmap_sheet.tsx';

/** The outside addresses are settings of the host; a row whose address is not set is left out. */
export function CommunityPage() {
  const { t } = useTranslation();
  const screen = useScreen();
  const { platform, environment } = useSettings();
  // An empty string hides a row just as a missing value does. The checks below also narrow these
  // constants to strings inside the `onPress` functions.
  const { storeUrl, communityUrl, supportEmail, webSiteUrl } = environment;
  // Expects a complete address with its scheme, which is why the email row puts `mailto:` in
  // front. The click does not wait for the result, so the failure has to be handled here;
  // otherwise an expected one would end as an unhandled rejection.
  const openExternalLink = (address: string) =>
    void platform.device.openOutside(address).catch(ignoreExpectedFailure);
  return (
    <RowPage>
      <RowGroup>
        <OptionRow
          icon="feedback"
          iconColour="#6366f1"
          label={t('feedback.menuTitle')}
          detail={t('feedback.menuSubtitle')}
          chevron
          onPress={() => void openFeedbackScreen(screen)}
        />
        {storeUrl && (
          <OptionRow
            icon="rate"
            iconColour="#f59e0b"
            label={t('community.rateApp')}
            detail={t('community.rateAppSubtitle')}
            chevron
            onPress={() => openExternalLink(storeUrl)}
          />
        )}
        {communityUrl && (
          <OptionRow
            icon="chat"
            iconColour="#5865f2"
            label={t('community.discord')}
            detail={t('community.discordSubtitle')}
            value={t('community.recommended')}
            chevron
            onPress={() => openExternalLink(communityUrl)}
          />
        )}
        {supportEmail && (
          <OptionRow
            icon="email"
            iconColour="#8b5cf6"
            label={t('community.email')}
            detail={supportEmail}
            chevron
            onPress={() => openExternalLink(`mailto:${supportEmail}`)}
          />
        )}
        {webSiteUrl && (
          <OptionRow
            icon="website"
            iconColour="#22c55e"
            label={t('community.website')}
            detail={webSiteUrl.replace(/^\w+:\/\/|\/.*/g, '')}
            chevron
            onPress={() => openExternalLink(webSiteUrl)}
          />
        )}
        <OptionRow
          icon="featureSupport"
          iconColour="#3b82f6"
          label={t('featureSupport.title')}
          detail={t('featureSupport.subtitle')}
          chevron
          onPress={() => void showFeatureSupportSheet(screen)}
        />
        <OptionRow
          icon="roadmap"
          iconColour="#f59e0b"
          label={t('community.roadmap')}
          detail={t('community.roadmapSubtitle')}
          chevron
          onPress={() =>
            void showAdaptiveSheet(screen, <RoadmapSheet />, { heightFactor: 0.85, maxWidth: 560 })
          }
        />
      </RowGroup>
    </RowPage>
  );
}

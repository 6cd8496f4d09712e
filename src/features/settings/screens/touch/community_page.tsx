import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { openFeedbackScreen } from '#features/engagement';
import { showFeatureSupportSheet } from '#features/playlists';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useSettings } from '../../settings_services.ts';
import { CommunityLinkRow } from './link_row.tsx';
import { RoadmapSheet } from './roadmap_sheet.tsx';

/** The outside addresses are settings of the host; a row whose address is not set is left out. */
export function CommunityPage() {
  const { t } = useTranslation();
  const screen = useScreen();
  const { platform, environment } = useSettings();
  const { storeUrl, communityUrl, supportEmail, webSiteUrl } = environment;
  const openExternalLink = (address: string) =>
    void platform.device.openOutside(address).catch(ignoreExpectedFailure);
  return (
    <div>
      <CommunityLinkRow
        icon="feedback"
        accent="#6366f1"
        title={t('feedback.menuTitle')}
        detail={t('feedback.menuSubtitle')}
        onTap={() => void openFeedbackScreen(screen)}
      />
      {storeUrl && (
        <CommunityLinkRow
          icon="rate"
          accent="#f59e0b"
          title={t('community.rateApp')}
          detail={t('community.rateAppSubtitle')}
          onTap={() => openExternalLink(storeUrl)}
        />
      )}
      {communityUrl && (
        <CommunityLinkRow
          icon="chat"
          accent="#5865f2"
          title={t('community.discord')}
          detail={t('community.discordSubtitle')}
          badge={t('community.recommended')}
          onTap={() => openExternalLink(communityUrl)}
        />
      )}
      {supportEmail && (
        <CommunityLinkRow
          icon="email"
          accent="#8b5cf6"
          title={t('community.email')}
          detail={supportEmail}
          onTap={() => openExternalLink(`mailto:${supportEmail}`)}
        />
      )}
      {webSiteUrl && (
        <CommunityLinkRow
          icon="website"
          accent="#22c55e"
          title={t('community.website')}
          detail={webSiteUrl.replace(/^\w+:\/\/|\/.*/g, '')}
          onTap={() => openExternalLink(webSiteUrl)}
        />
      )}
      <CommunityLinkRow
        icon="featureSupport"
        accent="#3b82f6"
        title={t('featureSupport.title')}
        detail={t('featureSupport.subtitle')}
        onTap={() => void showFeatureSupportSheet(screen)}
      />
      <CommunityLinkRow
        icon="roadmap"
        accent="#f59e0b"
        title={t('community.roadmap')}
        detail={t('community.roadmapSubtitle')}
        onTap={() => void showAdaptiveSheet(screen, <RoadmapSheet />, { heightFactor: 0.85, maxWidth: 560 })}
      />
    </div>
  );
}

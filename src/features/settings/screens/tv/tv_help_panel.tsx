import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { openTvFeedback } from '#features/engagement';
import { usePlaylists } from '#features/playlists';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { useKit } from '#kit/kit_services.ts';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { showTvQrDialog, type TvQrLink } from '#kit/tv_dialogs/tv_dialogs.tsx';
import { TvOptionRow } from '#kit/tv_dialogs/tv_rows.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { formatCacheSize } from '../../services/formats.ts';
import { useSettings } from '../../settings_services.ts';
import styles from './tv_help_panel.module.css';

const CLEARED_SHOWN_MS = 3000;
const REFRESH_LABELS = {
  idle: 'tvV2.settings.help.refresh',
  refreshing: 'settings.tv.maintenance.refreshingCatalogs',
  done: 'settings.tv.maintenance.catalogsRefreshed',
} as const;

interface HelpRow {
  label: string;
  value: string | undefined;
  run: () => unknown;
}

export function TvHelpPanel({
  onShowPrivacyText,
}: {
  /** Used when there is no web site for a QR code to point at. */
  onShowPrivacyText: () => void;
}) {
  const { t } = useTranslation();
  const [version, build = ''] = useKit().device.appVersionString?.split('+') ?? [];
  const rows = [useFeedbackRow(), ...useLinkRows(onShowPrivacyText), useRefreshRow(), useCacheRow()];
  return (
    <div className={styles.panel}>
      <h2>{t('tvV2.settings.section.help')}</h2>
      <TvFocusList section={0} itemCount={rows.length} axis="vertical" className={styles.rows}>
        {(nodeAt) =>
          rows.map(({ label, value, run }, index) => (
            <TvOptionRow
              key={index}
              label={label}
              value={value}
              height={60}
              fontSize={17}
              focusNode={nodeAt(index)}
              onActivate={() => void run()}
            />
          ))
        }
      </TvFocusList>
      {version && <p>{t('tvV2.settings.help.version', { version, build })}</p>}
    </div>
  );
}

function useFeedbackRow(): HelpRow {
  const { t } = useTranslation();
  const screen = useScreen();
  return {
    label: t('feedback.menuTitle'),
    value: t('tvV2.settings.help.feedbackSub'),
    run: () => openTvFeedback(screen),
  };
}

function useLinkRows(onShowPrivacyText: () => void): HelpRow[] {
  const { t } = useTranslation();
  const screen = useScreen();
  const { communityUrl, supportEmail, webSiteUrl } = useSettings().environment;
  const caption = t('tvV2.settings.help.scanToOpen');
  const qrRow = (label: string, links: TvQrLink[]): HelpRow => ({
    label,
    value: t('tvV2.settings.help.qr'),
    run: () => showTvQrDialog(screen, { title: label, links }),
  });

  const community: TvQrLink[] = [];
  if (communityUrl) community.push({ label: t('settings.tv.about.discord'), link: communityUrl, caption });
  if (supportEmail)
    community.push({
      label: t('settings.tv.about.contact'),
      link: `mailto:${supportEmail}`,
      caption: t('tvV2.settings.help.scanToMail'),
    });
  const privacy = webSiteUrl
    ? qrRow(t('paywall.privacy'), [
        {
          label: t('settings.value.privacyPolicy'),
          link: `${webSiteUrl.replace(/\/+$/, '')}/privacy`,
          caption,
        },
      ])
    : { label: t('paywall.privacy'), value: undefined, run: onShowPrivacyText };
  return community.length > 0 ? [qrRow(t('tvV2.settings.help.community'), community), privacy] : [privacy];
}

function useRefreshRow(): HelpRow {
  const { t } = useTranslation();
  const screen = useScreen();
  const { catalogueRefresh } = usePlaylists();
  const state = useNotifier(catalogueRefresh, (refresh) => refresh.state);
  return {
    label: t(REFRESH_LABELS[state]),
    value: t('tvV2.settings.help.refreshSub'),
    async run() {
      if (state !== 'refreshing' && !(await catalogueRefresh.refreshCatalogueNow()))
        showErrorToast(screen, t('errors.connectionRetry'));
    },
  };
}

function useCacheRow(): HelpRow {
  const { t } = useTranslation();
  const screen = useScreen();
  const { catalogueFolder } = useSettings();
  const { catalogueRefresh } = usePlaylists();
  const refreshState = useNotifier(catalogueRefresh, (refresh) => refresh.state);
  const [bytes, setBytes] = useState<number>();
  const [isCleared, setIsCleared] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: refreshing and clearing change the size
  useEffect(() => {
    void catalogueFolder.computeCatalogCacheSize().then(setBytes, () => setBytes((last) => last ?? 0));
  }, [catalogueFolder, refreshState, isCleared]);
  useEffect(() => {
    if (!isCleared) return;
    const timer = setTimeout(() => setIsCleared(false), CLEARED_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [isCleared]);
  return {
    label: t(isCleared ? 'settings.tv.maintenance.cacheCleared' : 'settings.tv.maintenance.clearCache'),
    value: bytes === undefined ? undefined : formatCacheSize(t, bytes),
    async run() {
      if (refreshState === 'refreshing') return;
      if (await catalogueRefresh.renewCache()) setIsCleared(true);
      else showErrorToast(screen, t('errors.connectionRetry'));
    },
  };
}

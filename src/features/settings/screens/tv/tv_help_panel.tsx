/*
 * Builds the television's help list: feedback, QR codes for contact and privacy, a refresh and a
 * cache renewal, followed by the film key hint, attribution and version. Each row comes from its
 * own hook as plain data with a run function, and the panel draws them all alike. The cache row is
 * the one with state of its own, which ties its size and its passing confirmation to the refresh
 * store.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { openTvFeedback } from '#features/engagement';
import { usePlaylists, useRefreshButton } from '#features/playlists';
import { useKit } from '#kit/kit_services.ts';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useFormats } from '#kit/theme/formats.ts';
import { showTvQrDialog, type TvQrLink } from '#kit/tv_dialogs/tv_dialogs.tsx';
import { TvOptionRow, TvRowList } from '#kit/tv_dialogs/tv_rows.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useSettings } from '../../settings_services.ts';
import styles from './tv_help_panel.module.css';

/**
 * How long the cache row keeps its confirmation.
 */
const CLEARED_SHOWN_MS = 3000;

interface HelpRow {
  label: string;
  /**
   * False is allowed so that a row can write a condition && text.
   */
  detail?: string | false;
  value?: string | undefined;
  run: () => unknown;
}

export function TvHelpPanel({
  onShowPrivacyText,
}: {
  /** Used when there is no web site for a QR code to point at. */
  onShowPrivacyText: () => void;
}) {
  const { t } = useTranslation();
  // '2.4.1+87' gives version 2.4.1 and build 87. Without a plus the build is empty, and without
  // any version string the version line is left out.
  const [version, build = ''] = useKit().device.appVersionString?.split('+') ?? [];
  const filmKeyHint = useNotifier(usePlaylists().playlists, (playlists) => playlists.filmKeyHint);
  // These are hooks, so they must run in the same order on each render; leave rows out inside a
  // hook, not by calling it conditionally. Labels serve as React keys and must differ.
  const rows = [useFeedbackRow(), ...useLinkRows(onShowPrivacyText), useRefreshRow(), useCacheRow()];
  return (
    <>
      <TvRowList>
        {rows.map(({ run, ...row }) => (
          <TvOptionRow key={row.label} {...row} onActivate={() => void run()} />
        ))}
      </TvRowList>
      {filmKeyHint && <p className={styles.version}>{t(`common.${filmKeyHint}`)}</p>}
      <p className={styles.version}>{t('common.tmdbAttribution')}</p>
      {version && <p className={styles.version}>{t('tvV2.settings.help.version', { version, build })}</p>}
    </>
  );
}

function useFeedbackRow(): HelpRow {
  const { t } = useTranslation();
  const screen = useScreen();
  return {
    label: t('feedback.menuTitle'),
    detail: t('tvV2.settings.help.feedbackSub'),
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
    detail: t('tvV2.settings.help.qr'),
    run: () => showTvQrDialog(screen, { title: label, links }),
  });

  // Holds zero, one or two codes, depending on which addresses the environment sets. They share
  // one dialog, and with none the community row is dropped altogether.
  const community: TvQrLink[] = [];
  if (communityUrl) community.push({ label: t('community.discord'), link: communityUrl, caption });
  if (supportEmail)
    community.push({
      label: t('community.email'),
      link: `mailto:${supportEmail}`,
      caption: t('tvV2.settings.help.scanToMail'),
    });
  // Trailing slashes are removed from the site address, so that exactly one stands before privacy.
  // Without a site the row opens the text in the app instead.
  const privacy = webSiteUrl
    ? qrRow(t('legal.privacyPolicy'), [
        {
          label: t('legal.privacyPolicy'),
          link: `${webSiteUrl.replace(/\/+$/, '')}/privacy`,
          caption,
        },
      ])
    : { label: t('legal.privacyPolicy'), run: onShowPrivacyText };
  return community.length > 0 ? [qrRow(t('tvV2.settings.help.community'), community), privacy] : [privacy];
}

function useRefreshRow(): HelpRow {
  const { t } = useTranslation();
  const { label, refresh } = useRefreshButton();
  return { label, detail: t('tvV2.settings.help.refreshSub'), run: refresh };
}

function useCacheRow(): HelpRow {
  const { t } = useTranslation();
  const { formatSize } = useFormats();
  const screen = useScreen();
  const { catalogueFolder } = useSettings();
  const { catalogueRefresh } = usePlaylists();
  const refreshState = useNotifier(catalogueRefresh, (refresh) => refresh.state);
  const [bytes, setBytes] = useState<number>();
  const [isCleared, setIsCleared] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: refreshing and clearing change the size
  useEffect(() => {
    // A failed measurement keeps the last known size, or shows 0 if there was none. Until the
    // first answer the size is undefined and the row has no value.
    void catalogueFolder.computeCatalogueCacheSize().then(setBytes, () => setBytes((last) => last ?? 0));
  }, [catalogueFolder, refreshState, isCleared]);
  useEffect(() => {
    if (!isCleared) return;
    // Clearing the flag ends the confirmation and also triggers another measurement. The cleanup
    // stops the timer if the panel closes first.
    const timer = setTimeout(() => setIsCleared(false), CLEARED_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [isCleared]);
  return {
    label: t('maintenance.regenerateCache'),
    detail: isCleared && t('settings.autoRefresh.refreshDone'),
    value: bytes === undefined ? undefined : formatSize(bytes),
    async run() {
      // A press during a refresh is ignored, so a renewal is not started on top of it.
      if (refreshState === 'refreshing') return;
      // Success sets the flag that shows the confirmation; otherwise the store's failureKey, read
      // after the attempt, names the text of the toast.
      if (await catalogueRefresh.renewCache()) setIsCleared(true);
      else showErrorToast(screen, t(catalogueRefresh.failureKey));
    },
  };
}

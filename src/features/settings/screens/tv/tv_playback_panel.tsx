/*
 * Lists the television's playback settings, where most rows step to the next value on activation.
 * The cycling rows read the current value from a store, pass the following one to its setter and
 * redraw when the store notifies, so the panel holds no copies. The country row opens a choice
 * dialog instead, and the reset row asks for confirmation before it acts. The online subtitles
 * line only reports a status.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { usePlayerServices } from '#features/player';
import {
  PREFERRED_AUDIO_LANGUAGES,
  PREFERRED_SUBTITLE_LANGUAGES,
  SUBTITLE_SIZES,
  usePreferences,
} from '#features/preferences';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { showErrorToast, showInfoToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { formatLine } from '#kit/theme/formats.ts';
import { showTvChoiceDialog, showTvConfirmDialog } from '#kit/tv_dialogs/tv_dialogs.tsx';
import { TvInfoLine, TvOptionRow, TvRowList } from '#kit/tv_dialogs/tv_rows.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useOffer } from '#kit/use_offer.ts';
import { useSettings } from '../../settings_services.ts';
import { QUALITY_MODE_TITLES, useQualityMode } from '../row_values.ts';
import styles from './tv_playback_panel.module.css';

/**
 * The cycling order: auto, ask, manual, then auto again.
 */
const QUALITY_MODES = ['auto', 'ask', 'manual'] as const;
/**
 * Covers the values of both the audio and the subtitle setting, so a language added to either list
 * needs an entry here.
 */
const LANGUAGE_TEXTS = {
  auto: 'settings.tv.playback.langAuto',
  original: 'settings.tv.playback.langOriginal',
  off: 'settings.tv.playback.subsOff',
  fr: 'settings.tv.playback.langFr',
  en: 'settings.tv.playback.langEn',
  pt: 'settings.tv.playback.langPt',
} as const;
/**
 * Zero means off and must stay first: it is also the starting point for a stored value that is not
 * in this list. From 45 the row goes on to 15, whereas a plain lookup would miss and land on 0.
 */
const SLEEP_MINUTES = [0, 15, 30, 60];
/**
 * Font sizes of the Aa sample for each subtitle size, before tvScaled adapts them to the screen.
 */
const SAMPLE_SIZES = { xs: 15, s: 18, m: 22, l: 26, xl: 30 };

/** The television's playback settings. OK cycles a row through its values. */
export function TvPlaybackPanel() {
  const { t } = useTranslation();
  const { playbackPreferences: preferences } = usePreferences();
  // Decides whether the account line is mounted at all, and so whether its status is ever asked
  // for.
  const hasOnlineSubtitles = useOffer('onlineSubtitles');
  const audio = useNotifier(preferences, (p) => p.preferredAudioLang);
  const subtitles = useNotifier(preferences, (p) => p.preferredSubtitleLang);
  const size = useNotifier(preferences, (p) => p.subtitleSize);
  const sleep = useNotifier(preferences, (p) => p.defaultSleepMinutes);
  return (
    <TvRowList>
      <QualityRow />
      <TvOptionRow
        label={t('settings.tv.playback.audioLang')}
        value={t(LANGUAGE_TEXTS[audio])}
        onActivate={() =>
          preferences
            .setPreferredAudioLang(after(audio, PREFERRED_AUDIO_LANGUAGES))
            .catch(ignoreExpectedFailure)
        }
      />
      <TvOptionRow
        label={t('tvV2.settings.playback.subtitles')}
        value={t(LANGUAGE_TEXTS[subtitles])}
        onActivate={() =>
          preferences
            .setPreferredSubtitleLang(after(subtitles, PREFERRED_SUBTITLE_LANGUAGES))
            .catch(ignoreExpectedFailure)
        }
      />
      <TvOptionRow
        label={t('tvV2.settings.playback.subtitleSize')}
        value={t(`tvV2.settings.playback.size.${size}`)}
        trailing={
          <b aria-hidden className={styles.sample} style={{ fontSize: tvScaled(SAMPLE_SIZES[size]) }}>
            Aa
          </b>
        }
        onActivate={() =>
          preferences.setSubtitleSize(after(size, SUBTITLE_SIZES)).catch(ignoreExpectedFailure)
        }
      />
      <TvOptionRow
        label={t('tvV2.settings.playback.sleep')}
        value={sleep ? t('settings.tv.playback.sleepMin', { n: sleep }) : t('settings.tv.playback.sleepOff')}
        onActivate={() =>
          preferences
            .setDefaultSleepMinutes(after(SLEEP_MINUTES.includes(sleep) ? sleep : 0, SLEEP_MINUTES))
            .catch(ignoreExpectedFailure)
        }
      />
      <CountryRow />
      {hasOnlineSubtitles && <OnlineSubtitlesLine />}
      <ResetTracksRow />
    </TvRowList>
  );
}

function QualityRow() {
  const { t } = useTranslation();
  const { liveQuality } = useSettings();
  // The mode supplies the value, the description and the starting point of the next step, so all
  // three agree after a save.
  const mode = useQualityMode();
  return (
    <TvOptionRow
      label={t('settings.videoQuality')}
      detail={t(`${QUALITY_MODE_TITLES[mode]}Desc`)}
      value={t(QUALITY_MODE_TITLES[mode])}
      onActivate={() => liveQuality.saveLiveQualityMode(after(mode, QUALITY_MODES))}
    />
  );
}

/**
 * Opens a dialog with the countries and saves the pick. If the list has not loaded when the row is
 * activated, it is fetched first, and the dialog opens only if the focus is still on this row.
 */
function CountryRow() {
  const { t } = useTranslation();
  const { countries } = usePreferences();
  const screen = useScreen();
  const name = useNotifier(countries, (c) => c.selectedCountryName);
  // Loads ahead of the first press, so the dialog can usually open without a wait.
  useEffect(() => void countries.ensureCountriesLoaded(), [countries]);
  const focusNode = useFocusNode();
  // A ref rather than state, because a second press must see the change at once and nothing on
  // screen depends on it.
  const isWaiting = useRef(false);
  const choose = async () => {
    // Further presses during the wait are dropped; otherwise each could open a dialog of its own
    // when the list arrives.
    if (isWaiting.current) return;
    if (countries.countries.length === 0) {
      isWaiting.current = true;
      await countries.ensureCountriesLoaded();
      isWaiting.current = false;
      // The viewer has moved the focus elsewhere in the meantime.
      if (!focusNode.hasFocus) return;
    }
    // Kept for the whole dialog, so that the returned index points into the same list the viewer
    // saw, even if the store replaces its list meanwhile.
    const offered = countries.countries;
    const index = await showTvChoiceDialog(screen, {
      title: t('tvV2.settings.playback.countryTitle'),
      body: t('tvV2.settings.playback.countryHelp'),
      options: offered.map((country) => country.name),
      currentIndex: offered.findIndex(({ code }) => code === countries.countryCode),
    });
    // Undefined means that nothing was picked. The comparison is explicit because index 0 is a
    // valid pick. The screen may also have gone while the dialog was open, and then nothing is
    // saved.
    if (index === undefined || !screen.isMounted()) return;
    if (!(await countries.setTvCountry(offered[index]!.code)))
      showErrorToast(screen, t('settings.tv.playlist.actionError'));
  };
  return (
    <TvOptionRow
      label={t('tvV2.settings.playback.country')}
      value={formatLine([name, t('tvV2.settings.playback.countryFix')])}
      focusNode={focusNode}
      onActivate={() => void choose()}
    />
  );
}

function OnlineSubtitlesLine() {
  const { t } = useTranslation();
  const { onlineSubtitles } = usePlayerServices();
  // Null until the account status is known, which leaves the line without a value. The other two
  // are the endings of translation keys.
  const [status, setStatus] = useState<'onlineLinked' | 'onlineNotLinked' | null>(null);
  useEffect(() => {
    void onlineSubtitles
      .accountStatus()
      .then(({ configured }) => setStatus(configured ? 'onlineLinked' : 'onlineNotLinked'));
  }, [onlineSubtitles]);
  return (
    <TvInfoLine
      label={t('tvV2.settings.playback.online')}
      value={status && t(`tvV2.settings.playback.${status}`)}
    />
  );
}

/**
 * Clears the remembered tracks through the profiles service after a confirmation, then reports the
 * outcome in a toast.
 */
function ResetTracksRow() {
  const { t } = useTranslation();
  const { profiles } = usePlayerServices();
  const screen = useScreen();
  const reset = async () => {
    const isConfirmed = await showTvConfirmDialog(screen, {
      title: t('tvV2.settings.playback.resetTitle'),
      body: t('tvV2.settings.playback.resetBody'),
      confirmLabel: t('tvV2.settings.playback.resetConfirm'),
      isDestructive: true,
    });
    // Nothing is touched unless the viewer confirms.
    if (!isConfirmed) return;
    const n = await profiles.resetRememberedTracks();
    // Null stands for failure and 0 for nothing to reset. Both are falsy, so each is compared
    // exactly; a result of 3 falls through to the message that carries the count.
    if (n === null) showErrorToast(screen, t('settings.tv.playlist.actionError'));
    else if (n === 0) showInfoToast(screen, t('settings.tv.resetTracksNothing'));
    else showInfoToast(screen, t('settings.tv.resetTracksDone', { count: n }));
  };
  return (
    <TvOptionRow
      label={t('tvV2.settings.playback.resetTracks')}
      detail={t('tvV2.settings.playback.resetTracksSub')}
      destructive
      onActivate={() => void reset()}
    />
  );
}

/** The next value, wrapping round at the end. */
const after = <Value,>(value: Value, cycle: readonly Value[]) =>
  cycle[(cycle.indexOf(value) + 1) % cycle.length]!;

import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './online_subtitles.module.css';
import { formatDownloadCount, type SubtitleSearchResult, subtitleResultLabel } from './subtitle_results.ts';
import { ALL_LANGUAGES, type SubtitleSearchView } from './subtitle_search.ts';

export const languageLabel = (t: TFunction, language: string) =>
  language === ALL_LANGUAGES ? t('playerControls.onlineSubtitles.allLanguages') : language.toUpperCase();

interface SubtitleResultListProps {
  view: SubtitleSearchView;
  onPick: (result: SubtitleSearchResult) => void;
  onRetry: () => void;
}

/** The notices, results and attribution of a search, in both layouts. */
export function SubtitleResultList({ view, onPick, onRetry }: SubtitleResultListProps) {
  const { t } = useTranslation();
  const { isLoading, isByName, error, results, downloadingFileId } = view;
  return (
    <>
      {isByName && <p className={styles.notice}>{t('playerControls.onlineSubtitles.byNameFallback')}</p>}
      {error && (
        <div className={styles.error}>
          <p role="alert">{error}</p>
          <ActionButton label={t('common.retry')} onPress={onRetry} />
        </div>
      )}
      {isLoading ? (
        <div className={styles.empty}>
          <Spinner size={28} label={t('common.loading')} />
        </div>
      ) : (
        results.map((result) => (
          <PressableSurface key={result.fileId} shape="list" cornerRadius={14} onTap={() => onPick(result)}>
            {(focused) => (
              <ResultRow result={result} focused={focused} isBusy={result.fileId === downloadingFileId} />
            )}
          </PressableSurface>
        ))
      )}
      {!isLoading && !error && results.length === 0 && (
        <p className={styles.empty}>{t('playerControls.onlineSubtitles.noResults')}</p>
      )}
      <p className={styles.attribution}>{t('playerControls.onlineSubtitles.attribution')}</p>
    </>
  );
}

function ResultRow(props: { result: SubtitleSearchResult; focused: boolean; isBusy: boolean }) {
  const { t } = useTranslation();
  const { result, focused, isBusy } = props;
  return (
    <div className={styles.result} data-focused={focused || undefined}>
      <b>{result.language.toUpperCase()}</b>
      <div>
        <bdi>{subtitleResultLabel(result)}</bdi>
        <small>
          <AppIcon glyph="downloads" size="1.2em" />
          <span dir="ltr">{formatDownloadCount(result.downloadCount)}</span>
          {result.hearingImpaired && <i>SDH</i>}
          {result.hd && <i>HD</i>}
          {result.aiTranslated && <i>{t('playerControls.onlineSubtitles.aiBadge')}</i>}
          {result.fromTrusted && <AppIcon glyph="shield" size="1.2em" colour="var(--good-colour)" />}
        </small>
      </div>
      {isBusy && <Spinner size={20} label={t('common.loading')} />}
    </div>
  );
}

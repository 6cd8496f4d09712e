import { useTranslation } from 'react-i18next';
import { TvChoiceChip } from '#kit/tv_dialogs/tv_rows.tsx';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import styles from './online_subtitles.module.css';
import { languageLabel, SubtitleResultList } from './subtitle_result_list.tsx';
import { labelWithLanguage } from './subtitle_results.ts';
import { onlineSubtitleLanguages } from './subtitle_search.ts';
import { useSubtitleSearch } from './use_subtitle_search.ts';

interface TvOnlineSubtitlesPanelProps {
  page: PlayerScreenState;
  onApplied: (label: string) => void;
}

/** The television's subtitle search. It has no text fields, so the account is linked on a phone. */
export function TvOnlineSubtitlesPanel({ page, onApplied }: TvOnlineSubtitlesPanelProps) {
  const { t } = useTranslation();
  const { search, download, ...view } = useSubtitleSearch(page, (result) =>
    onApplied(labelWithLanguage(result)),
  );
  return (
    <div className={styles.search} data-tv>
      <div className={styles.languages}>
        {onlineSubtitleLanguages.map((language) => (
          <TvChoiceChip
            key={language}
            label={languageLabel(t, language)}
            height={34}
            fontSize={14}
            selected={language === view.language}
            onActivate={() => search.chooseLanguage(language)}
          />
        ))}
      </div>
      {view.pending && (
        <p className={styles.notice} role="alert">
          {t('playerControls.onlineSubtitles.tvConfigureHint')}
        </p>
      )}
      <SubtitleResultList view={view} onPick={download} onRetry={() => void search.search()} />
    </div>
  );
}

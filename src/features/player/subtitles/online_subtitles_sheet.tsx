import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormTextField } from '#kit/input/form_text_field.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { PressableChip } from '#kit/pressable/pressable_chip.tsx';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { ControlsSheet } from '../touch/controls_sheet.tsx';
import styles from './online_subtitles.module.css';
import accountStyles from './subtitle_account.module.css';
import { SubtitleLoginForm } from './subtitle_login_form.tsx';
import { languageLabel, SubtitleResultList } from './subtitle_result_list.tsx';
import { onlineSubtitleLanguages } from './subtitle_search.ts';
import { useSubtitleSearch } from './use_subtitle_search.ts';

/** The phone's subtitle search. A download that needs an account asks for one here and then continues. */
export function OnlineSubtitlesSheet({ page }: { page: PlayerScreenState }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const { search, download, ...view } = useSubtitleSearch(page, () => close());
  const [text, setText] = useState(page.parts.externalSubtitles.content.title);
  const { pending } = view;
  if (pending)
    return (
      <ControlsSheet glyph="account" title={t('playerControls.onlineSubtitles.connectTitle')}>
        <section className={`${accountStyles.form} ${styles.login}`}>
          <p>{t('playerControls.onlineSubtitles.accountRequired')}</p>
          <SubtitleLoginForm
            wasRejected={pending.wasRejected}
            onLinked={() => void download(pending.result)}
            onCancel={() => search.dropPending()}
          />
          <p>{t('settings.openSubtitles.hint')}</p>
        </section>
      </ControlsSheet>
    );
  return (
    <ControlsSheet glyph="audioAndSubtitles" title={t('playerControls.onlineSubtitles.title')}>
      <section className={styles.search}>
        <div className={styles.languages}>
          {onlineSubtitleLanguages.map((language) => (
            <PressableChip
              key={language}
              label={languageLabel(t, language)}
              selected={language === view.language}
              onTap={() => search.chooseLanguage(language)}
            />
          ))}
        </div>
        <form
          onSubmit={(event) => {
            event.preventDefault();
            void search.search(text);
          }}
        >
          <FormTextField
            hint={t('playerControls.onlineSubtitles.searchHint')}
            action="done"
            value={text}
            onChange={setText}
          />
        </form>
        <SubtitleResultList view={view} onPick={download} onRetry={() => void search.search()} />
      </section>
    </ControlsSheet>
  );
}

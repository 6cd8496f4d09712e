import { useTranslation } from 'react-i18next';
import { TvKeyHintBar } from '#kit/focus/tv_key_hints.tsx';
import styles from './tv_sports.module.css';

type Action = string | false | null | undefined;

/** What each key does, in the order shown. Keys without an action are left out. */
export interface KeyActions {
  ok?: Action;
  okLong?: Action;
  forward?: Action;
  upDown?: Action;
  back?: Action;
}

/** The key hints in the bottom corner of a page. */
export function TvHints({ ok, okLong, forward, upDown, back }: KeyActions) {
  const { t, i18n } = useTranslation();
  const hints = (
    [
      ['OK', ok],
      [t('tvV2.agenda.keyOkLong'), okLong],
      [i18n.dir() === 'rtl' ? '◀' : '▶', forward],
      ['▲ ▼', upDown],
      [t('tvV2.key.back'), back],
    ] as const
  ).flatMap(([keyLabel, actionText]) => (actionText ? { keyLabel, actionText } : []));
  return (
    <div className={styles.hints}>
      <TvKeyHintBar hints={hints} background="var(--tv-page-colour)" />
    </div>
  );
}

import { createContext, type ReactNode, use, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type FocusNode, useHasFocus } from '#kit/focus/focus_node.ts';
import { TvKeyHintBar } from '#kit/focus/tv_key_hints.tsx';
import styles from './tv_sports.module.css';

type Action = string | false | null | undefined;

/** What each key does, in the order shown. Keys without an action are left out. */
interface KeyActions {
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

const ShowHints = createContext<(actions: KeyActions) => void>(() => {});

/** Shows the hints that the focused one of its children gives through `useKeyActions`. */
export function TvHintsHost({ children }: { children: ReactNode }) {
  const [actions, setActions] = useState<KeyActions>({});
  return (
    <ShowHints value={setActions}>
      {children}
      <TvHints {...actions} />
    </ShowHints>
  );
}

export function useKeyActions(node: FocusNode, { ok, okLong, forward, upDown }: KeyActions) {
  const show = use(ShowHints);
  const isFocused = useHasFocus(node);
  useEffect(() => {
    if (!isFocused) return;
    show({ ok, okLong, forward, upDown });
    return () => show({});
  }, [show, isFocused, ok, okLong, forward, upDown]);
}

import { useTranslation } from 'react-i18next';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { useKeyHints } from '#kit/focus/tv_key_hints.tsx';

type Action = string | false | null | undefined;

/** What each key does, in the order shown. Keys without an action are left out. */
interface KeyActions {
  ok?: Action;
  okLong?: Action;
  forward?: Action;
  upDown?: Action;
  back?: Action;
}

/** The texts for the page's key hints. */
export function useActionHints({ ok, okLong, forward, upDown, back }: KeyActions) {
  const { t, i18n } = useTranslation();
  return (
    [
      ['OK', ok],
      [t('tvV2.agenda.keyOkLong'), okLong],
      [i18n.dir() === 'rtl' ? '◀' : '▶', forward],
      ['▲ ▼', upDown],
      [t('tvV2.key.back'), back],
    ] as const
  ).flatMap(([keyLabel, actionText]) => (actionText ? { keyLabel, actionText } : []));
}

type ExplainedAction = { readonly text: string; readonly run: () => void };

/**
 * Returns what OK does on the node's `TvFocusable`. While it has the focus, the page around it shows the
 * texts, so no key does anything that the viewer was not told.
 */
export function useKeyActions(
  node: FocusNode,
  {
    ok,
    okLong,
    ...others
  }: { ok: ExplainedAction; okLong?: ExplainedAction | null; forward?: Action; upDown?: Action },
) {
  useKeyHints(node, useActionHints({ ok: ok.text, okLong: okLong?.text, ...others }));
  return {
    focusNode: node,
    onActivate: ok.run,
    onLongPress: okLong?.run,
  };
}

import { useState } from 'react';
import type { ListFocus } from '#kit/focus/list_focus.ts';
import type { Axis } from '#kit/focus/remote_keys.ts';
import { TvButton } from '#kit/focus/tv_controls.tsx';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { type TvKeyHint, useKeyHints } from '#kit/focus/tv_key_hints.tsx';
import { TvRoundIconButton } from '#kit/tv_detail/tv_detail_tiles.tsx';
import type { TitleAction } from '../../parts/use_title_actions.ts';
import styles from './tv_title_actions.module.css';

export interface TvAction extends TitleAction {
  readonly isIconOnly?: boolean;
}

/**
 * The buttons of a title. The first one has the focus when the page opens. The key
 * hints name the focused one.
 */
export function TvDetailActionBar({
  actions,
  axis = 'horizontal',
  hints,
  focus,
}: {
  actions: readonly (TvAction | null)[];
  axis?: Axis;
  /** What the keys other than OK do. */
  hints: readonly TvKeyHint[];
  focus: ListFocus;
}) {
  const shown = actions.filter((action) => action !== null);
  // Not its place, which changes when another button comes or goes.
  const [focusedId, setFocusedId] = useState<string>();
  const focused = shown.find(({ id }) => id === focusedId) ?? shown[0];
  const okHints = focused?.onPress ? [{ keyLabel: 'OK', actionText: focused.label }] : [];
  useKeyHints(focus, [...okHints, ...hints]);
  return (
    <TvFocusList
      axis={axis}
      focus={focus}
      onFocusChange={(index) => setFocusedId(shown[index]?.id)}
      className={styles[axis]}
    >
      {shown.map(({ id, label, icon, isActive, isIconOnly, colour, onPress }, index) =>
        isIconOnly ? (
          <TvRoundIconButton
            key={id}
            icon={icon}
            label={label}
            iconColour={isActive ? colour : undefined}
            onActivate={() => onPress?.()}
          />
        ) : (
          <TvButton
            key={id}
            icon={icon}
            label={label}
            primary={isActive}
            autofocus={index === 0}
            onPressed={onPress}
          />
        ),
      )}
    </TvFocusList>
  );
}

import { type KeyboardEvent, type ReactNode, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { moveFocus } from '#kit/focus/directional_focus.ts';
import { TvKeyHandler } from '#kit/focus/focus_area.tsx';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import { focusablesIn } from '#kit/focus/focusables.ts';
import { useHardwareKeys } from '#kit/focus/hardware_keys.ts';
import { directionOf } from '#kit/focus/remote_keys.ts';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { TvPrimaryButton, TvSecondaryButton } from '#kit/input/tv_form_buttons.tsx';
import { TvTextInput } from '#kit/input/tv_text_input.tsx';
import { uniqueKeys } from '#kit/lists/unique_keys.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { EmptyState } from '#kit/panels/panels.tsx';
import { useSelection } from '../use_selection.ts';
import styles from './tv_pick_grid.module.css';

interface TvPickGridProps<Item> {
  title: string;
  hint: string;
  /** A field that decides what `items` are. */
  search?: { value: string; onChange: (text: string) => void; hint: string };
  /** Undefined while they are loading. */
  items: readonly Item[] | undefined;
  emptyText: string;
  /** Undefined when there is nothing to try again. */
  onRetry: (() => void) | undefined;
  idOf: (item: Item) => string | number | null;
  tile: (item: Item, isPicked: boolean) => ReactNode;
  columns: number;
  minimum: number;
  maximum: number;
  /** Picked already when the grid opens. */
  saved?: readonly Item[];
  leave: { label: string; onPressed: () => void };
  confirm: { label: string; onPressed: (picked: readonly Item[]) => void };
}

/** A grid in which the remote picks some tiles, with a counter above and two buttons below. */
export function TvPickGrid<Item>({
  items,
  idOf,
  search,
  minimum,
  maximum,
  saved,
  confirm,
  ...grid
}: TvPickGridProps<Item>) {
  const { t } = useTranslation();
  const { picked, isPicked, toggle } = useSelection(idOf, maximum, saved);
  const first = useFocusNode();
  const content = useFocusNode();
  const buttons = useFocusNode();
  const confirmButton = useFocusNode();
  const hasItems = !!items?.length;
  /** The first items take the focus, unless the viewer has used the remote while they were loading. */
  const hasBegun = useRef(false);
  useHardwareKeys(() => {
    hasBegun.current = true;
  });
  useEffect(() => {
    if (!hasItems || hasBegun.current) return;
    hasBegun.current = true;
    first.requestFocus();
  }, [hasItems, first]);
  const isReached = picked.length >= minimum;
  /** The buttons below the grid can be nearer than its next row, which is scrolled out of sight. */
  const moveWithinGrid = ({ key, currentTarget }: KeyboardEvent<HTMLElement>) => {
    const direction = directionOf(key);
    if (!direction || moveFocus(direction, currentTarget)) return !!direction;
    // The nearest button could be the one that drops the picks.
    if (direction !== 'down' || !isReached) return false;
    confirmButton.requestFocus();
    return true;
  };
  /** Without results, only the buttons are left below the field. */
  function leaveSearch() {
    const below = [content, buttons].find(({ element }) => element && focusablesIn(element).length > 0);
    below?.requestFocus();
  }
  const keyOf = uniqueKeys((index) => `${idOf(items![index]!)}`);
  return (
    <div className={styles.step}>
      <header>
        <h1>{grid.title}</h1>
        <output data-reached={isReached || undefined}>
          {t('postRegistration.tvCounter', { count: picked.length, max: maximum })}
        </output>
        <p>{grid.hint}</p>
        {search && (
          <div className={styles.search}>
            <TvTextInput mode="search" {...search} onLeave={leaveSearch} height={52} fontSize={18} />
          </div>
        )}
      </header>
      <div ref={content.attach} className={styles.content}>
        {!items ? (
          <div className={styles.waiting} role="status">
            <Spinner size={32} colour="var(--accent-colour)" />
            {t('postRegistration.tvLoadingCurated')}
          </div>
        ) : hasItems ? (
          <TvKeyHandler onKey={moveWithinGrid} className={styles.grid} style={{ '--columns': grid.columns }}>
            {items.map((item, index) => (
              <TvFocusable
                key={keyOf(index)}
                variant="card"
                focusNode={index === 0 ? first : undefined}
                pressed={isPicked(item)}
                onActivate={() => toggle(item)}
              >
                {grid.tile(item, isPicked(item))}
              </TvFocusable>
            ))}
          </TvKeyHandler>
        ) : (
          <EmptyState
            glyph="nothingFound"
            text={grid.emptyText}
            actions={grid.onRetry ? [{ label: t('common.retry'), onPress: grid.onRetry }] : []}
          />
        )}
      </div>
      <footer ref={buttons.attach}>
        <TvSecondaryButton {...grid.leave} />
        <TvPrimaryButton
          label={confirm.label}
          focusNode={confirmButton}
          onPressed={isReached ? () => confirm.onPressed(picked) : undefined}
        />
      </footer>
    </div>
  );
}

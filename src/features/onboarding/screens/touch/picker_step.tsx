/*
 * Draws one picking step: header with counter, search field, grid and two buttons. The caller owns
 * the search text and supplies the items, while the selection is kept here and leaves only through
 * `onContinue`. The number of picks still missing drives the counter mark, the label of the main
 * button and whether that button can be pressed. A press on a tile toggles it first and then, as
 * the click bubbles up, closes the keyboard.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { CatalogueSearchField } from '#features/posters';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { mediumHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { EmptyState, LoadFailedPanel } from '#kit/panels/panels.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { MOST_PICKS } from '../../stores/taste_picks.ts';
import { useSelection } from '../use_selection.ts';
import styles from './picker_step.module.css';

interface PickerStepProps<Item> {
  /** Chooses the colours. */
  kind: 'movie' | 'series' | 'actor' | 'team';
  glyph: Glyph;
  title: string;
  subtitle: string;
  counterOf: (count: number) => string;
  search: { value: string; onChange: (text: string) => void; hint: string };
  /**
   * "failed" replaces the grid with a retry panel, even if there are items. "done" without items
   * shows `emptyText`.
   */
  status: 'loading' | 'failed' | 'done';
  loadingText: string;
  emptyText: string;
  retry: () => void;
  items: readonly Item[];
  /**
   * The result can be null, so ids need not be distinct. The list keys therefore add the index to
   * the id.
   */
  idOf: (item: Item) => string | number | null;
  tile: (item: Item, isPicked: boolean) => ReactNode;
  fewest: number;
  /** Picked already when the step opens. */
  saved: readonly Item[];
  onSkip: () => void;
  onContinue: (picked: readonly Item[]) => void;
}

/** A step in which the viewer picks some tiles of a grid that can be searched. */
export function PickerStep<Item>({
  search,
  status,
  items,
  idOf,
  fewest,
  saved,
  ...step
}: PickerStepProps<Item>) {
  const { t } = useTranslation();
  // The selection starts from `saved` and is given no `items`, so it does not depend on what the
  // current search shows.
  const { picked, isPicked, toggle } = useSelection(idOf, MOST_PICKS, saved);
  // Falls below zero once more than the minimum is picked: with a minimum of 3 and 5 picks it is
  // -2. That is why the checks below compare with `<= 0` and `> 0` and not with zero alone.
  const missing = fewest - picked.length;

  // The order matters: an empty list means "nothing found" only after loading and failure are
  // ruled out. The loading text is left out while there is a query, leaving just the spinner.
  function content() {
    if (status === 'loading')
      return (
        <div className={styles.waiting} role="status">
          <Spinner size={32} colour="var(--tint)" />
          {!search.value.trim() && step.loadingText}
        </div>
      );
    if (status === 'failed') return <LoadFailedPanel onRetry={step.retry} />;
    if (items.length === 0) return <EmptyState glyph="nothingFound" text={step.emptyText} />;
    return (
      <ul className={styles.grid}>
        {items.map((item, index) => (
          <li key={`${idOf(item)}:${index}`}>
            <button
              type="button"
              aria-pressed={isPicked(item)}
              onClick={() => {
                selectionHaptic();
                toggle(item);
              }}
            >
              {step.tile(item, isPicked(item))}
            </button>
          </li>
        ))}
      </ul>
    );
  }

  // `data-reached` is either true or absent. A plain false would be written out as the text
  // "false", and a style that tests for the attribute would still match.
  return (
    <div className={styles.step} data-kind={step.kind}>
      <header data-yields-to-keyboard>
        <span className={styles.icon}>
          <AppIcon glyph={step.glyph} size={24} />
        </span>
        <h1>{step.title}</h1>
        <p>{step.subtitle}</p>
        <output data-reached={missing <= 0 || undefined}>
          <AppIcon glyph={missing > 0 ? 'tooFewChosen' : 'checkCircle'} size={16} />
          {step.counterOf(picked.length)}
        </output>
      </header>
      <search>
        <CatalogueSearchField {...search} />
      </search>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the search field focused */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the same */}
      <div className={styles.content} onMouseDown={(event) => event.preventDefault()} onClick={closeKeyboard}>
        {content()}
      </div>
      <footer data-yields-to-keyboard>
        <ActionButton variant="text" label={t('postRegistration.skip')} onPress={step.onSkip} />
        <ActionButton
          variant="primary"
          label={
            missing > 0
              ? t('postRegistration.moreNeeded', { count: missing })
              : t('postRegistration.continue_')
          }
          onPress={
            missing > 0
              ? undefined
              : () => {
                  mediumHaptic();
                  // Reached only when nothing is missing, because the button gets no handler
                  // before that. The caller can rely on at least `fewest` picks.
                  step.onContinue(picked);
                }
          }
        />
      </footer>
    </div>
  );
}

/**
 * The headers come back when the field loses the focus. That waits for the click, or the
 * tile would move away under it.
 */
function closeKeyboard() {
  // The type check narrows the element to one that has `blur`, and it leaves the focus alone when
  // it is on a button or on the page body.
  if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
}

/*
 * Renders the tabs that are not hidden as a column of buttons and handles their keys itself. Up
 * and Down move the focus through the nodes of `focus`, while OK, a click and the step into the
 * page are passed to callbacks. It holds no state: the selected tab and the expanded look come
 * back in as props.
 */
import type { ParseKeysWithoutVariables } from 'i18next';
import type { KeyboardEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { tvScaled } from '../layout/tv_scale.ts';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import { consume, isOkKey, stepAlong } from './remote_keys.ts';
import { TvMiniLogo } from './tv_controls.tsx';
import styles from './tv_nav_rail.module.css';
import type { VirtualListFocus } from './virtual_list_focus.ts';

/** In order from top to bottom. `index` is the tab's index. The last item is pinned to the bottom. */
export const RAIL_ITEMS: readonly { index: number; glyph: Glyph; label: ParseKeysWithoutVariables }[] = [
  { index: 1, glyph: 'search', label: 'tvV2.nav.search' },
  { index: 0, glyph: 'home', label: 'navigation.home' },
  { index: 2, glyph: 'liveTv', label: 'tvV2.nav.live' },
  { index: 3, glyph: 'film', label: 'contentMessages.movies' },
  { index: 4, glyph: 'series', label: 'contentMessages.series' },
  { index: 5, glyph: 'agenda', label: 'tvV2.nav.agenda' },
  { index: 6, glyph: 'settings', label: 'tvV2.nav.settings' },
];

/** The television's main navigation. It expands over the page while focused. */
export function TvNavRail({
  focus,
  selectedIndex,
  isActive,
  hiddenIndices,
  onSelect,
  onMoveIntoPage,
  onFocusChange,
}: {
  /** Indexed by tab: `focus.nodeAt(2).requestFocus()`. */
  focus: VirtualListFocus;
  selectedIndex: number;
  /**
   * Draws the visible labels. The accessible name is set either way, so a collapsed button still
   * has one.
   */
  isActive: boolean;
  hiddenIndices: ReadonlySet<number>;
  onSelect: (index: number) => void;
  onMoveIntoPage: () => void;
  onFocusChange: (railHasFocus: boolean) => void;
}) {
  const { t } = useTranslation();
  // From here a position in `items` and a tab's index are different numbers: with nothing hidden,
  // position 0 is tab 1 and position 1 is tab 0.
  const items = RAIL_ITEMS.filter(({ index }) => !hiddenIndices.has(index));

  const handleKey = (event: KeyboardEvent, at: number) => {
    const down = stepAlong('vertical', event);
    const intoPage = stepAlong('horizontal', event);
    if (down) {
      // Undefined beyond either end; the focus then stays and the key is still consumed.
      const next = items[at + down];
      if (next) focus.nodeAt(next.index).requestFocus();
    } else if (intoPage > 0) onMoveIntoPage();
    else if (isOkKey(event.key)) {
      // Repeats of a held key are swallowed without selecting again.
      if (!event.repeat) onSelect(items[at]!.index);
    } else if (!intoPage) return;
    // Also reached by a horizontal step away from the page, which has no effect. Unrelated keys
    // have returned above and travel on.
    consume(event);
  };

  // On a move between two buttons, blur reports true because the next one lies in the same `nav`.
  // Leaving the rail, or losing the focus to nothing, reports false.
  return (
    <nav className={`${styles.rail} ${isActive ? styles.active : ''}`}>
      <TvMiniLogo size={48} />
      {items.map(({ index, glyph, label }, at) => (
        <button
          key={index}
          ref={focus.nodeAt(index).attach}
          type="button"
          className={styles.item}
          aria-label={t(label)}
          aria-current={index === selectedIndex ? 'page' : undefined}
          onClick={() => onSelect(index)}
          onKeyDown={(event) => handleKey(event, at)}
          onFocus={() => onFocusChange(true)}
          onBlur={({ relatedTarget, currentTarget }) =>
            onFocusChange(
              relatedTarget instanceof Node && !!currentTarget.parentElement?.contains(relatedTarget),
            )
          }
        >
          <AppIcon glyph={glyph} size={tvScaled(24)} />
          {isActive && <span>{t(label)}</span>}
        </button>
      ))}
    </nav>
  );
}

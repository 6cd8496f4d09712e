import type { FocusEvent, ReactNode, Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { animateScroll, ensureVisible } from '../focus/ensure_visible.ts';
import { type KeyHandler, TvKeyHandler } from '../focus/focus_area.tsx';
import type { FocusNode } from '../focus/focus_node.ts';
import { directionOf, isRightToLeft, stepAlong } from '../focus/remote_keys.ts';
import { TvButton } from '../focus/tv_controls.tsx';
import { TvFocusList, TvFocusScope } from '../focus/tv_focus_list.tsx';
import { TvHintedPage, type TvKeyHint } from '../focus/tv_key_hints.tsx';
import { type ItemKey, useVirtualListFocus } from '../focus/virtual_list_focus.ts';
import { tvScaled, useTvScaleFactor } from '../layout/tv_scale.ts';
import { LazyList } from '../lists/lazy_list.tsx';
import styles from './tv_detail.module.css';
import { TV_RAIL, TvRailHeading } from './tv_rail.tsx';

const SCROLL_MS = 150;

/**
 * Scrolls the `TvDetailPageFrame` around an element until the element starts `share`
 * of the way down the screen.
 */
export function revealInPage(element: Element, share: number) {
  const page = element.closest(`.${styles.scroller}`);
  if (!page) return;
  const offset = element.getBoundingClientRect().top - page.getBoundingClientRect().top;
  animateScroll(page, { top: Math.max(0, page.scrollTop + offset - share * page.clientHeight) }, SCROLL_MS);
}

/** A television page that scrolls vertically. The focus moves from row to row. */
export const TvDetailPageFrame = ({
  backdrop,
  hints,
  scrollerRef,
  onKey,
  isTab = false,
  children,
}: {
  /** Lies behind the top of the page and scrolls with it. */
  backdrop?: ReactNode;
  /** For what gives none of its own with `TvKeyHintArea`. */
  hints?: readonly TvKeyHint[] | undefined;
  scrollerRef?: Ref<HTMLDivElement>;
  onKey?: KeyHandler | undefined;
  /** In a tab of the shell, the arrow at the start of a row has to reach the rail. */
  isTab?: boolean;
  children: ReactNode;
}) => (
  <TvFocusScope>
    <TvKeyHandler
      className={styles.page}
      style={{ '--tv-page-margin': tvScaled(TV_RAIL.margin) }}
      onKey={(event) =>
        onKey?.(event) || (!!directionOf(event.key) && !(isTab && stepAlong('horizontal', event) < 0))
      }
    >
      <TvHintedPage hints={hints}>
        <div ref={scrollerRef} className={styles.scroller}>
          <div className={styles.backdrop}>{backdrop}</div>
          <div className={styles.body} data-rows>
            {children}
          </div>
        </div>
      </TvHintedPage>
    </TvKeyHandler>
  </TvFocusScope>
);

const showRow = ({ currentTarget }: FocusEvent) =>
  ensureVisible(currentTarget, { alignment: 0, durationMs: SCROLL_MS });

/** The top of a page, inside its margins. The page scrolls back up when the focus enters it. */
export const TvPageHeader = ({
  className = '',
  children,
}: {
  className?: string | undefined;
  children: ReactNode;
}) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: it watches the elements inside
  <header className={`${styles.header} ${className}`} data-scrolls-itself onFocus={showRow}>
    {children}
  </header>
);

/** A row of tiles under a title. The focused tile moves to the row's start. */
export function TvTitledRail({
  title,
  subtitle,
  above,
  count,
  itemKey,
  tileWidth,
  rowHeight,
  spacing = TV_RAIL.gap,
  tileBuilder,
  onFocus,
}: {
  title: string;
  subtitle?: string | undefined;
  /** Shown between the title and the tiles, such as a row of filters. */
  above?: ReactNode;
  count: number;
  itemKey: ItemKey;
  tileWidth: number;
  rowHeight: number;
  spacing?: number;
  tileBuilder: (index: number, focusNode: FocusNode) => ReactNode;
  onFocus?: ((index: number) => void) | undefined;
}) {
  const scale = useTvScaleFactor();
  const focus = useVirtualListFocus();
  const alignTile = (index: number) => {
    const row = focus.view?.element.parentElement;
    const start = index * (tileWidth + spacing) * scale;
    if (row) animateScroll(row, { left: isRightToLeft(row) ? -start : start }, SCROLL_MS);
    onFocus?.(index);
  };
  return (
    <section className={styles.rail} aria-label={title} data-scrolls-itself onFocus={showRow}>
      <TvRailHeading title={title} subtitle={subtitle} />
      {above}
      <LazyList
        axis="horizontal"
        focus={focus}
        itemCount={count}
        itemKey={itemKey}
        itemExtent={tileWidth * scale}
        spacing={spacing * scale}
        padding={{ start: TV_RAIL.margin * scale, end: TV_RAIL.margin * scale }}
        height={(TV_RAIL.top + rowHeight + TV_RAIL.bottom) * scale}
        onFocusChange={alignTile}
        itemBuilder={(index, focusNode) => <div className={styles.cell}>{tileBuilder(index, focusNode)}</div>}
      />
    </section>
  );
}

export function TvDetailLoadFailure({
  onRetry,
  textWidth,
  text,
  retryLabel,
}: {
  onRetry: () => void;
  textWidth: number;
  text: string;
  retryLabel?: string;
}) {
  const { t } = useTranslation();
  return (
    <div className={styles.failure}>
      <p role="alert" style={{ width: tvScaled(textWidth) }}>
        {text}
      </p>
      <TvFocusList>
        <TvButton icon="retry" label={retryLabel ?? t('common.retry')} onPressed={onRetry} />
      </TvFocusList>
    </div>
  );
}

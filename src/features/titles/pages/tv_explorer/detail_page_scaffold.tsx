/*
 * Frames a detail page of the explorer and offers the hero header that goes at its top.
 * DetailPageScaffold shows the content, an error or a skeleton in one scroller, with the back
 * button outside it so that it stays in place. It publishes the layout's measures as CSS variables
 * on the page element, where the styles of everything inside can read them. The scaffold and
 * DetailHeroHeader are tied together by the data-parallax attribute: the header marks its backdrop
 * with it, and the scroll handler looks for it.
 */
import type { ReactNode, UIEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { useDetailLayout } from '#kit/layout/detail_layout.ts';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { DetailBackdrop, DetailTitle, HeaderSlot } from '../../parts/header/header_parts.tsx';
import type { DetailHeader } from '../../parts/header/use_detail_header.ts';
import { Inset, Strip } from '../../parts/sections.tsx';
import styles from './detail_page_scaffold.module.css';

/** The frame of the explorer pages. Content wins over an error, and an error over the skeleton. */
export function DetailPageScaffold({
  isLoading = false,
  isSeries = false,
  error,
  onRetry,
  children,
}: {
  isLoading?: boolean;
  /** Chooses the skeleton. */
  isSeries?: boolean;
  /**
   * Shown only while there are no children, so a failed refresh does not wipe out a page that
   * already has content.
   */
  error?: string | null | undefined;
  onRetry?: () => void;
  /** A `DetailHeroHeader` and the sections. Wrap those that keep to the margins in `Inset`. */
  children?: ReactNode;
}) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const { heroHeight, sidePadding, sectionTitleSize, bodyTextSize, displayTitleSize, posterGap } =
    useDetailLayout();
  // Also the key of the scroller. When the state changes, React builds a new element, so the
  // content starts at the top and not at the scroll position of the skeleton. With nothing to show
  // the value is false or undefined, hence the String call.
  const shown = children ? 'content' : error ? 'error' : isLoading && 'skeleton';
  // Moves the backdrop at 0.4 of the scrolled distance by writing the style directly, without a
  // render for each scroll event. The distance is kept between 0 and the hero height: with a hero
  // of 500, scrolling 200 gives 80px, and anything beyond 500 stays at 200px. The lower bound
  // absorbs negative positions from elastic scrolling.
  const followScroll = ({ currentTarget: view }: UIEvent<HTMLElement>) => {
    // Finds nothing while the error or the skeleton is shown, as neither has a backdrop.
    const backdrop = view.querySelector<HTMLElement>('[data-parallax]');
    if (backdrop) backdrop.style.translate = `0 ${0.4 * Math.min(Math.max(view.scrollTop, 0), heroHeight)}px`;
  };
  return (
    <div
      className={styles.page}
      style={{
        '--gutter': `calc(${sidePadding}px + max(var(--left-inset), var(--right-inset)))`,
        '--hero-height': `${heroHeight}px`,
        '--section-size': `${sectionTitleSize}px`,
        '--body-size': `${bodyTextSize}px`,
        '--title-size': `${displayTitleSize}px`,
        '--poster-gap': `${posterGap}px`,
      }}
    >
      <div key={String(shown)} className={styles.scroller} onScroll={followScroll}>
        {children}
        {shown === 'error' && <DetailErrorView message={error!} onRetry={onRetry} />}
        {shown === 'skeleton' && <DetailSkeleton isSeries={isSeries} />}
      </div>
      <div className={styles.back}>
        <IconButton glyph="back" label={t('common.back')} filled onPress={() => close()} />
      </div>
    </div>
  );
}

/**
 * Fades its parts in through HeaderSlot, with the meta line and the tags staggered in that order.
 * Eyebrow and tags are optional and leave no empty slot behind.
 */
export function DetailHeroHeader({
  header,
  title,
  isSeries = false,
  eyebrow,
  meta,
  tags,
  actions,
}: {
  header: DetailHeader;
  title: string;
  isSeries?: boolean;
  eyebrow?: ReactNode;
  meta: ReactNode;
  tags?: ReactNode;
  actions: ReactNode;
}) {
  const scale = useTvScaleFactor();
  // Twice the title size, held between 72 and 130 times the scale. At scale 1 a title size of 30
  // gives 72, 50 gives 100 and 80 gives 130.
  const logoHeight = Math.min(130 * scale, Math.max(72 * scale, 2 * useDetailLayout().displayTitleSize));
  return (
    <header className={styles.hero}>
      <div className={styles.backdrop}>
        <div data-parallax="">
          <div className={styles.zoom}>
            <DetailBackdrop header={header} />
          </div>
        </div>
        <i />
      </div>
      <DetailPoster address={header.posterUrl} isSeries={isSeries} />
      <div className={styles.text}>
        {eyebrow && (
          <HeaderSlot header={header} part="meta" pulse={false}>
            {eyebrow}
          </HeaderSlot>
        )}
        <div className={styles.name}>
          <DetailTitle header={header} title={title} maxWidth={640 * scale} maxHeight={logoHeight} />
        </div>
        <HeaderSlot header={header} part="meta" staggerIndex={1}>
          {meta}
        </HeaderSlot>
        {tags && (
          <HeaderSlot header={header} part="meta" staggerIndex={2}>
            {tags}
          </HeaderSlot>
        )}
      </div>
      <div className={styles.actions}>{actions}</div>
    </header>
  );
}

function DetailPoster({ address, isSeries }: { address: string | null; isSeries: boolean }) {
  const { posterWidth, posterHeight } = useDetailLayout();
  return (
    <NetworkImage
      address={address}
      width={posterWidth}
      height={posterHeight}
      gapless
      className={styles.poster}
      fallback={<AppIcon glyph={isSeries ? 'series' : 'film'} size={posterWidth / 3} colour="#ffffff4d" />}
    />
  );
}

/**
 * The retry button takes the focus at once, so a remote can use it without moving first.
 */
function DetailErrorView({ message, onRetry }: { message: string; onRetry: (() => void) | undefined }) {
  const { t } = useTranslation();
  return (
    <div className={styles.error} role="alert">
      <AppIcon glyph="error" size={tvScaled(56)} colour="#ffffff61" />
      <p>{message}</p>
      <ActionButton label={t('common.tryAgain')} icon="retry" variant="primary" autofocus onPress={onRetry} />
    </div>
  );
}

/**
 * Imitates the arrangement of a loaded page, with one more block for a series. Only the hero part
 * carries the status role and the label, so loading is announced once.
 */
function DetailSkeleton({ isSeries }: { isSeries: boolean }) {
  const { t } = useTranslation();
  const { posterWidth, posterHeight, cardWidth, cardHeight } = useDetailLayout();
  // Takes unscaled sizes and scales them here, unlike the poster and the cards, whose sizes from
  // useDetailLayout are used as they are. Without a width the box fills its line, and maxWidth
  // keeps a fixed one from sticking out of a narrow column.
  const box = (width: number | undefined, height: number, radius = 12) => (
    <ShimmerBox
      width={width ? tvScaled(width) : '100%'}
      height={tvScaled(height)}
      radius={tvScaled(radius)}
      style={{ maxWidth: '100%' }}
    />
  );
  return (
    <>
      <div className={styles.hero} role="status" aria-label={t('common.loading')}>
        <div className={styles.poster}>
          <ShimmerBox width={posterWidth} height={posterHeight} />
        </div>
        <div className={styles.text}>
          {box(430, 52)}
          {box(220, 18)}
          {box(182, 30, 15)}
        </div>
        <div className={styles.actions}>{box(344, 48, 24)}</div>
      </div>
      <Inset>{box(undefined, 150, 20)}</Inset>
      {isSeries && <Inset>{box(undefined, 252, 20)}</Inset>}
      <Inset>{box(200, 26)}</Inset>
      <Strip gap={cardWidth / 7}>
        {[1, 2, 3, 4, 5].map((key) => (
          <ShimmerBox key={key} width={cardWidth} height={cardHeight} radius={12} />
        ))}
      </Strip>
    </>
  );
}

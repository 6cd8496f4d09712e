import { type ComponentProps, type ReactNode, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { keyOfTitle } from '#core/titles.ts';
import {
  type BackendTitle,
  genreLabel,
  type TmdbImages,
  useHeroName,
  useShownTitle,
} from '#features/metadata';
import {
  AvailabilityBadge,
  RailHeader,
  StarRating,
  UprightRail,
  useHeroImages,
  useIsNear,
  useLoadedFirst,
} from '#features/posters';
import { stepAlong } from '#kit/focus/remote_keys.ts';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { TitleLogo } from '#kit/images/title_logo.tsx';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { useAnimationsDisabled } from '#kit/motion/reduced_motion.ts';
import { formatLine } from '#kit/theme/formats.ts';
import { nameBesideYear } from '#text/title_names.ts';
import { useOpenFromRail } from '../use_open_from_rail.ts';
import { useUntilReopened } from '../use_opening.ts';
import styles from './featured_carousel.module.css';
import { PageDots } from './page_dots.tsx';
import { useIsOfFilmData, useRowForm } from './use_row_form.ts';

/** The trending titles, of which there must be at least one: large pages, or posters where they have no wide pictures. */
export function FeaturedCarousel({ items }: { items: readonly BackendTitle[] }) {
  const { t } = useTranslation();
  const openFromRail = useOpenFromRail();
  const isOfFilmData = useUntilReopened(useIsOfFilmData(), true);
  if (useRowForm(items) === 'wide')
    return isOfFilmData ? <FeaturedPages items={items} /> : <PicturedPages items={items} />;
  return (
    <UprightRail
      title={t('explorer.featured')}
      size="large"
      items={items}
      isUnordered={!isOfFilmData}
      onTap={(item, index) => openFromRail(item, 'trending', index)}
    />
  );
}

const PAGE_SHARE = 0.9;
const PAGE_HEIGHT = 420;

/** The pages of a list that names wide pictures itself. Those that load come first. */
function PicturedPages({ items }: { items: readonly BackendTitle[] }) {
  const { t } = useTranslation();
  const { box, isNear } = useIsNear();
  const size = { width: innerWidth * PAGE_SHARE, height: PAGE_HEIGHT };
  const ordered = useLoadedFirst(items, keyOfTitle, { isNear, size, frame: 'wide' });
  if (ordered) return <FeaturedPages items={ordered} />;
  return (
    <section ref={box} aria-label={t('explorer.featured')}>
      <RailHeader title={t('explorer.featured')} />
      <div className={styles.pager}>
        <div className={styles.page} />
      </div>
    </section>
  );
}

/** Only the pages near the view are filled. */
function FeaturedPages({ items }: { items: readonly BackendTitle[] }) {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  const openFromRail = useOpenFromRail();
  const isStill = useAnimationsDisabled();
  const { box, isNear } = useIsNear();
  const pager = useRef<HTMLDivElement>(null);
  const [page, setPage] = useState(0);
  const current = Math.min(page, items.length - 1);
  const isFilled = (index: number) => isNear && index >= current - 1 && index <= current + 2;
  const imagesOf = useHeroImages(items.filter((_, index) => isFilled(index)));

  /** The distance between two pages, which is negative in right-to-left text. */
  const pageStep = () => {
    const [first, second] = pager.current!.children as HTMLCollectionOf<HTMLElement>;
    return second ? second.offsetLeft - first!.offsetLeft : 1;
  };
  const turnTo = (index: number) => {
    if (isTvDevice) setPage(index);
    pager.current!.scrollTo({ left: index * pageStep(), behavior: isStill ? 'instant' : 'smooth' });
  };
  const pages = (focused: boolean) => (
    <div
      ref={pager}
      className={styles.pager}
      data-focused={focused || undefined}
      onScroll={({ currentTarget }) =>
        isTvDevice || setPage(Math.round(currentTarget.scrollLeft / pageStep()))
      }
    >
      {items.map((item, index) => {
        const face = isFilled(index) && <FeaturedPage item={item} images={imagesOf(item)} />;
        const shared = { className: styles.page, 'data-current': index === current || undefined };
        return isTvDevice ? (
          <div key={index} {...shared}>
            {face}
          </div>
        ) : (
          <PageButton
            key={index}
            {...shared}
            item={item}
            images={imagesOf(item)}
            onClick={() => openFromRail(item, 'trending', index)}
          >
            {face}
          </PageButton>
        );
      })}
    </div>
  );
  const shown = items[current]!;
  const name = useHeroName(shown, imagesOf(shown));
  return (
    <section ref={box} aria-label={t('explorer.featured')}>
      <RailHeader title={t('explorer.featured')} />
      <FeaturedPagerFocus
        label={name ?? shown.title}
        onOpen={() => openFromRail(shown, 'trending', current)}
        onStep={(step) => {
          if (items[current + step]) turnTo(current + step);
          return !!items[current + step];
        }}
      >
        {pages}
      </FeaturedPagerFocus>
      <PageDots
        labels={items.map(({ title }) => title)}
        current={current}
        areCardsStops
        onSelect={isTvDevice ? undefined : turnTo}
      />
    </section>
  );
}

type Images = TmdbImages | null | undefined;

const PageButton = ({
  item,
  images,
  ...button
}: ComponentProps<'button'> & { item: BackendTitle; images: Images }) => (
  <button type="button" aria-label={useHeroName(item, images) ?? item.title} {...button} />
);

interface FeaturedPagerFocusProps {
  label: string;
  onOpen: () => void;
  /** Returns false when there is no page in that direction. */
  onStep: (step: number) => boolean;
  children: (focused: boolean) => ReactNode;
}

/**
 * On a television the whole pager is one stop. A held arrow stays on the last page; a new press may leave.
 */
const FeaturedPagerFocus = ({ label, onOpen, onStep, children }: FeaturedPagerFocusProps) => (
  <TvFocusCard
    shape="bare"
    showRing={false}
    label={label}
    onSelect={onOpen}
    onKey={(event) => {
      const step = stepAlong('horizontal', event);
      return step !== 0 && (onStep(step) || event.repeat);
    }}
  >
    {children}
  </TvFocusCard>
);

function FeaturedPage({ item, images }: { item: BackendTitle; images: Images }) {
  const { t } = useTranslation();
  const scale = useTvScaleFactor();
  const { isCompactWidth } = useLayoutMetrics();
  const name = useHeroName(item, images);
  const shown = useShownTitle(item, { isWide: true });
  const [genre] = item.genres;
  return (
    <>
      {/* On a phone the card is upright, and a poster stands above the text. */}
      <TitlePicture title={shown} frame={isCompactWidth ? 'hero' : 'wide'} className={styles.picture} isNamed>
        <span className={styles.about}>
          <span className={styles.facts}>
            <StarRating rating={item.rating} />
            {formatLine([genre && genreLabel(t, genre), item.year])}
          </span>
          <TitleLogo
            logoAddress={images?.logos[0]}
            maxWidth={290 * scale}
            maxHeight={80 * scale}
            fallback={<h3 dir="auto">{name ? nameBesideYear(name, item.year) : '\u00a0'}</h3>}
          />
          {item.overview && (
            <span className={styles.overview} dir="auto">
              {item.overview}
            </span>
          )}
        </span>
      </TitlePicture>
      <span className={styles.availability}>
        <AvailabilityBadge title={item} expectedDate={item.estimatedArrival} size={28} triesAllNames />
      </span>
    </>
  );
}

import { AnimatePresence, motion } from 'motion/react';
import { type KeyboardEventHandler, memo, type ReactNode, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { isLowTierTv } from '#core/device_facts.ts';
import { RatingChip } from '#features/posters';
import { TvCatalogueButton, TvCatalogueChip } from '#kit/focus/tv_catalogue_controls.tsx';
import { TvFocusList, TvFocusScope } from '#kit/focus/tv_focus_list.tsx';
import { LabeledTextInput } from '#kit/input/labeled_text_input.tsx';
import { useKit } from '#kit/kit_services.ts';
import { TvMagnified } from '#kit/layout/tv_magnified.tsx';
import { catalogueItemKey, type HubEntry } from '../../hub_data/hub.ts';
import { HeroArtwork } from '../hub/hero_artwork.tsx';
import { entryMetaLine } from '../hub/hub_records.ts';
import type { FilterChip } from '../shared/page_state.ts';
import styles from './tv.module.css';

export const END_CLEARANCE = 80;

/** The frame of a television's catalogue page. Up and Down move between the focus lists inside it. */
export const TvCataloguePage = ({ children }: { children: ReactNode }) => (
  <TvMagnified>
    <TvFocusScope>
      <div className={styles.page}>{children}</div>
    </TvFocusScope>
  </TvMagnified>
);

export const TvChipRow = ({ chips }: { chips: readonly FilterChip[] }) =>
  chips.length > 0 && (
    <div data-focus-row>
      <TvFocusList className={styles.chips}>
        {chips.map(({ label, count, ...chip }) => (
          <TvCatalogueChip key={label} label={count ? `${label}  ${count}` : label} {...chip} />
        ))}
      </TvFocusList>
    </div>
  );

export function TvBackButton({ onTap, autofocus }: { onTap: () => void; autofocus: boolean }) {
  const { t } = useTranslation();
  return <TvCatalogueButton icon="back" label={t('catalog.back')} onTap={onTap} autofocus={autofocus} />;
}

export const TvSearchHeader = ({
  back,
  title,
  subtitle,
  searchLabel,
  query,
  onQuery,
}: {
  back: ReactNode;
  title: string;
  subtitle: string;
  searchLabel: string;
  query: string;
  onQuery: (text: string) => void;
}) => (
  <header className={styles.header}>
    {back}
    <h1>
      <bdi>{title}</bdi>
    </h1>
    <p>{subtitle}</p>
    <div className={styles.search}>
      <TvMagnified factor={1}>
        <LabeledTextInput
          value={query}
          onChange={onQuery}
          label={searchLabel}
          leadingIcon="search"
          keyboardAction="search"
        />
      </TvMagnified>
    </div>
  </header>
);

/** Holds a page's hero. */
export const TvHeroRegion = ({
  onFocusChange,
  onKeyDownCapture,
  isFaded = false,
  className,
  children,
}: {
  onFocusChange: (hasFocus: boolean) => void;
  onKeyDownCapture?: KeyboardEventHandler<HTMLElement>;
  isFaded?: boolean;
  className: string | undefined;
  children: ReactNode;
}) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: it watches the elements inside
  <div
    className={className}
    data-faded={isFaded || undefined}
    onKeyDownCapture={onKeyDownCapture}
    onFocus={() => onFocusChange(true)}
    onBlur={({ currentTarget, relatedTarget }) => {
      // The hero stays visible while the focus is on the rail or on another page.
      if (relatedTarget && currentTarget.closest(`.${styles.page}`)?.contains(relatedTarget))
        onFocusChange(currentTarget.contains(relatedTarget));
    }}
  >
    {children}
  </div>
);

/** The artwork behind a page. It cross-fades between titles, and is covered by `dimming` (0 to 1). */
export const TvHubHeroBackdrop = ({
  ref,
  dimming,
  glow,
  ...artwork
}: Parameters<typeof Artwork>[0] & { ref?: Ref<HTMLElement>; dimming: number; glow?: string }) => (
  <div
    ref={ref as Ref<HTMLDivElement>}
    className={styles.backdrop}
    data-dimmed={dimming > 0 || undefined}
    style={{ '--glow': glow }}
  >
    <Artwork {...artwork} />
    <i className={styles.dimming} style={{ opacity: dimming }} />
  </div>
);

const Artwork = memo(
  ({ entry, providedBackdrop }: { entry: HubEntry; providedBackdrop?: string | null | undefined }) => {
    const isSlow = isLowTierTv(useKit().device);
    return (
      <AnimatePresence initial={false}>
        <motion.div
          key={catalogueItemKey(entry.entry)}
          initial={{ opacity: 0 }}
          animate={{ opacity: 1 }}
          exit={{ opacity: 0 }}
          transition={{ duration: isSlow ? 0 : 0.9 }}
        >
          <HeroArtwork entry={entry} providedBackdrop={providedBackdrop} className={styles.picture} />
        </motion.div>
      </AnimatePresence>
    );
  },
);

export const TvMetaLine = ({
  entry,
  genreNames,
}: {
  entry: HubEntry;
  genreNames: ReadonlyMap<number, string>;
}) => (
  <p className={styles.meta}>
    {!!entry.rating && <RatingChip rating={entry.rating} fontSize={13} />}
    <span>{entryMetaLine(useTranslation().t, entry, genreNames)}</span>
  </p>
);

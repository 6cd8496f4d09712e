import type { ReactNode, UIEvent } from 'react';
import { useTranslation } from 'react-i18next';
import type { KnownFacts } from '#features/catalogue';
import { useArtworkAccent } from '#features/posters';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import type { DetailHeaderData } from '../../parts/header/detail_header_controller.ts';
import { POSTER_CARD } from '../../parts/header/header_image_boxes.ts';
import { DetailBackdrop } from '../../parts/header/header_parts.tsx';
import type { DetailHeader } from '../../parts/header/use_detail_header.ts';
import { ShareButton } from './share_button.tsx';
import { TitleBlock } from './title_block.tsx';
import styles from './title_page_frame.module.css';

/** A title page for touch and mouse: a hero that collapses into a bar, and the body below it. */
export function TitlePageFrame({
  header,
  title: { name, facts, headerData },
  status,
  children,
}: {
  header: DetailHeader;
  title: { readonly name: string; readonly facts: KnownFacts; readonly headerData: DetailHeaderData };
  status: 'loading' | 'failed' | 'ready';
  children: ReactNode;
}) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const { isWideLayout } = useLayoutMetrics();
  const { look, picture } = header;
  const accent = useArtworkAccent(look);
  // A phone has no room for both. A poster that is wide enough for the whole head is not shown twice.
  const fillsHead = picture.kind === 'filling';
  const hasPoster = isWideLayout
    ? !fillsHead || picture.address !== look.posterUrl
    : picture.kind === 'whole';
  const { tmdbId, kind } = headerData;
  return (
    <div
      className={`${styles.page} ${isWideLayout ? styles.wide : ''}`}
      data-status={status}
      style={{ '--artwork-colour': accent ?? undefined }}
      onScroll={followScroll}
    >
      <div className={styles.bar}>
        <IconButton glyph="back" label={t('common.back')} filled onPress={() => close()} />
        <span aria-hidden dir="auto" data-title={name} />
        {tmdbId && <ShareButton kind={kind} tmdbId={tmdbId} title={name} />}
      </div>
      <header className={styles.hero} data-shows={picture.kind}>
        <div className={styles.parallax}>
          <div className={styles.drift}>
            <DetailBackdrop header={header} />
          </div>
        </div>
        <i className={styles.scrim} />
        {isWideLayout && <i className={styles.glow} />}
        {isWideLayout && accent && <i className={styles.halo} />}
        <div className={styles.block}>
          <TitleBlock header={header} title={name} facts={facts} isLoading={status === 'loading'} />
        </div>
        {hasPoster && look.posterUrl && (
          <TitlePicture
            title={{ ...look, backdropUrl: null }}
            frame="fan"
            {...POSTER_CARD}
            className={styles.poster}
          />
        )}
      </header>
      <div className={styles.body}>{children}</div>
    </div>
  );
}

/** Writes to the two elements that move, so that scrolling renders nothing and restyles little. */
function followScroll({ currentTarget: page }: UIEvent<HTMLElement>) {
  const [bar, hero] = page.children as unknown as [HTMLElement, HTMLElement];
  const range = hero.offsetHeight - bar.offsetHeight;
  const scrolled = Math.min(Math.max(page.scrollTop, 0), range);
  bar.style.setProperty('--collapsed', `${scrolled / range}`);
  (hero.firstElementChild as HTMLElement).style.translate = `0 ${scrolled * 0.4}px`;
}

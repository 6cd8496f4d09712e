/*
 * Lays out the hero for a television: the backdrop, the texts of the current title, its place
 * among the others, and the buttons. What it shows and does comes ready from the hero it is given,
 * and it keeps no state. The block of texts has the title's id as its key and is built anew for
 * each title, while the buttons stand outside it and stay mounted.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { TvCatalogueButton } from '#kit/focus/tv_catalogue_controls.tsx';
import { TvMagnified } from '#kit/layout/tv_magnified.tsx';
import { formatLine } from '#kit/theme/formats.ts';
import { PageDots } from '../rails/page_dots.tsx';
import styles from './hero.module.css';
import { HeroBackdrop, HeroLogoOrTitle, HeroMetaLine, HeroTagline } from './hero_parts.tsx';
import { heroGenres } from './hero_rules.ts';
import type { HeroTitle } from './use_hero_title.ts';

interface TvHeroCardProps {
  hero: HeroTitle;
  /**
   * Counts from zero, while the card shows it from one: index 0 of 5 reads 1 / 5.
   */
  index: number;
  count: number;
  preview: ReactNode;
}

/** One card receives every title in turn, so that its buttons keep the focus. */
export function TvHeroCard({ hero, index, count, preview }: TvHeroCardProps) {
  const { t } = useTranslation();
  // The main button stays in place whether it plays or opens the details, so it can keep the
  // focus. The second one is missing while myList is null.
  const { item, isPlayable, myList } = hero;
  return (
    <article className={styles.tv}>
      <HeroBackdrop hero={hero} preview={preview} />
      <div className={styles.text}>
        <div key={item.id} className={styles.about}>
          {!item.resume && <p className={styles.genreLine}>{formatLine(heroGenres(t, item, 3))}</p>}
          <HeroLogoOrTitle hero={hero} width={480} height={120} />
          <HeroTagline hero={hero} />
          <HeroMetaLine item={item} />
          {hero.description && (
            <p className={styles.description} dir="auto">
              {hero.description}
            </p>
          )}
        </div>
        {count > 1 && (
          <div className={styles.position}>
            <PageDots labels={Array<string>(count).fill('')} current={index} colour="var(--hero-accent)" />
            <bdi dir="ltr">{`${index + 1} / ${count}`}</bdi>
          </div>
        )}
        {/* The buttons of the heroes of Films and Series. */}
        <TvMagnified>
          <div className={styles.buttons} data-focus-row>
            <TvCatalogueButton
              icon={isPlayable ? 'play' : 'information'}
              label={isPlayable ? hero.playLabel : t('explorer.viewDetails')}
              onTap={isPlayable ? hero.onPlay : hero.onDetails}
              autofocus
            />
            {myList && (
              <TvCatalogueButton
                icon={myList.isAdded ? 'watchLaterOn' : 'watchLaterOff'}
                label={t(myList.isAdded ? 'playerControls.saved' : 'playerControls.toWatch')}
                onTap={myList.toggle}
              />
            )}
          </div>
        </TvMagnified>
      </div>
    </article>
  );
}

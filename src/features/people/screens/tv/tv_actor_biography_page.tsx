import { useTranslation } from 'react-i18next';
import { TvButton } from '#kit/focus/tv_controls.tsx';
import { TvFocusList, useTvFocusSectionChain, useTvFocusSections } from '#kit/focus/tv_focus_list.tsx';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { revealInPage, TvDetailPageFrame, TvPageHeader } from '#kit/tv_detail/tv_detail_frame.tsx';
import { biographyChunks } from '../../data/person_texts.ts';
import styles from './tv_actor_biography_page.module.css';

/** A remote cannot scroll text, so each block of it takes the focus. */
export function TvActorBiographyPage({
  name,
  biography,
  hasBackButton,
}: {
  name: string;
  biography: string;
  hasBackButton: boolean;
}) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const chain = useTvFocusSectionChain();
  const sections = useTvFocusSections();
  const chunks = biographyChunks(biography);
  return (
    <TvDetailPageFrame chain={chain}>
      <TvPageHeader className={styles.header}>
        {hasBackButton && (
          <TvFocusList section={0} itemCount={1} className={styles.back}>
            {(nodeAt) => (
              <TvButton
                icon="back"
                label={t('catalog.back')}
                height={44}
                fontSize={17}
                focusNode={nodeAt(0)}
                onPressed={() => close()}
              />
            )}
          </TvFocusList>
        )}
        <small>{t('actorFilmography.biography')}</small>
        <h1>{name}</h1>
      </TvPageHeader>
      <div data-scrolls-itself>
        <TvFocusList
          axis="vertical"
          section={1}
          sections={sections}
          itemCount={chunks.length}
          className={styles.text}
          onFocusChange={(index) => revealInPage(sections.sectionFocusNode(index).element!, 0.3)}
        >
          {(nodeAt) =>
            chunks.map((chunk, index) => (
              <TvFocusable key={index} focusNode={nodeAt(index)} autofocus={index === 0}>
                {(focused) => (
                  <p dir="auto" data-focused={focused || undefined}>
                    {chunk}
                  </p>
                )}
              </TvFocusable>
            ))
          }
        </TvFocusList>
      </div>
    </TvDetailPageFrame>
  );
}

/*
 * Draws the texts at the top of a television title page: the heading with its facts, and a short
 * synopsis. The synopsis is laid out first and measured afterwards, and only a text that is cut
 * off becomes focusable. Pressing it pushes a reader with the whole text as a route of its own.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { KnownFacts } from '#features/catalogue';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { tvFadeRoute } from '#kit/navigation/routes.tsx';
import { TvClampedText, TvMetaLine } from '#kit/tv_detail/tv_detail_texts.tsx';
import { TvTextReader } from '#kit/tv_detail/tv_text_reader.tsx';
import { nameBesideYear } from '#text/title_names.ts';
import { useTitleFacts } from '../../data/title_facts.ts';
import { useTitles } from '../../titles_services.ts';
import styles from './tv_title_header.module.css';

/**
 * Also the width of the load failure that can stand in the synopsis's place on the page.
 */
export const SYNOPSIS_WIDTH = 700;

interface HeadingProps {
  kicker: string;
  title: string;
  place: 'tv' | 'tvColumn';
  facts: KnownFacts;
}

export function TvTitleHeading({ kicker, title, place, facts }: HeadingProps) {
  const parts = useTitleFacts(place, facts).map(({ id, text }) => (id === 'rating' ? `★ ${text}` : text));
  return (
    <div className={styles.heading}>
      <small>{kicker}</small>
      <h1 dir="auto">{nameBesideYear(title, facts.year)}</h1>
      <TvMetaLine parts={parts} />
    </div>
  );
}

/** Two lines of the synopsis. When there is more, they take the focus and OK opens the whole text. */
export function TvDetailSynopsis({ text, title }: { text: string | null | undefined; title: string }) {
  const { t } = useTranslation();
  const { navigator } = useTitles();
  const synopsis = text?.trim() ?? '';
  // Sits on the outer element, which stays mounted when the content switches between the plain and
  // the focusable form, so measuring works in both.
  const box = useRef<HTMLDivElement>(null);
  const [overflows, setOverflows] = useState(false);
  useLayoutEffect(() => {
    let isCurrent = true;
    // The factor is a tolerance. Before scaling, two lines are 2 × 18 × 1.35 = 48.6 high and the
    // limit is about 60.8, which a third line exceeds with 72.9.
    const measure = () => {
      const lines = isCurrent && box.current?.querySelector('p');
      // Tall letters can reach a little below the last line.
      if (lines) setOverflows(synopsis !== '' && lines.scrollHeight > lines.clientHeight * 1.25);
    };
    measure();
    // A font that arrives late can break the lines elsewhere, so the text is measured again.
    // isCurrent keeps this late call from acting after an unmount or for an older synopsis.
    void document.fonts?.ready.then(measure);
    return () => {
      isCurrent = false;
    };
  }, [synopsis]);

  const open = () =>
    void navigator.push(
      <TvTextReader heading={t('mediaDetail.synopsis')} title={title} text={synopsis} />,
      tvFadeRoute,
    );
  const lines = (focused: boolean) => (
    <div className={styles.lines} data-focused={focused || undefined}>
      <TvClampedText text={synopsis} maxLines={2} fontSize={18} lineHeight={1.35} width={SYNOPSIS_WIDTH} />
    </div>
  );
  return (
    <div ref={box} className={styles.synopsis}>
      {overflows ? (
        <TvFocusList>
          <TvFocusable onActivate={open}>{lines}</TvFocusable>
        </TvFocusList>
      ) : (
        lines(false)
      )}
    </div>
  );
}

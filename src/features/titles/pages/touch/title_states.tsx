import { useTranslation } from 'react-i18next';
import { TagChipWrap, TintedChip } from '#kit/controls/small_controls.tsx';
import { EmptyState, type PanelAction } from '#kit/panels/panels.tsx';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import type { MediaCredits } from '#provider/catalogue/media_credits.ts';
import { Inset } from '../../parts/sections.tsx';

/**
 * Passed to the chip wrap as its `maximum`; the full list of keywords is handed over uncut.
 */
const MOST_KEYWORDS = 8;

/** Stands in for the buttons. */
export const ActionsLoading = () => (
  <Inset>
    <div style={{ maxWidth: 860 }}>
      <ShimmerBox height={54} radius={16} />
    </div>
  </Inset>
);

/** Stands in for the first sections. */
export function TitleLoading() {
  // The shimmer boxes contain no text, so the translated label is what names the loading state to
  // a screen reader.
  const { t } = useTranslation();
  return (
    <Inset>
      <div role="status" aria-label={t('common.loading')} style={{ display: 'grid', gap: 20, maxWidth: 860 }}>
        <ShimmerBox height={200} radius={20} />
        <ShimmerBox height={130} radius={20} />
      </div>
    </Inset>
  );
}

/**
 * Retry comes first and the caller's `actions` follow in their order. Without any, retry is the
 * only button.
 */
export function TitleLoadFailed({
  title,
  text,
  onRetry,
  actions = [],
}: {
  title: string;
  text?: string;
  onRetry: () => void;
  actions?: readonly PanelAction[];
}) {
  const { t } = useTranslation();
  return (
    <EmptyState
      glyph="loadFailed"
      title={title}
      text={text}
      actions={[{ label: t('common.retry'), onPress: onRetry }, ...actions]}
    />
  );
}

/** One piece of trivia and the title's keywords. */
export function XrayHighlights({ xray }: { xray: MediaCredits | null | undefined }) {
  // Takes the first trivia text that is not blank: from "  " and "Shot in 20 days" it picks the
  // second. Null credits or blank entries alone give undefined.
  const highlight = xray?.trivia.map(({ text }) => text.trim()).find(Boolean);
  // Either a highlight or one keyword is enough to show the block. Null credits have neither, so
  // nothing is rendered.
  if (!highlight && !xray?.keywords.length) return null;
  return (
    <Inset>
      <div style={{ display: 'grid', gap: 14 }}>
        {highlight && (
          <TintedChip>
            <bdi>{highlight}</bdi>
          </TintedChip>
        )}
        <TagChipWrap tags={xray?.keywords ?? []} maximum={MOST_KEYWORDS} />
      </div>
    </Inset>
  );
}

import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useAnimationsDisabled } from '#kit/motion/reduced_motion.ts';
import { EmptyState } from '#kit/panels/panels.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { DashedOutlineBox } from '#kit/pressable/small_views.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { AgendaPoster } from '../../cards/agenda_vod_card.tsx';
import { FollowCrest } from '../../cards/crests.tsx';
import { KIND_COLOURS } from '../../cards/small_views.tsx';
import type { FollowEntity } from '../../data/records.ts';
import { shortTeamName } from '../../data/sports_names.ts';
import type { AgendaLayoutProps } from '../agenda_model.ts';
import { agendaFilterLabel } from '../agenda_texts.ts';
import styles from './agenda_parts.module.css';

export function AgendaErrorView({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <EmptyState
      glyph="loadFailed"
      text={t('discovery.agenda.error')}
      actions={[{ label: t('discovery.common.retry'), onPress: onRetry }]}
    />
  );
}

interface FilterBarProps {
  options: readonly string[];
  filter: string | null;
  onChange: (filter: string | null) => void;
}

export function AgendaFilterBar({ options, filter, onChange }: FilterBarProps) {
  const { t } = useTranslation();
  if (options.length === 0) return null;
  return (
    <div className={styles.filters}>
      {[null, ...options].map((option) => (
        <PressableSurface
          key={option}
          onTap={() => onChange(option)}
          pressed={option === filter}
          cornerRadius={999}
          shape="button"
          showRing={false}
        >
          {(focused) => (
            <span
              className={styles.chip}
              data-selected={option === filter || undefined}
              data-focused={focused || undefined}
            >
              {agendaFilterLabel(t, option)}
            </span>
          )}
        </PressableSurface>
      ))}
    </div>
  );
}

/** The first follows' crests, as the way to the follow picker. */
export function FollowedCrestsButton({
  follows,
  onTap,
  large = false,
}: {
  follows: readonly FollowEntity[];
  onTap: () => void;
  large?: boolean;
}) {
  const { t } = useTranslation();
  return (
    <PressableSurface
      onTap={onTap}
      cornerRadius={12}
      shape="button"
      showRing={false}
      label={t('discovery.agenda.manage')}
    >
      {(focused) => (
        // A team without a crest shows its initials, which are no part of the button's name.
        <span
          className={styles.crests}
          data-large={large || undefined}
          data-focused={focused || undefined}
          aria-hidden
        >
          {follows.slice(0, 4).map((follow) => (
            <span key={follow.id} className={styles.crest}>
              <FollowCrest follow={follow} size={large ? 25 : 22} />
            </span>
          ))}
          <span className={styles.add}>
            <AppIcon glyph="add" size="65%" />
          </span>
        </span>
      )}
    </PressableSurface>
  );
}

/**
 * The follows as chips. The compact form shortens names, and offers to follow more only while there are none.
 */
export function FollowChips({
  content: { follows },
  actions,
  isCompact = false,
}: AgendaLayoutProps & { isCompact?: boolean }) {
  const { t } = useTranslation();
  return (
    <section className={styles.follows}>
      <header>
        <h2>{t('discovery.follow.youFollowShort')}</h2>
        <button type="button" onClick={actions.openFollowPicker}>
          {t('discovery.agenda.manage')}
        </button>
      </header>
      <div>
        {follows.map((follow) => (
          <button key={follow.id} type="button" onClick={() => actions.openFollowSettings(follow)}>
            <FollowCrest follow={follow} size={18} />
            {isCompact ? shortTeamName(follow.name, follow.entityType) : follow.name}
          </button>
        ))}
        {(!isCompact || follows.length === 0) && (
          <button type="button" onClick={actions.openFollowPicker}>
            <AppIcon glyph="add" size={18} />
            {t('discovery.agenda.followMore')}
          </button>
        )}
      </div>
    </section>
  );
}

export const DOT_COLOURS = { sport: '#00d9ff', episode: KIND_COLOURS.episode, movie: KIND_COLOURS.movie };

export function AgendaLegend({ withLive = false }: { withLive?: boolean }) {
  const { t } = useTranslation();
  const entry = (background: string, text: string) => (
    <li>
      <i style={{ background }} />
      {text}
    </li>
  );
  return (
    <ul className={styles.legend}>
      {entry(DOT_COLOURS.sport, t('discovery.agenda.legendSport'))}
      {entry(DOT_COLOURS.episode, t('discovery.agenda.legendEpisode'))}
      {entry(DOT_COLOURS.movie, t('discovery.agenda.legendMovie'))}
      {withLive && entry('var(--live-colour)', t('discovery.agenda.legendLive'))}
    </ul>
  );
}

const UNFOLD_MS = 220;

/** Suggested titles, folded away until the viewer asks for them. */
export function AgendaSuggestions({ content: { suggestions }, actions }: AgendaLayoutProps) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const { isTvDevice } = useKit().device;
  const width = isTvDevice ? 130 : 100;
  const { bottomBarClearance } = useLayoutMetrics();
  const [isExpanded, setIsExpanded] = useState(false);
  const section = useRef<HTMLElement>(null);
  const behavior = useAnimationsDisabled() ? 'instant' : 'smooth';
  useEffect(() => {
    if (!isExpanded) return;
    // At the end of the list the titles unfold below the visible part.
    const show = () => section.current?.scrollIntoView({ block: 'nearest', behavior });
    const timer = setTimeout(show, UNFOLD_MS);
    return () => clearTimeout(timer);
  }, [isExpanded, behavior]);
  if (suggestions.length === 0) return null;
  return (
    <section
      ref={section}
      className={styles.suggestions}
      style={{ scrollMarginBottom: isTvDevice ? undefined : bottomBarClearance }}
    >
      <PressableSurface
        onTap={() => setIsExpanded(!isExpanded)}
        pressed={isExpanded}
        cornerRadius={14}
        shape="list"
        showRing
      >
        {() => (
          <DashedOutlineBox colour="#ffffff2e">
            <span className={styles.toggle}>
              <AppIcon glyph="sparkle" size="1.3em" colour="var(--light-accent-colour)" />
              <span>{t('discovery.agenda.suggestions', { count: suggestions.length })}</span>
              <b>{t(isExpanded ? 'discovery.agenda.hide' : 'discovery.agenda.show')}</b>
            </span>
          </DashedOutlineBox>
        )}
      </PressableSurface>
      <div className={styles.fold} data-open={isExpanded || undefined}>
        <div>
          {isExpanded &&
            suggestions.map((item) => (
              <PressableSurface
                key={item.id}
                onTap={() => actions.openCalendarAgendaItem(item)}
                cornerRadius={10}
              >
                {() => (
                  <span className={styles.suggestion}>
                    <AgendaPoster address={item.posterUrl} width={width} height={width * 1.45} radius={10} />
                    <b dir="auto">{item.title}</b>
                    <small>{formatDateLocalized('EEE d MMM', new Date(item.date))}</small>
                  </span>
                )}
              </PressableSurface>
            ))}
        </div>
      </div>
    </section>
  );
}

/*
 * Shows the chosen film, episode or appearance in full: a large poster, the kind, title, episode
 * code, status and date, then a button and the description. It shares the poster with the agenda
 * row and the wording with `calendar_item_texts.ts`. It holds no state; opening the title is left
 * to the caller's `onOpen`.
 */
import { useTranslation } from 'react-i18next';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import type { CalendarAgendaItem } from '../data/calendar_agenda_item.ts';
import { AgendaPoster } from './agenda_vod_card.tsx';
import styles from './agenda_vod_pane.module.css';
import { calendarItemStatus, episodeCode } from './calendar_item_texts.ts';

/**
 * Endings of translation keys under `discovery.agenda`. `as const` keeps them literal, so the key
 * built from them is a union of known keys instead of a plain string.
 */
const KIND_LABELS = { episode: 'legendEpisode', movie: 'legendMovie', star: 'filterMovies' } as const;

/** The details of a film, an episode or an appearance, beside the agenda's list. */
export function AgendaVodPane({
  item,
  onOpen,
  tv = false,
}: {
  item: CalendarAgendaItem;
  onOpen: () => void;
  tv?: boolean;
}) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  // Multiplies the design units before `SportsImage` applies its own factor, so on a television
  // the poster asks for 168 by 252 instead of 140 by 210.
  const scale = tv ? 1.2 : 1;
  // Null for anything but an episode with both numbers, and the line is then left out.
  const code = episodeCode(t, item);
  const status = calendarItemStatus(t, item);
  // Either id is enough. With neither, the button is still drawn but receives no tap handler.
  const canOpen = item.tmdbId !== null || item.actorTmdbId !== null;
  return (
    <article className={styles.pane} data-tv={tv || undefined}>
      <div className={styles.top}>
        <AgendaPoster address={item.posterUrl} width={140 * scale} height={210 * scale} radius={12} />
        <div className={styles.facts}>
          <p className={styles.kind}>{t(`discovery.agenda.${KIND_LABELS[item.kind]}`)}</p>
          <h2>
            <bdi>{item.title}</bdi>
          </h2>
          {code && <p className={styles.code}>{code}</p>}
          <p className={styles.status} style={{ color: status.colour }}>
            {status.text}
          </p>
          <p className={styles.date}>{formatDateLocalized('EEEE d MMMM', new Date(item.date))}</p>
          <PressableSurface onTap={canOpen ? onOpen : undefined} cornerRadius={12} shape="button">
            {() => (
              <span className={styles.button}>
                <AppIcon glyph={item.available ? 'play' : 'information'} size="1.4em" />
                {t(item.available ? 'common.watch' : 'discovery.match.openDetails')}
              </span>
            )}
          </PressableSurface>
        </div>
      </div>
      {item.description && (
        <p className={styles.description} dir="auto">
          {item.description}
        </p>
      )}
    </article>
  );
}

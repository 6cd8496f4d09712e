/*
 * Draws the card of an expected title in one of two states: in the playlist, or still counting
 * down. The event's own match or a catalogue lookup decides the state, which then sets the badges,
 * the status line and the haptic. The texts come from the shared event labels, and a label that
 * comes back empty drops its chip instead of leaving a blank one.
 */
import { useTranslation } from 'react-i18next';
import { useCatalogueMatcher } from '#features/catalogue';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { mediumHaptic } from '#kit/motion/haptics.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { formatList } from '#kit/theme/formats.ts';
import { isEventMatched, titleKindOfEvent } from '../../data/calendar/event_state.ts';
import { useEventLabels } from '../use_event_labels.ts';
import { CardSurface, type EventCardProps } from './card_surface.tsx';
import { useEventLook } from './event_artwork.tsx';
import styles from './predicted_availability_card.module.css';

/** A film, an episode or a favourite actor's title, with the time until it should be in the playlist. */
export function PredictedAvailabilityCard({ event, onTap, density: _, ...surface }: EventCardProps) {
  const { t } = useTranslation();
  const labels = useEventLabels();
  const matcher = useCatalogueMatcher();
  // The hook returns a function, which is then applied to this event to get the picture's title.
  const look = useEventLook()(event);
  const { eventType, tmdbId, title, metadata } = event;
  const isStar = eventType === 'starAppearance';
  // Kept apart from the event type: a star appearance whose title is a film gets the film chip,
  // but it is not looked up in the catalogue.
  const isMovie = titleKindOfEvent(event) === 'movie';
  // A series in the playlist says nothing about its new episode, so only films are looked up.
  const isAvailable =
    isEventMatched(event) ||
    (eventType === 'movieRelease' &&
      tmdbId !== null &&
      matcher.availability({ kind: 'movie', tmdbId }) === 'listed');
  const kind = t(isMovie ? 'predictedVod.movie' : 'predictedVod.series');
  // Null when the event has no `delayDays`. A delay of 0 still gives a text and therefore a chip.
  const delay = labels.releaseDelay(event);
  // With no names the formatted list is an empty string, so the star chip is left out.
  const starNames = labels.starNames(event);
  // Serves twice, as the chip's icon and as the tone that its styles select on.
  const glyph = isMovie ? 'film' : 'series';
  // The haptic comes before the handler and marks a title that is there to watch. A tap on a
  // countdown card still reaches `onTap`, without it.
  const open = () => {
    if (isAvailable) mediumHaptic();
    onTap();
  };

  return (
    <CardSurface {...surface} label={formatList(t, [title, kind])} onTap={open}>
      <div className={styles.card}>
        <TitlePicture title={look} frame="wide" isNamed className={styles.picture}>
          <span className={styles.texts}>
            <div className={styles.badges}>
              <Chip tone={glyph} text={kind} />
              {isStar && starNames && <Chip tone="star" glyph="star" text={starNames} />}
              {metadata.source === 'recommendation' && (
                <Chip tone="film" glyph="sparkle" text={t('predictedVod.forYou')} />
              )}
              {isAvailable && (
                <Chip tone="arrived" glyph="checkCircle" text={t('availabilityBadge.available')} />
              )}
            </div>
            <h4 className={styles.title}>
              <bdi>{title}</bdi>
            </h4>
            {isStar && metadata.character && (
              <p className={styles.role}>{`${t('predictedVod.asRole')} ${metadata.character}`}</p>
            )}
            {isAvailable ? (
              <div className={styles.status}>
                <Chip tone="available" glyph="play" text={t('predictedVod.availableNow')} />
                <small>{event.playlistName}</small>
              </div>
            ) : (
              <div className={styles.status}>
                <Chip tone="countdown" glyph="time" text={labels.releaseCountdown(event)} />
                {delay && <Chip tone="delay" text={delay} />}
                <small>{labels.shortDate(event)}</small>
              </div>
            )}
          </span>
        </TitlePicture>
      </div>
    </CardSurface>
  );
}

/**
 * The tone is written to `data-tone`, so the colours belong to the stylesheet. The icon is sized
 * in em and follows the size of the chip's text.
 */
const Chip = ({ tone, glyph, text }: { tone: string; glyph?: Glyph; text: string }) => (
  <span className={styles.chip} data-tone={tone}>
    {glyph && <AppIcon glyph={glyph} size="1.15em" />}
    <span>{text}</span>
  </span>
);

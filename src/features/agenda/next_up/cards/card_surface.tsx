import type { ReactNode } from 'react';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import type { CalendarEvent } from '../../data/calendar/calendar_event.ts';
import styles from './card_surface.module.css';

/** A card takes the width of its parent, and the height in `--card-height` when that is set. */
export interface EventCardProps {
  event: CalendarEvent;
  onTap: () => void;
  /** How much room a match has: 'dense' below a height of 320, 'compact' below 220. */
  density?: 'full' | 'dense' | 'compact';
  autofocus?: boolean;
}

export const CardSurface = ({
  children,
  ...surface
}: Pick<EventCardProps, 'onTap' | 'autofocus'> & { label: string; children: ReactNode }) => (
  <div className={styles.card}>
    <PressableSurface shape="landscape" cornerRadius={20} showRing {...surface}>
      {() => children}
    </PressableSurface>
  </div>
);

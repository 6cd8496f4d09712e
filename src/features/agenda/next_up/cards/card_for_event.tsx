/*
 * Chooses the card component for a calendar event: releases get the predicted availability card,
 * all others EventCard. The tap handler is added here, so callers pass the remaining props, which
 * go through unchanged.
 */
import { isRelease } from '../../data/calendar/event_state.ts';
import { useOpenEvent } from '../use_open_event.tsx';
import type { EventCardProps } from './card_surface.tsx';
import { EventCard } from './event_card.tsx';
import { PredictedAvailabilityCard } from './predicted_availability_card.tsx';

/** The card of any event. It opens the event when pressed. */
export function CardForEvent(props: Omit<EventCardProps, 'onTap'>) {
  const openNextUpEvent = useOpenEvent();
  const Card = isRelease(props.event) ? PredictedAvailabilityCard : EventCard;
  return <Card {...props} onTap={() => openNextUpEvent(props.event)} />;
}

import { useState } from 'react';
import { startOfDay, startOfMonth } from '#core/days.ts';

/**
 * The day and the month on show, as local midnights. Without a choice of the viewer they follow the clock.
 */
export function useChosenDay(now: number) {
  const today = startOfDay(now);
  const [chosenDay, setChosenDay] = useState<number | null>(null);
  const [chosenMonth, showMonth] = useState<number | null>(null);
  const selectedDay = chosenDay ?? today;
  return {
    selectedDay,
    month: chosenMonth ?? startOfMonth(selectedDay),
    showMonth,
    selectDay(day: number) {
      setChosenDay(day === today ? null : day);
      showMonth(null);
    },
  };
}

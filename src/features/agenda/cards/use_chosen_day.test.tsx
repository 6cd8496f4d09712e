import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useChosenDay } from './use_chosen_day.ts';

it('moves on to the new day and month, unless the viewer has chosen others', () => {
  const [today, tomorrow, other] = [new Date(2027, 2, 31), new Date(2027, 3, 1), new Date(2027, 2, 9)].map(
    Number,
  );
  const { result, rerender } = renderHook(useChosenDay, { initialProps: today! });
  rerender(tomorrow!);
  expect([result.current.selectedDay, result.current.month]).toEqual([tomorrow, tomorrow]);
  act(() => result.current.selectDay(other!));
  rerender(today!);
  expect(result.current.selectedDay).toBe(other);
});

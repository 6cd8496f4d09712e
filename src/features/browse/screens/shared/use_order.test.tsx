import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useOrder } from './use_order.ts';

it('takes the first order offered, and keeps it when further titles offer another', () => {
  const { result, rerender } = renderHook(useOrder<string>, { initialProps: [] as string[] });
  rerender(['year', 'az']);
  rerender(['recent', 'year', 'az']);
  expect(result.current[0]).toBe('year');
  act(() => result.current[1]('az'));
  expect(result.current[0]).toBe('az');
});

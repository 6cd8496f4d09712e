import { render } from '@testing-library/react';
import { useLayoutEffect, useRef } from 'react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { ServicesProvider } from '#kit/services_context.ts';
import { useClearOfFocus } from './use_clear_of_focus.ts';

function Card() {
  return <section ref={useClearOfFocus(true).card} />;
}

function Page({ hasCard }: { hasCard: boolean }) {
  const button = useRef<HTMLButtonElement>(null);
  useLayoutEffect(() => {
    if (!hasCard) button.current!.focus();
  }, [hasCard]);
  return (
    <>
      <button type="button" ref={button} />
      {hasCard && <Card />}
    </>
  );
}

it('bears that the focus moves because the card has gone', () => {
  const failed = vi.fn();
  addEventListener('error', failed);
  onTestFinished(() => removeEventListener('error', failed));
  const { rerender } = render(<Page hasCard />, {
    wrapper: ({ children }) => (
      <ServicesProvider value={{ device: { isTvDevice: true } }}>{children}</ServicesProvider>
    ),
  });
  rerender(<Page hasCard={false} />);
  expect(failed).not.toHaveBeenCalled();
});

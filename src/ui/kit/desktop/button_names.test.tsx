import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ButtonNames } from './button_names.tsx';

it('names a drawing under the mouse', async () => {
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 20, 20));
  render(
    <>
      <svg role="img" aria-label="Online" />
      <ButtonNames />
    </>,
  );
  fireEvent.pointerOver(screen.getByRole('img'), { pointerType: 'mouse' });
  expect(await screen.findByText('Online')).toBeDefined();
});

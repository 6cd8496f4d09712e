import { fireEvent, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { LiveTvScreen } from '../../index.ts';

it('opens the guide at once, while its programmes are still loading', async () => {
  // jsdom has none.
  Element.prototype.scrollIntoView = () => {};
  onTestFinished(() => void Reflect.deleteProperty(Element.prototype, 'scrollIntoView'));
  const { container } = await renderSignedIn(<LiveTvScreen isActive onAddPlaylist={() => {}} />, {
    prepare: async ({ liveTv }) => {
      vi.spyOn(liveTv, 'hasGuideData', 'get').mockReturnValue(false);
      vi.spyOn(liveTv, 'isGuideLoading', 'get').mockReturnValue(true);
    },
  });
  fireEvent.click(await screen.findByRole('button', { name: 'Guide' }));
  // The ruler of the grid
  await vi.waitFor(() => expect(container.querySelector('time')).not.toBeNull());
});

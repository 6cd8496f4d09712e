import { expect, it } from 'vitest';
import { renderWith } from '#app/testing/render_with.tsx';
import { ChannelMonogram } from './channel_logo.tsx';

it.each([
  ['BBC Two HD', 56, 56, 'BBC\nTwo'],
  ['BBC Two HD', 52, 34, 'BBC\nTwo'],
  ['BBC Two HD', 58, 22, 'BBC Two'],
  ['Channel 4', 56, 56, 'C 4'],
  ['France 2', 56, 56, 'France\n2'],
  ['Euronews', 56, 56, 'Euro'],
])('writes %s into %d × %d pixels as %j', async (name, width, height, text) => {
  const { container } = await renderWith(
    <ChannelMonogram channel={{ name }} width={width} height={height} />,
  );
  expect(container.textContent).toBe(text);
});

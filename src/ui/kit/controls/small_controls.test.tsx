import { expect, it } from 'vitest';
import { renderWith } from '#app/testing/render_with.tsx';
import { MINUTE_MS } from '#core/days.ts';
import { MeasurementAgeBadge, StepProgressHeader, TagChipWrap } from './small_controls.tsx';

it.each([
  [null, 'Time unknown'],
  [24 * 60, '1 day ago'],
])('something measured %s minutes ago is from "%s"', async (minutes, text) => {
  const measuredAt = minutes === null ? null : new Date(Date.now() - minutes * MINUTE_MS);
  const { container } = await renderWith(<MeasurementAgeBadge fresh={false} measuredAt={measuredAt} />);
  expect(container.textContent).toBe(text);
});

it('shows the first tags that say something, and nothing without any', async () => {
  const { container, rerender } = await renderWith(
    <TagChipWrap tags={[' ', ' Drama ', 'War', 'Crime']} maximum={2} />,
  );
  expect([...container.querySelectorAll('li')].map((tag) => tag.textContent)).toEqual(['Drama', 'War']);
  rerender(<TagChipWrap tags={['']} maximum={2} />);
  expect(container.innerHTML).toBe('');
});

it('has an empty track without steps', async () => {
  const { container } = await renderWith(<StepProgressHeader index={0} labels={[]} />);
  expect(container.querySelector('i')).toBeNull();
});

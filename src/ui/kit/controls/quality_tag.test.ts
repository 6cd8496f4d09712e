import { expect, it } from 'vitest';
import { qualityBadgeColour } from './quality_tag.tsx';

it('has one colour for each class, however the label writes it', () => {
  const classes = ['UHD 4K', '3D', 'fhd+ Full HD 1080p', 'HD 720p', 'SD'].map((label) =>
    qualityBadgeColour(label),
  );
  expect(new Set(classes).size).toBe(5);
  expect(['UHD', '4k', 'FHD+', 'Full HD', '720p', ''].map(qualityBadgeColour)).toEqual(
    [0, 0, 2, 2, 3, 4].map((at) => classes[at]),
  );
});

/*
 * Checks the text on the closed quality chip for a known stream, an unclear one and one not yet
 * known, with and without the automatic choice.
 */
import { screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderWith } from '#app/testing/render_with.tsx';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { offeredQualities } from '../live/offered_qualities.ts';
import { QualityMenu } from './quality_menu.tsx';
import type { TouchControls } from './touch_controls.ts';

/**
 * Builds one version; backup and unknown quality are the exceptions that a case must ask for.
 */
const streamOf = (streamId: number, quality: string, { isBackup = false, qualityKnown = true } = {}) => ({
  streamId,
  quality,
  isBackup,
  qualityKnown,
  label: '',
  rank: 0,
});
/**
 * The cast lets the channel carry nothing but its versions.
 */
const channel = {
  versions: [
    streamOf(1, 'FHD'),
    streamOf(2, 'SD', { qualityKnown: false }),
    streamOf(3, 'HD', { isBackup: true }),
    streamOf(4, 'Director’s cut'),
  ],
} as unknown as LiveChannel;

it.each([
  [1, true, 'Auto · 1080p'],
  [2, false, 'SD'],
  // The provider does not say how good it is.
  [4, false, 'Quality'],
  // A portal has not given the address yet.
  [null, true, 'Auto'],
  [null, false, 'Quality'],
])('names stream %s (automatic: %s) "%s"', async (currentStreamId, isAutomatic, label) => {
  // An empty object can stand in for the controls because the menu is never opened, so `hold` is
  // not called.
  await renderWith(
    <QualityMenu
      controls={{} as TouchControls}
      title="Quality"
      options={offeredQualities(channel)}
      currentStreamId={currentStreamId}
      isAutomatic={isAutomatic}
      isBusy={false}
      onChoose={() => {}}
    />,
  );
  expect(screen.getByRole('button').textContent).toBe(label);
});

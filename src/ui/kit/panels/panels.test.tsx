/*
 * Checks when the offline panel offers the downloads, and that it offers a retry in each case.
 * Buttons are found by their English names, so a changed translation breaks the test.
 */
import { screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderWith } from '#app/testing/render_with.tsx';
import { OfflineEmptyState } from './panels.tsx';

// Television, downloads, expected button. The last row shows that a television wins over a handler
// that was passed.
it.each([
  [false, true, true],
  [false, false, false],
  [true, true, false],
])(
  'offline (television: %s, downloads: %s) leads to downloads: %s',
  async (isTvDevice, hasDownloads, leads) => {
    await renderWith(
      <OfflineEmptyState onRetry={vi.fn()} onViewDownloads={hasDownloads ? vi.fn() : undefined} />,
      {
        device: { isTvDevice, performanceTier: 'high' },
      },
    );
    expect(screen.getByRole('button', { name: 'Check again' })).toBeTruthy();
    expect(screen.queryAllByRole('button', { name: 'See my downloads' })).toHaveLength(leads ? 1 : 0);
  },
);

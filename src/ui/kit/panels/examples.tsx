/*
 * Supplies the gallery's demos of the panels for empty, failed, offline and stalled states. The
 * handlers do nothing, except in the stall demo, which writes the name of the last action into an
 * output.
 */
import { useState } from 'react';
import type { Examples } from '../gallery/examples.ts';
import { EmptyState, ErrorBox, LoadFailedPanel, OfflineEmptyState, PlayerStallPanel } from './panels.tsx';

const nothing = () => {};

const Empty = () => (
  <EmptyState
    glyph="favouriteOff"
    title="No favourites yet"
    text="What you mark with a heart is kept here."
    actions={[
      { label: 'Browse films', onPress: nothing },
      { label: 'Later', onPress: nothing },
    ]}
  />
);

/**
 * With and without a handler for downloads. On a television both look the same, because the panel
 * ignores that handler there.
 */
const Offline = () => (
  <>
    <OfflineEmptyState onRetry={nothing} onViewDownloads={nothing} />
    <OfflineEmptyState onRetry={nothing} />
  </>
);

/**
 * The positioned box of 380 px takes the place of the player that the panel covers.
 */
function Stall() {
  const [told, setTold] = useState('');
  return (
    <div style={{ position: 'relative', height: 380 }}>
      <output>{told}</output>
      <PlayerStallPanel onRetry={() => setTold('Retried')} onClose={() => setTold('Closed')} />
    </div>
  );
}

export default {
  EmptyState: Empty,
  LoadFailedPanel: () => <LoadFailedPanel onRetry={nothing} />,
  OfflineEmptyState: Offline,
  PlayerStallPanel: Stall,
  ErrorBox: () => <ErrorBox text="This address does not answer. Check it, and try again." />,
} satisfies Examples;

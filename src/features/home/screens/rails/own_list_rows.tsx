import { useMemo } from 'react';
import { useListRows } from '#features/browse';
import { linkToTitle } from '#features/catalogue';
import type { HomeFeed } from '#features/metadata';
import { UprightRail, useIsNear } from '#features/posters';
import { useHome } from '../../home_services.ts';

const MOST_ROWS = 3;

/** Goes on with rows of the playlist's own where film data have no more to say, once the viewer comes near. */
export function OwnListRows({ feed }: { feed: HomeFeed }) {
  const { box, isNear } = useIsNear();
  return isNear ? <Rows feed={feed} /> : <div ref={box} />;
}

function Rows({ feed: { heroes, trending, newReleases } }: { feed: HomeFeed }) {
  const { titleLinks } = useHome();
  const above = useMemo(() => [...heroes, ...trending, ...newReleases], [heroes, trending, newReleases]);
  return useListRows(above, MOST_ROWS).map(({ title, entries }) => (
    <UprightRail
      key={title}
      title={title}
      items={entries}
      isUnordered
      onTap={({ entry }) => void titleLinks.open('title', linkToTitle(entry))}
    />
  ));
}

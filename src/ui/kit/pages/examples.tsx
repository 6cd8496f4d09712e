/*
 * Supplies the gallery's demos of the full-page components, keyed by name. PageFrame and
 * IptvGuideScreen read the current route in order to close themselves, so they are not drawn in
 * place: a button pushes them with the navigator. NoticePage needs no route and is shown inline.
 */
import { type ReactNode, useState } from 'react';
import { ActionButton } from '../controls/action_button.tsx';
import { IconButton } from '../controls/icon_button.tsx';
import type { Examples } from '../gallery/examples.ts';
import { fadeInRoute } from '../navigation/routes.tsx';
import { useScreen } from '../screen_context.ts';
import { IptvGuideScreen } from './iptv_guide_screen.tsx';
import { NoticePage } from './notice_page.tsx';
import { PageFrame } from './page_frame.tsx';

function Opener({ page }: { page: ReactNode }) {
  const { navigator } = useScreen();
  // `void` discards what `push` returns, so the press handler itself returns nothing.
  return <ActionButton label="Open" onPress={() => void navigator.push(page, fadeInRoute)} />;
}

function Framed() {
  const [isPinned, setIsPinned] = useState(false);
  return (
    <PageFrame
      title="A title that is longer than the line it stands on"
      trailing={
        <IconButton glyph="pinOff" label="Pin" active={isPinned} onPress={() => setIsPinned(!isPinned)} />
      }
    >
      <ActionButton label="Something to do" onPress={() => {}} />
    </PageFrame>
  );
}

/**
 * The fixed height keeps the full-page notice to a 460 px box among the other demos.
 */
const Notice = () => (
  <div style={{ height: 460 }}>
    <NoticePage
      glyph="update"
      title="A new version is ready"
      text="It takes a minute, and your place in films is kept."
      actions={[
        { label: 'Install', onPress: () => {} },
        { label: 'Later', onPress: () => {} },
      ]}
    />
  </div>
);

export default {
  PageFrame: () => <Opener page={<Framed />} />,
  IptvGuideScreen: () => <Opener page={<IptvGuideScreen />} />,
  NoticePage: Notice,
} satisfies Examples;

import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { openPlayer } from '#features/player';
import { Rail } from '#features/posters';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useHome } from '../home_services.ts';
import { type DemoChannel, loadDemoChannels } from '../services/demo_channels.ts';
import styles from './demo_channels_banner.module.css';

const COLOURS = [
  ['#7b73ff', '#4338ca'],
  ['#ff6b9d', '#be185d'],
  ['#38bdf8', '#1d4ed8'],
  ['#06d6a0', '#047857'],
] as const;

/** A few channels for a viewer without a playlist to try. Takes no space until they have arrived. */
export function DemoChannelsBanner({ onAddPlaylist }: { onAddPlaylist: () => void }) {
  const { t } = useTranslation();
  const kit = useKit();
  const { http } = useHome();
  const scale = useTvScaleFactor();
  const edge = useLayoutMetrics().pageEdgePadding * scale;
  const [channels, setChannels] = useState<readonly DemoChannel[]>([]);
  useEffect(() => {
    const request = new AbortController();
    void loadDemoChannels(http, request.signal).then((found) => request.signal.aborted || setChannels(found));
    return () => request.abort();
  }, [http]);
  if (channels.length === 0) return null;

  const play = ({ name, url }: DemoChannel) => {
    lightHaptic();
    void openPlayer(kit, { kind: 'channel', streamUrl: url, title: name });
  };
  return (
    <section aria-label={t('demo.discoveryTitle')} className={styles.banner}>
      <header>
        <h2>{t('demo.discoveryTitle')}</h2>
        <span>{t('demo.badge')}</span>
      </header>
      <p>{t('demo.discoverySubtitle')}</p>
      <Rail
        items={channels}
        keyOf={({ id }) => id}
        itemWidth={200 * scale}
        itemHeight={132 * scale}
        gap={12 * scale}
        padding={{ start: edge, end: edge, top: 14 * scale, bottom: 14 * scale }}
      >
        {(channel, index, focusNode) => {
          const [from, to] = COLOURS[index % COLOURS.length]!;
          return (
            <PressableSurface
              shape="landscape"
              label={channel.name}
              focusNode={focusNode}
              showRing
              onTap={() => play(channel)}
            >
              {() => (
                <div className={styles.card} style={{ '--from': from, '--to': to }}>
                  <i>
                    <AppIcon glyph="liveTvOn" size={tvScaled(20)} />
                  </i>
                  <strong dir="auto">{channel.name}</strong>
                  <span>{channel.category}</span>
                </div>
              )}
            </PressableSurface>
          );
        }}
      </Rail>
      <footer>
        <ActionButton icon="add" label={t('demo.addYourSource')} onPress={onAddPlaylist} />
      </footer>
    </section>
  );
}

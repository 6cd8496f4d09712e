/*
 * Draws the playback status in colour, with resolution, codecs and bitrate below it. Two sources
 * feed it: the status follows the notifiers of the page and its engine, while the facts are polled
 * from the engine every two seconds. Before the first read ends the facts are null, so only the
 * status is drawn.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';
import styles from './live_panels.module.css';
import { readStreamFacts, type StreamFacts, streamStatus } from './stream_facts.ts';

const COLOURS = { up: '#43a047', slow: '#ffa726', down: '#e53935' };
const EVERY_MS = 2000;

/**
 * Shows what the player itself knows of the stream. Another request could take the account's only connection.
 */
export function StreamHealthPanel({ page }: { page: PlayerScreenState }) {
  const { t } = useTranslation();
  const [facts, setFacts] = useState<StreamFacts | null>(null);
  const isBuffering = useNotifier(page.engine, ({ state }) => state.isBuffering);
  const status = useNotifier(page, ({ view }) => streamStatus(view, isBuffering));
  useEffect(() => {
    // A read can finish after the panel is gone or the page has changed. This flag drops such a
    // late result, which clearing the timer alone would not do.
    let isShown = true;
    const read = () =>
      void readStreamFacts((property) => page.engine.get(property)).then((next) => isShown && setFacts(next));
    // The interval first fires after 2000 ms, so one read starts at once.
    read();
    const timer = setInterval(read, EVERY_MS);
    return () => {
      isShown = false;
      clearInterval(timer);
    };
  }, [page]);
  return (
    <dl className={styles.health}>
      <div>
        <strong style={{ color: COLOURS[status] }}>{t(`playerControls.streamStatus.${status}`)}</strong>
        {facts?.resolution && <em dir="ltr">{facts.resolution}</em>}
      </div>
      <Fact name={t('playerControls.video')} value={facts?.video} />
      <Fact name={t('playerControls.audio')} value={facts?.audio} />
      <Fact name={t('playerControls.bitrate')} value={facts?.bitrate} />
    </dl>
  );
}

/**
 * A null, undefined or empty value draws no row, so the list holds only facts that are known.
 */
const Fact = ({ name, value }: { name: string; value: string | null | undefined }) =>
  value && (
    <div>
      <dt>{name}</dt>
      <dd dir="ltr">{value}</dd>
    </div>
  );

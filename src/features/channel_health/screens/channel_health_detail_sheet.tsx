import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toFailure } from '#core/services/failure.ts';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { RemoteStop } from '#kit/focus/remote_stop.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { SheetSurface } from '#kit/overlays/sheet_panel.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { formatLine } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { Failure } from '#platform/contract.ts';
import { withoutEntities } from '#text/entities.ts';
import { useChannelHealth } from '../channel_health_services.ts';
import {
  type ChannelHealthResult,
  type ChannelSearchHit,
  type ChannelStatus,
  withProbe,
} from '../services/records.ts';
import styles from './channel_health_detail_sheet.module.css';
import {
  audioChannelLabel,
  codecDisplayName,
  formatBitrate,
  formatLatency,
  statusColour,
  videoResolutionText,
} from './formats.ts';
import { ChannelLogo, FailureBanner, IconSquare, Progress, QualityChip, STATUS_GLYPHS } from './marks.tsx';
import { useCategoryName } from './use_category_name.ts';

type ProbeState =
  { kind: 'probing' } | { kind: 'done'; result: ChannelHealthResult } | { kind: 'failed'; failure: Failure };

const STATUS_NAMES = { up: 'Online', slow: 'Slow', down: 'Offline', unknown: 'Unknown' } as const;

/** Shows what is known about a channel at once, then what a deep probe of its stream finds. */
export function ChannelHealthDetailSheet({
  playlistId,
  channel,
}: {
  playlistId: string;
  channel: ChannelSearchHit;
}) {
  const { t } = useTranslation();
  const categoryName = useCategoryName();
  const { probe, retry } = useDeepProbe(playlistId, channel.index);
  const shown = probe.kind === 'done' ? withProbe(channel, probe.result) : channel;
  return (
    <SheetSurface label={channel.name}>
      <div className={styles.sheet}>
        <header>
          <span
            className={styles.avatar}
            data-probing={probe.kind === 'probing' || undefined}
            style={{ '--accent': statusColour(shown.status) }}
          >
            <ChannelLogo channel={shown} size={60} />
          </span>
          <div className={styles.name}>
            <h2 dir="auto">{withoutEntities(channel.name)}</h2>
            <p className={styles.chips}>
              <QualityChip label={channel.group && categoryName(channel.group)} />
              <QualityChip label={shown.resolution} />
              <QualityChip label={shown.audio} />
            </p>
          </div>
          <PinToggle channel={shown} />
        </header>
        {shown.status && <StatusCard status={shown.status} responseTime={shown.responseTime} />}
        {probe.kind === 'probing' && <Analysing />}
        {probe.kind === 'failed' && (
          <>
            <FailureBanner failure={probe.failure} />
            <ActionButton icon="retry" label={t('channelHealth.retry')} onPress={retry} />
          </>
        )}
        {probe.kind === 'done' && <ProbeFacts result={probe.result} />}
      </div>
    </SheetSurface>
  );
}

/** The probe belongs to the sheet, so closing one sheet never disturbs the next. */
function useDeepProbe(playlistId: string, index: number) {
  const { channelHealth } = useChannelHealth();
  const [probe, setProbe] = useState<ProbeState>({ kind: 'probing' });
  const isProbing = probe.kind === 'probing';
  useEffect(() => {
    if (!isProbing) return;
    const closed = new AbortController();
    void channelHealth
      .deepProbe(playlistId, index, closed.signal)
      .then(
        (result): ProbeState => ({ kind: 'done', result }),
        (error): ProbeState => ({ kind: 'failed', failure: toFailure(error) }),
      )
      .then((next) => closed.signal.aborted || setProbe(next));
    return () => closed.abort();
  }, [channelHealth, playlistId, index, isProbing]);
  return { probe, retry: () => setProbe({ kind: 'probing' }) };
}

export function PinToggle({ channel }: { channel: ChannelSearchHit }) {
  const { t } = useTranslation();
  const { pins } = useChannelHealth().channelHealth;
  const isPinned = useNotifier(pins.list, () => pins.isPinned(channel));
  const toggle = () => {
    lightHaptic();
    void pins.togglePin(channel);
  };
  return (
    <IconButton
      glyph={isPinned ? 'pinOn' : 'pinOff'}
      label={t('channelHealth.pin')}
      active={isPinned}
      onPress={toggle}
    />
  );
}

function StatusCard({ status, responseTime }: { status: ChannelStatus; responseTime: number | null }) {
  const { t } = useTranslation();
  return (
    <section className={styles.status} style={{ '--accent': statusColour(status) }}>
      <IconSquare glyph={STATUS_GLYPHS[status]} colour={statusColour(status)} />
      <p className={styles.statusText}>
        <strong>{t(`channelHealth.status${STATUS_NAMES[status]}`)}</strong>
        <small>{t(`channelHealth.desc${STATUS_NAMES[status]}`)}</small>
      </p>
      {!!responseTime && (
        <p className={styles.latency}>
          <b dir="ltr">{formatLatency(responseTime)}</b>
          <small>{t('channelHealth.latency')}</small>
        </p>
      )}
    </section>
  );
}

function Analysing() {
  const { t } = useTranslation();
  const [seconds, setSeconds] = useState(0);
  useEffect(() => {
    const timers = [8, 15].map((mark) => setTimeout(() => setSeconds(mark), mark * 1000));
    return () => timers.forEach(clearTimeout);
  }, []);
  if (seconds >= 15)
    return <Progress text={t('channelHealth.stillAnalyzing')} note={t('channelHealth.serverSlower')} />;
  return (
    <Progress
      text={t('channelHealth.analyzingStream')}
      note={t(seconds >= 8 ? 'channelHealth.fewMoreSeconds' : 'channelHealth.probingCodecs')}
    />
  );
}

function ProbeFacts({ result }: { result: ChannelHealthResult }) {
  const { t } = useTranslation();
  const facts = result.streamAnalysis;
  const responseRows: FactRow[] = [
    [t('channelHealth.contentType'), result.contentType],
    [t('channelHealth.httpStatus'), result.statusCode],
  ];
  if (!facts)
    return (
      <>
        <FactSection
          glyph="streamFacts"
          colour="#00b4d8"
          title={t('channelHealth.streamInfo')}
          rows={[...responseRows, [t('channelHealth.error'), result.error]]}
        />
        {(result.resolution || result.audio) && (
          <p className={styles.note}>
            <AppIcon glyph="information" size={16} colour="#00b4d8" />
            {t('channelHealth.qualityFromName')}
          </p>
        )}
      </>
    );
  const bitrateRow = (bitsPerSecond: number | null): FactRow => [
    t('channelHealth.bitrate'),
    bitsPerSecond && formatBitrate(bitsPerSecond),
  ];
  return (
    <>
      {facts.videoCodec && (
        <FactSection
          glyph="video"
          colour="#42a5f5"
          title={t('channelHealth.video')}
          headline={[
            videoResolutionText(facts),
            formatLine([codecDisplayName(facts.videoCodec), facts.videoProfile]),
          ]}
          rows={[
            [
              t('channelHealth.frameRate'),
              facts.videoFps &&
                `${Number.isInteger(facts.videoFps) ? facts.videoFps.toFixed(1) : facts.videoFps} fps`,
            ],
            bitrateRow(facts.videoBitrate),
          ]}
        />
      )}
      {facts.audioCodec && (
        <FactSection
          glyph="audio"
          colour="#26c6da"
          title={t('channelHealth.audio')}
          headline={[audioChannelLabel(facts), codecDisplayName(facts.audioCodec)]}
          rows={[
            [
              t('channelHealth.sampleRate'),
              facts.audioSampleRate && `${(facts.audioSampleRate / 1000).toFixed(1)} kHz`,
            ],
            bitrateRow(facts.audioBitrate),
          ]}
        />
      )}
      <FactSection
        glyph="container"
        colour="#9096b8"
        title={t('channelHealth.container')}
        rows={[
          [t('channelHealth.format'), facts.containerFormat],
          [t('channelHealth.totalBitrate'), facts.totalBitrate ? formatBitrate(facts.totalBitrate) : '-'],
          ...responseRows,
        ]}
      />
    </>
  );
}

/** A row without a value is left out. */
type FactRow = [name: string, value: string | number | null];

const FactSection = ({
  glyph,
  colour,
  title,
  headline,
  rows,
}: {
  glyph: Glyph;
  colour: string;
  title: string;
  headline?: [value: string, detail: string];
  rows: FactRow[];
}) => (
  <RemoteStop>
    <section className={styles.facts}>
      <h3 style={{ color: colour }}>
        <AppIcon glyph={glyph} size={16} />
        {title}
      </h3>
      {headline && (
        <p>
          <b dir="ltr">{headline[0]}</b>
          <span dir="ltr">{headline[1]}</span>
        </p>
      )}
      <dl>
        {rows.map(
          ([name, value]) =>
            !!value && (
              <div key={name}>
                <dt>{name}</dt>
                <dd dir="ltr">{value}</dd>
              </div>
            ),
        )}
      </dl>
    </section>
  </RemoteStop>
);

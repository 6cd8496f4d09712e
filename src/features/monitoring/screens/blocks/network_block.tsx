/*
 * Renders the network measurements and the server and account facts of one playlist, for a narrow
 * and a wide arrangement. The narrow block stacks the measurement tiles over a server card and
 * puts a retry note in the card's place when the details carry no server info. A shared hook turns
 * the server record into display rows, and the narrow card and the wide tiles lay out those same
 * rows, so a row added to the hook shows up in both. Measured values and dates arrive as finished
 * texts from the formats module, while glyphs, labels and tones are chosen here.
 */
import { useTranslation } from 'react-i18next';
import { PLAYLIST_KINDS } from '#features/playlists';
import { MeasurementAgeBadge } from '#kit/controls/small_controls.tsx';
import { RemoteStop } from '#kit/focus/remote_stop.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import type { DetailedPlaylist } from '../../records/detailed_playlist.ts';
import type { ServerInfo } from '../../records/server.ts';
import {
  CardHeading,
  IconBox,
  LoadingErrorNote,
  MonitoringCard,
  MonitoringStatCard,
  Pill,
  Section,
  TileGrid,
} from '../cards.tsx';
import {
  expirationText,
  isAccountActive,
  NO_VALUE,
  networkMeasureIsFresh,
  networkTexts,
  serverAddressText,
} from '../formats.ts';
import { countryFlagAndName } from '../server_country.ts';
import { TONES } from '../tones.ts';
import type { BlockProps } from './block_props.ts';
import styles from './blocks.module.css';

/**
 * Keys are lower case because the lookup lowers the backend's status first: 'Banned' becomes
 * 'banned' and finds its label. A status without an entry is shown as it was received. The const
 * assertions keep the values as literal translation keys, which the typed t() needs.
 */
const AUTH_LABELS = new Map([
  ['active', 'monitoring.accountActive' as const],
  ['expired', 'contentMessages.expired' as const],
  ['banned', 'monitoring.accountBanned' as const],
  ['disabled', 'monitoring.accountDisabled' as const],
  ['refused', 'monitoring.accountRefused' as const],
]);

export function MonitoringNetworkBlock({ monitor, details }: BlockProps) {
  const { t } = useTranslation();
  // Server info can be absent while the network section above it still renders, so its absence
  // replaces the card alone.
  const { serverInfo } = details;
  return (
    <>
      <RemoteStop>
        <NetworkSection monitor={monitor} details={details} title={t('monitoring.networkMetrics')} />
      </RemoteStop>
      <Section title={t('monitoring.serverInfo')}>
        {serverInfo ? (
          <RemoteStop>
            <ServerCard info={serverInfo} kind={kindOf(details)} />
          </RemoteStop>
        ) : (
          <LoadingErrorNote onRetry={() => monitor.reload()} />
        )}
      </Section>
    </>
  );
}

export function NetworkSection({
  details: { networkMetrics },
  title,
  isPaired = false,
}: BlockProps & { title: string; isPaired?: boolean }) {
  const { t } = useTranslation();
  const texts = networkTexts(networkMetrics);
  // A missing or empty time becomes null, since new Date(undefined) would give an Invalid Date
  // instead of a recognisable gap.
  const measuredAt = networkMetrics?.measuredAt ? new Date(networkMetrics.measuredAt) : null;
  return (
    <Section
      title={title}
      trailing={<MeasurementAgeBadge fresh={networkMeasureIsFresh(networkMetrics)} measuredAt={measuredAt} />}
    >
      <TileGrid isPaired={isPaired}>
        <MonitoringStatCard glyph="speed" tone={TONES.teal} label="Ping" value={texts.ping} />
        <MonitoringStatCard glyph="streamFacts" tone={TONES.amber} label="Jitter" value={texts.jitter} />
        <MonitoringStatCard
          glyph="online"
          tone={TONES.blue}
          label={t('monitoring.bandwidth')}
          value={texts.bandwidth}
        />
        <MonitoringStatCard
          glyph="server"
          tone={TONES.series}
          label={t('monitoring.dnsLookup')}
          value={texts.dnsLookup}
        />
      </TileGrid>
    </Section>
  );
}

/**
 * This is a hook, so callers must run it on each render and not inside a condition. Both callers
 * use the label as the React key, so the labels have to differ from one another, and from the type
 * label that ServerCard adds.
 */
function useServerFacts(info: ServerInfo) {
  const { t, i18n } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const { flag, name } = countryFlagAndName(info.location, i18n.language);
  const authLabel = AUTH_LABELS.get(info.authStatus.toLowerCase());
  // Three cases: an active account is teal, another non-empty status such as 'banned' is the alarm
  // tone, and an empty one that does not count as active stays undefined. Undefined leaves the
  // choice to the caller: ServerCard then sets no colour, while WideServerBlock falls back to
  // indigo.
  const authTone = isAccountActive(info) ? TONES.teal : info.authStatus ? TONES.alarm : undefined;
  // Rows without a tone still spell out undefined so that the key exists in each member of the
  // tuple's type and callers can destructure it. The const assertion keeps the glyph names literal
  // for the icon components.
  return [
    { glyph: 'server', label: t('monitoring.server'), value: serverAddressText(info), tone: undefined },
    {
      glyph: 'venue',
      label: t('monitoring.location'),
      value: name ? `${flag} ${name}` : t('monitoring.notSpecified'),
      tone: undefined,
    },
    {
      glyph: isAccountActive(info) ? 'checkCircle' : 'lock',
      label: t('serverInfo.authentication'),
      value: authLabel ? t(authLabel) : info.authStatus || NO_VALUE,
      tone: authTone,
    },
    {
      glyph: 'date',
      label: t('monitoring.expiration'),
      value: expirationText(info, formatDateLocalized),
      tone: info.isExpired ? TONES.alarm : undefined,
    },
  ] as const;
}

/**
 * The comparison is exact, so a type in other letter case gets the live TV glyph.
 */
const typeGlyph = ({ playlistType }: ServerInfo) =>
  playlistType === 'm3u' || playlistType === 'hls' ? 'episodes' : 'liveTv';

/** What the forms call it. The backend has no word for a portal. */
export const kindOf = ({ type }: DetailedPlaylist) => (type ? PLAYLIST_KINDS[type].name : NO_VALUE);

interface ServerProps {
  info: ServerInfo;
  kind: string;
}

function ServerCard({ info, kind }: ServerProps) {
  const { t } = useTranslation();
  // The type row is added here and not in useServerFacts because the wide layout shows the type as
  // a pill, and would otherwise show it twice.
  const type = {
    glyph: typeGlyph(info),
    label: t('monitoring.type'),
    value: kind,
    tone: undefined,
  } as const;
  return (
    <MonitoringCard tone={TONES.indigo}>
      <CardHeading
        glyph="shield"
        title={info.protocol.toUpperCase() || NO_VALUE}
        subtitle={t('monitoring.protocol')}
      />
      <hr />
      {[type, ...useServerFacts(info)].map(({ glyph, label, value, tone }) => (
        <p key={label} className={styles.line}>
          <AppIcon glyph={glyph} size={18} />
          <span>{label}</span>
          <b style={{ color: tone }} dir="auto">
            {value}
          </b>
        </p>
      ))}
      {info.isExpired && (
        <MonitoringCard variant="tinted" tone={TONES.red} className={styles.row}>
          <CardHeading glyph="warning" title={t('monitoring.playlistExpired')} />
        </MonitoringCard>
      )}
    </MonitoringCard>
  );
}

export function WideServerBlock({ info, kind }: ServerProps) {
  const { t } = useTranslation();
  // Upper case serves both the display and the comparison below: 'https' becomes 'HTTPS' and gets
  // the closed lock in teal, 'http' becomes 'HTTP' and gets the open lock in amber.
  const protocol = info.protocol.toUpperCase();
  const isSecure = protocol === 'HTTPS';
  // The indigo default in the destructuring applies to rows whose tone is undefined, so an alarm
  // tone set by the hook survives.
  return (
    <div className={styles.server}>
      <MonitoringCard tone={isSecure ? TONES.teal : TONES.amber} className={styles.emblem}>
        <IconBox glyph={isSecure ? 'lock' : 'unlock'} />
        <b>{protocol || NO_VALUE}</b>
        <Pill>{t(isSecure ? 'monitoring.secure' : 'monitoring.unencrypted')}</Pill>
        <Pill tone={TONES.grey} glyph={typeGlyph(info)}>
          {kind}
        </Pill>
      </MonitoringCard>
      <TileGrid isPaired>
        {useServerFacts(info).map(({ glyph, label, value, tone = TONES.indigo }) => (
          <MonitoringCard key={label} variant="outlined" tone={tone} className={styles.infoTile}>
            <CardHeading glyph={glyph} title={value} subtitle={label} />
          </MonitoringCard>
        ))}
      </TileGrid>
    </div>
  );
}

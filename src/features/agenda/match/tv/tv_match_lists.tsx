/*
 * Renders the focusable lists of a match page on television: the streams to watch it on, the
 * line-ups and the viewer's own players. Options and sheet arrive ready-made, so these components
 * choose labels and wire up focus but work out no match data. Pressing a stream's row turns the
 * option back into an event channel and hands it to the player. The sheet takes no room when it
 * has neither line-ups nor players, and its two halves appear independently of each other.
 */
import { useTranslation } from 'react-i18next';
import { isLowTierTv } from '#core/device_facts.ts';
import { TvFocusFrame } from '#kit/focus/frames.tsx';
import type { ListFocus } from '#kit/focus/list_focus.ts';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { useKit } from '#kit/kit_services.ts';
import { formatLine } from '#kit/theme/formats.ts';
import { useCrests } from '../../agenda_services.ts';
import { TeamCrestImage } from '../../cards/crests.tsx';
import { TvFilterChip, TvStatusTag } from '../../cards/tv/tv_blocks.tsx';
import { availabilityLine } from '../../cards/tv/tv_presentation.ts';
import shared from '../../cards/tv/tv_sports.module.css';
import { useEventPlayback } from '../../cards/use_event_playback.ts';
import type { Lineups } from '../../data/calendar/lineups.ts';
import type { MatchedEvent } from '../../data/channels/where_to_watch.ts';
import type { SportsEvent } from '../../data/records.ts';
import { shortTeamName } from '../../data/sports_names.ts';
import { OptionLogo } from '../option_logo.tsx';
import type { MatchSheet } from '../use_match_sheet.ts';
import {
  displayQualityLabel,
  recommendedOption,
  type WatchOption,
  watchOptionChannel,
} from '../watch_options.ts';
import styles from './tv_match.module.css';

interface TvWhereToWatchProps {
  event: MatchedEvent;
  /**
   * Must not repeat a streamId, since that is the React key of the rows. An empty list is replaced
   * by a line of text, and the focus list is then not mounted.
   */
  options: readonly WatchOption[];
  listNode: ListFocus;
  onFocusChange: (index: number) => void;
  /**
   * Shared by the rows and called without an option, so it can't tell which row was held. The
   * index reported through onFocusChange is what identifies the row.
   */
  onLongPress: (() => void) | undefined;
}

export function TvWhereToWatch({
  event,
  options,
  listNode,
  onFocusChange,
  onLongPress,
}: TvWhereToWatchProps) {
  const { t } = useTranslation();
  const { device } = useKit();
  const { playEventChannel } = useEventPlayback();

  // Returns a translation key, and the first match wins. A replay is called a replay even in 4K,
  // and the stutter warning hides whether the channel is confirmed. For example, quality "UHD"
  // becomes the label "4K", which on a low-tier television gives the warning.
  function statusOf({ channel, quality }: WatchOption) {
    if (channel.replay) return 'discovery.match.replayNotLive';
    if (quality && displayQualityLabel(quality) === '4K' && isLowTierTv(device))
      return 'tvV2.agenda.mayStutter';
    // Needs both a channel that is not a guess and a broadcast confirmed for the event. If either
    // is lacking, the row is tagged as probable.
    const isConfirmed = !channel.probable && event.broadcast?.status === 'confirmed';
    return isConfirmed ? 'tvV2.agenda.confirmed' : 'discovery.live.probableTag';
  }
  return (
    <section className={styles.column}>
      <h3 className={shared.eyebrow}>{t('tvV2.agenda.whereToWatch')}</h3>
      {options.length === 0 ? (
        <p className={styles.option} data-empty="">
          {event.status === 'finished' ? t('discovery.agenda.finished') : availabilityLine(t, event.watch)}
        </p>
      ) : (
        <TvFocusList axis="vertical" focus={listNode} onFocusChange={onFocusChange} className={styles.column}>
          {options.map((option) => {
            // Autofocus compares by identity, which works because recommendedOption returns an
            // element of this same array. If there are only replays it returns the first one, so a
            // row still gets the focus, but activating a replay plays nothing. For other rows
            // watchOptionChannel puts the option's own stream and quality into the channel, so the
            // quality listed in the row is the one requested.
            const { channel, streamId, quality } = option;
            // Kept as a key rather than translated text, because the row also compares it with the
            // confirmed key to set data-good.
            const status = statusOf(option);
            return (
              <TvFocusable
                key={streamId}
                variant="row"
                autofocus={option === recommendedOption(options)}
                onActivate={() => channel.replay || playEventChannel(watchOptionChannel(option))}
                onLongPress={onLongPress}
              >
                {(focused) => (
                  <div
                    className={styles.option}
                    data-focused={focused || undefined}
                    data-replay={channel.replay || undefined}
                  >
                    <OptionLogo option={option} />
                    <bdi className={shared.oneLine}>
                      {formatLine([channel.name, quality && displayQualityLabel(quality)])}
                    </bdi>
                    <small data-good={status === 'tvV2.agenda.confirmed' || undefined}>{t(status)}</small>
                  </div>
                )}
              </TvFocusable>
            );
          })}
        </TvFocusList>
      )}
      {options.length > 0 && event.watch.isGuess && (
        <p className={styles.note}>{t('discovery.match.deviceNote')}</p>
      )}
    </section>
  );
}

/** The line-ups and the viewer's own players, when there are any. */
export function TvMatchSheet({
  event,
  sheet: { lineups, yourPlayers },
}: {
  event: SportsEvent;
  sheet: MatchSheet;
}) {
  const { t } = useTranslation();
  // Leaves out the whole section, so that no empty box stays on the page. With just one of the two
  // present, the other half is skipped below.
  if (!lineups && yourPlayers.length === 0) return null;
  return (
    <section className={styles.sheet}>
      {lineups && <TvLineups event={event} lineups={lineups} />}
      {yourPlayers.length > 0 && (
        <>
          <h2>{t('tvV2.agenda.yourPlayers')}</h2>
          <TvFocusList className={styles.players}>
            {yourPlayers.map(({ name, team, isStarting }) => (
              <TvFilterChip
                key={name}
                label={formatLine([name, team && shortTeamName(team)])}
                selected={isStarting}
              />
            ))}
          </TvFocusList>
        </>
      )}
    </section>
  );
}

/**
 * Shows one focusable block for each team that has a line-up. A team's own logo comes first, and
 * the badge lookup is used when that is null or undefined.
 */
function TvLineups({ event, lineups }: { event: SportsEvent; lineups: Lineups }) {
  const { t } = useTranslation();
  const crests = useCrests();
  // Any status other than these two counts as probable, which changes the tag's text and colour
  // and adds the explanatory note.
  const isOfficial = lineups.status === 'official' || lineups.status === 'final';
  // A side without a line-up is dropped, so one team can be shown alone. The side is stored with
  // the team because the event's badge is looked up by it: "home" reads homeBadgeUrl.
  const teams = (['home', 'away'] as const).flatMap((side) => {
    const team = lineups[side];
    return team ? { ...team, side } : [];
  });
  return (
    <>
      <div className={styles.heading}>
        <h2>{t('tvMatchDetail.lineups')}</h2>
        <TvStatusTag
          label={t(isOfficial ? 'tvV2.agenda.lineupsOfficial' : 'tvV2.agenda.lineupsProbable')}
          textColour={isOfficial ? 'var(--good-colour)' : 'var(--gold-colour)'}
          background="var(--panel-colour)"
          height={26}
          sideInset={10}
        />
        {!isOfficial && <p className={styles.note}>{t('tvV2.agenda.lineupsNote')}</p>}
      </div>
      <TvFocusList className={styles.lineups}>
        {teams.map(({ side, teamName, teamLogo, formation, startingXI }) => (
          <TvFocusable key={side}>
            <TvFocusFrame>
              <div className={styles.lineup}>
                <div className={styles.heading}>
                  <TeamCrestImage
                    address={teamLogo ?? crests.teamBadgeUrl(teamName, event.sport, event[`${side}BadgeUrl`])}
                    size={36}
                    sport={event.sport}
                    team={teamName}
                  />
                  <h3 className={shared.oneLine}>{shortTeamName(teamName)}</h3>
                  {formation && <bdi className={shared.soft}>{formation}</bdi>}
                </div>
                <p>{formatLine(startingXI.map(({ name }) => name))}</p>
              </div>
            </TvFocusFrame>
          </TvFocusable>
        ))}
      </TvFocusList>
    </>
  );
}

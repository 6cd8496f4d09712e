import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { formatClock } from '#core/days.ts';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { SwitchRow } from '#kit/controls/choices.tsx';
import { useKit } from '#kit/kit_services.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetSurface } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { type ScreenContext, useScreen } from '#kit/screen_context.ts';
import { useFormats } from '#kit/theme/formats.ts';
import { useAgenda, useCrests, useMatchedEvent } from '../agenda_services.ts';
import { ChannelAvailabilityLine } from '../cards/channel_availability_line.tsx';
import { useEventPlayback } from '../cards/use_event_playback.ts';
import { canWatchNow, primaryChannel } from '../data/channels/where_to_watch.ts';
import { agendaBucketKey } from '../data/days.ts';
import { matchTitle, scoreText } from '../data/event_presentation.ts';
import type { FollowEntity, FollowSettings, SportsEvent } from '../data/records.ts';
import { shortTeamName } from '../data/sports_names.ts';
import styles from './follow_confirm_sheet.module.css';
import { ALERT_MINUTES, hasMatchAlert, withSettings } from './follow_editor.ts';
import { opponentOf } from './follow_matching.ts';
import { tileOfFollow } from './follow_tiles.ts';
import { FollowAvatar } from './follow_views.tsx';
import { useNextMatch } from './use_next_match.ts';

/**
 * Resolves with the follow as it is now, or null after an unfollow. It waits for a
 * request that outlives the sheet.
 */
export async function showFollowConfirmSheet(screen: ScreenContext, follow: FollowEntity) {
  let outcome: Promise<FollowEntity | null> = Promise.resolve(follow);
  const onRequest = (result: typeof outcome) => {
    outcome = result;
  };
  await showAdaptiveSheet(screen, <FollowConfirmSheet given={follow} onRequest={onRequest} />, {
    heightFactor: 0.92,
  });
  return outcome;
}

interface FollowConfirmSheetProps {
  given: FollowEntity;
  onRequest: (result: Promise<FollowEntity | null>) => void;
}

function FollowConfirmSheet({ given, onRequest }: FollowConfirmSheetProps) {
  const { t } = useTranslation();
  const { followEditor, pushPermission } = useAgenda();
  const { isTvDevice } = useKit().device;
  const screen = useScreen();
  const route = useRoute();
  const [follow, setFollow] = useState(given);
  const [isBusy, setIsBusy] = useState(false);
  const tile = tileOfFollow({ t, crests: useCrests() }, follow);
  const title = t('discovery.follow.confirmTitle', { name: tile.name });

  /** `request` gives the changed follow, null once it is removed, or false when it failed. */
  async function send(request: Promise<FollowEntity | null | false>) {
    setIsBusy(true);
    const result = await request;
    const present = result === false ? follow : result;
    setIsBusy(false);
    if (present) setFollow(present);
    else if (screen.isMounted()) route.close();
    return present;
  }
  function save(changes: Partial<FollowSettings>) {
    if (isBusy) return;
    setFollow(withSettings(follow, changes));
    if (changes.alertBefore || changes.finalScore) void pushPermission.maybeShow({ force: true });
    onRequest(send(followEditor.saveFollowSettings(follow, changes).then((saved) => saved ?? false)));
  }
  const unfollowFromSheet = () =>
    onRequest(send(followEditor.unfollow(follow).then((isRemoved) => (isRemoved ? null : false))));

  return (
    <SheetSurface label={title}>
      <div className={styles.content} data-tv={isTvDevice || undefined}>
        <header>
          <FollowAvatar tile={tile} size={60} square={isTvDevice && !tile.isPlayer} followed />
          <div>
            <h2>{title}</h2>
            <p>{tile.subtitle}</p>
          </div>
        </header>
        <NextMatchCard follow={given} />
        {follow.legacy ? (
          <p>{t('discovery.follow.legacyNote')}</p>
        ) : (
          <section className={styles.alerts}>
            <h3>{t('discovery.follow.weNotify')}</h3>
            <SwitchRow
              label={t('discovery.follow.alertBefore')}
              value={hasMatchAlert(follow)}
              onChange={(isOn) => save({ alertBefore: isOn ? ALERT_MINUTES : null })}
            />
            <SwitchRow
              label={t('discovery.follow.finalScore')}
              detail={t(
                follow.settings.finalScore
                  ? 'discovery.follow.finalScoreOn'
                  : 'discovery.follow.finalScoreOff',
              )}
              value={follow.settings.finalScore}
              onChange={(finalScore) => save({ finalScore })}
            />
          </section>
        )}
        <footer>
          <ActionButton
            variant="primary"
            label={t('discovery.follow.done')}
            onPress={() => route.close()}
            autofocus
          />
          <ActionButton
            label={t('discovery.follow.unfollow')}
            onPress={isBusy ? undefined : unfollowFromSheet}
          />
        </footer>
      </div>
    </SheetSurface>
  );
}

function NextMatchCard({ follow }: { follow: FollowEntity }) {
  const { t } = useTranslation();
  const next = useNextMatch(follow);
  const isLive = next.kind === 'known' && next.event.status === 'live';
  return (
    <section className={styles.next}>
      <h3>{t(isLive ? 'discovery.live.nowLive' : 'discovery.follow.nextMatch')}</h3>
      {next.kind === 'known' && <NextMatch event={next.event} follow={follow} />}
      {next.kind === 'loading' && <Spinner size={18} />}
      {next.kind === 'none' && <p>{t('discovery.follow.nextMatchNone')}</p>}
      {next.kind === 'failed' && <p>{t('discovery.agenda.error')}</p>}
    </section>
  );
}

const WHEN_KEYS = { today: 'whenToday', tonight: 'whenTonight', tomorrow: 'whenTomorrow' } as const;

function NextMatch({ event: given, follow }: { event: SportsEvent; follow: FollowEntity }) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const { isTvDevice } = useKit().device;
  const { playEventChannel } = useEventPlayback();
  const event = useMatchedEvent(given);
  const opponent = opponentOf(event, follow);
  const score = scoreText(event);
  const channel = canWatchNow(event) && (primaryChannel(event) ?? event.watch.channels[0]);

  function whenText(start: number) {
    const bucket = agendaBucketKey(start, Date.now());
    const time = formatClock(start);
    return bucket === 'today' || bucket === 'tonight' || bucket === 'tomorrow'
      ? t(`discovery.agenda.${WHEN_KEYS[bucket]}`, { time })
      : t('discovery.agenda.whenDay', { day: formatDateLocalized('EEE d', new Date(start)), time });
  }
  const line = <ChannelAvailabilityLine watch={event.watch} fontSize={isTvDevice ? 16 : 13} />;
  return (
    <>
      <strong>
        {opponent ? t('discovery.follow.against', { name: shortTeamName(opponent) }) : matchTitle(event)}
        {event.status === 'live'
          ? score && ` · ${score}`
          : event.startsAt !== null && ` · ${whenText(event.startsAt)}`}
      </strong>
      {channel ? (
        <PressableSurface shape="bare" cornerRadius={8} onTap={() => playEventChannel(channel)}>
          {(focused) => (
            <span className={styles.channel} data-focused={focused || undefined}>
              {line}
            </span>
          )}
        </PressableSurface>
      ) : (
        line
      )}
    </>
  );
}

import { type FocusEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { scrollDown } from '#kit/focus/ensure_visible.ts';
import { type KeyHandler, TvKeyHandler } from '#kit/focus/focus_area.tsx';
import { useFocusNode, useHasFocus } from '#kit/focus/focus_node.ts';
import { directionOf, stepAlong } from '#kit/focus/remote_keys.ts';
import { TvButton } from '#kit/focus/tv_controls.tsx';
import { TvFocusScope, useListFocus } from '#kit/focus/tv_focus_list.tsx';
import { TvHintedPage } from '#kit/focus/tv_key_hints.tsx';
import { showSuccessToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda, useCrests } from '../../agenda_services.ts';
import { useActionHints } from '../../cards/tv/tv_hints.tsx';
import shared from '../../cards/tv/tv_sports.module.css';
import { shortTeamName } from '../../data/sports_names.ts';
import { openTvFollowScreen } from '../../follows/tv/tv_follow_screen.tsx';
import { alertFollow, matchAlertHint, useMatchAlert } from '../../follows/use_match_alert.ts';
import { useMatchFollow } from '../../follows/use_match_follow.ts';
import { matchFacts } from '../match_presentation.ts';
import type { MatchDetailViewProps } from '../touch/match_detail_view.tsx';
import { useMatch } from '../use_match.ts';
import { useMatchSheet } from '../use_match_sheet.ts';
import styles from './tv_match.module.css';
import { TvMatchFacts, TvMatchHeader } from './tv_match_header.tsx';
import { TvMatchSheet, TvWhereToWatch } from './tv_match_lists.tsx';

const MOST_OPTIONS = 5;
const SCROLL_MS = 150;

/** The television's page of one match. */
export function TvMatchDetailScreen({ entry, zone }: Pick<MatchDetailViewProps, 'entry' | 'zone'>) {
  const { t } = useTranslation();
  const screen = useScreen();
  const { agendaStore } = useAgenda();
  const follows = useNotifier(agendaStore, (store) => store.follows);
  const match = useMatch(entry.event, 0);
  const { event } = match;
  const options = match.options.slice(0, MOST_OPTIONS);
  const facts = matchFacts(t, useCrests(), match, zone);
  const sheet = useMatchSheet(entry, match.inCalendar, 0);

  const { target, offer, isFollowing, follow } = useMatchFollow(entry);
  async function pressFollow() {
    if (!target) return void openTvFollowScreen(screen);
    const added = await follow();
    if (added)
      showSuccessToast(
        screen,
        t('discovery.follow.confirmTitle', { name: shortTeamName(added.name, added.entityType) }),
      );
  }
  const toggleMatchAlert = useMatchAlert();
  const followWithAlert = alertFollow(entry, follows);
  const onLongPress =
    followWithAlert && !followWithAlert.legacy ? () => void toggleMatchAlert(followWithAlert) : undefined;

  const watchList = useListFocus();
  const followButton = useFocusNode();
  const sheetRows = useFocusNode();
  const isOnOptions = useHasFocus(watchList);
  const isOnFollow = useHasFocus(followButton);
  const [optionIndex, setOptionIndex] = useState(0);
  const option = isOnOptions ? options[optionIndex] : undefined;

  // The channels of the first match take a moment to be found. Until the viewer
  // moves, the focus follows them.
  const hasMoved = useRef(false);
  const hasOptions = options.length > 0;
  useEffect(() => {
    if (hasOptions && !hasMoved.current) watchList.requestFocus();
  }, [hasOptions, watchList]);

  const handleKey: KeyHandler = (key) => {
    hasMoved.current = true;
    const down = stepAlong('vertical', key);
    const forward = stepAlong('horizontal', key);
    if (down > 0 && isOnFollow) sheetRows.requestFocus();
    else if (forward < 0 && isOnFollow) watchList.requestFocus();
    else if (isOnOptions ? forward > 0 : down < 0) followButton.requestFocus();
    return directionOf(key.key) !== null;
  };
  function scrollToFocus({ currentTarget: view, target: focused }: FocusEvent<HTMLElement>) {
    const { top, bottom, height } = view.getBoundingClientRect();
    const distance = sheetRows.element?.contains(focused)
      ? sheetRows.element.getBoundingClientRect().top - top - height * 0.08
      : focused.getBoundingClientRect().bottom - bottom + height * 0.1;
    scrollDown(view, { top: view.scrollTop }, Math.max(0, view.scrollTop + distance), SCROLL_MS);
  }

  const followHint = t(target ? 'discovery.follow.tvHintFollow' : 'tvV2.hint.open');
  const watchHint =
    option && !option.channel.replay && t('tvV2.agenda.hintWatchOn', { channel: option.channel.name });
  const hints = useActionHints({
    ok: isOnFollow ? followHint : watchHint,
    okLong:
      followWithAlert &&
      onLongPress &&
      (isOnFollow || isOnOptions) &&
      matchAlertHint(t, followWithAlert, 'hintRemind15'),
    back: t('tvV2.agenda.hintBackAgenda'),
  });
  return (
    <TvKeyHandler className={shared.page} onKey={handleKey}>
      <TvHintedPage hints={hints}>
        <div className={styles.scroller} data-scrolls-itself="" onFocusCapture={scrollToFocus}>
          <TvFocusScope>
            <TvMatchHeader match={match} facts={facts} />
            <div className={styles.columns}>
              <TvWhereToWatch
                event={event}
                options={options}
                listNode={watchList}
                onFocusChange={setOptionIndex}
                onLongPress={onLongPress}
              />
              <TvMatchFacts match={match} facts={facts}>
                {match.hasDetails && offer !== 'none' && (
                  <TvButton
                    label={
                      target && offer === 'open'
                        ? t('discovery.live.followTeam', {
                            name: shortTeamName(target.name, target.entityType),
                          })
                        : t(offer === 'searching' ? 'discovery.follow.follow' : 'discovery.follow.followed')
                    }
                    primary={!target}
                    focusNode={followButton}
                    autofocus={!hasOptions}
                    onPressed={isFollowing || offer === 'searching' ? undefined : () => void pressFollow()}
                    onLongPress={onLongPress}
                  />
                )}
              </TvMatchFacts>
            </div>
            <div ref={sheetRows.attach}>
              <TvMatchSheet event={event} sheet={sheet} />
            </div>
          </TvFocusScope>
        </div>
      </TvHintedPage>
    </TvKeyHandler>
  );
}

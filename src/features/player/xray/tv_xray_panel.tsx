import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { useBackInterceptor } from '#kit/navigation/route_context.ts';
import { TvChoiceChip } from '#kit/tv_dialogs/tv_rows.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { MediaCredits, XrayCastEntry } from '#provider/catalogue/media_credits.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { SidePanel } from '../tv/side_panel.tsx';
import { useActorTitles } from './actor_titles.ts';
import styles from './tv_xray_panel.module.css';
import { openActorFromXray, openTitleFromXray } from './xray_links.ts';
import {
  XRayActorLines,
  XRayAvatar,
  XRayBadge,
  XRayPlaylistHeading,
  XRayPortrait,
  XRaySectionCard,
} from './xray_pieces.tsx';
import { buildXRaySections, crewJobLabel } from './xray_sections.ts';

type XRayTab = 'casting' | 'trivia' | 'details';

const MOST_TITLES = 12;
const MOST_IN_STRIP = 20;

/** The television's X-Ray: cast, trivia and crew. A cast member opens their titles in the playlist. */
export function XRayPanel({ page, onClose }: { page: PlayerScreenState; onClose: () => void }) {
  const { t } = useTranslation();
  const credits = useNotifier(page, ({ view }) => view.xrayData);
  const [member, setMember] = useState<XrayCastEntry | null>(null);
  const [isActorShown, setIsActorShown] = useState(false);
  useBackInterceptor(() => {
    setIsActorShown(false);
    return true;
  }, isActorShown);
  const open = (chosen: XrayCastEntry) => {
    setMember(chosen);
    setIsActorShown(true);
  };
  return (
    <SidePanel variant="leading" title={t('playerControls.xray')} focusesClose={false} onClose={onClose}>
      {member && isActorShown ? (
        <ActorView page={page} member={member} />
      ) : (
        credits && <Tabs credits={credits} lastOpened={member} onOpen={open} />
      )}
    </SidePanel>
  );
}

interface TabsProps {
  credits: MediaCredits;
  /** Gets the focus when the viewer comes back from them. */
  lastOpened: XrayCastEntry | null;
  onOpen: (member: XrayCastEntry) => void;
}

function Tabs({ credits, lastOpened, onOpen }: TabsProps) {
  const { t } = useTranslation();
  const sections = buildXRaySections(t, { ...credits, crew: [] });
  const lengths = { casting: credits.cast.length, trivia: sections.length, details: credits.crew.length };
  const tabs = (['casting', 'trivia', 'details'] as const).filter((name) => lengths[name] > 0);
  const [tab, setTab] = useState<XRayTab>(tabs[0] ?? 'casting');
  // Rows without an action take the focus too, or a remote could not scroll to them.
  return (
    <div className={styles.content}>
      {tabs.length > 1 && (
        <div className={styles.tabs}>
          {tabs.map((name, index) => (
            <TvChoiceChip
              key={name}
              label={t(`playerControls.${name}`)}
              selected={name === tab}
              autofocus={index === 0 && !lastOpened}
              onActivate={() => setTab(name)}
            />
          ))}
        </div>
      )}
      {tab === 'casting' &&
        credits.cast.map((member, index) => (
          <Row
            key={index}
            autofocus={lastOpened ? member === lastOpened : tabs.length === 1 && index === 0}
            onSelect={member.id > 0 ? () => onOpen(member) : undefined}
          >
            <Person {...member} detail={member.character} />
          </Row>
        ))}
      {tab === 'trivia' &&
        sections.map((section, index) => (
          <TvFocusCard key={index} shape="bare" cornerRadius={14} showRing>
            <XRaySectionCard section={section} />
          </TvFocusCard>
        ))}
      {tab === 'details' &&
        credits.crew.map((member, index) => (
          <Row key={index}>
            <Person {...member} detail={crewJobLabel(t, member.job)} />
          </Row>
        ))}
    </div>
  );
}

const Row = ({
  children,
  ...card
}: {
  children: ReactNode;
  autofocus?: boolean;
  onSelect?: (() => void) | undefined;
}) => (
  <TvFocusCard shape="bare" cornerRadius={14} scrollAlignment={0.5} {...card}>
    {(focused) => (
      <div className={styles.row} data-focused={focused || undefined}>
        {children}
      </div>
    )}
  </TvFocusCard>
);

const Person = ({
  name,
  detail,
  profileUrl,
}: {
  name: string;
  detail: string | null;
  profileUrl: string | null;
}) => (
  <div className={styles.person}>
    <XRayAvatar address={profileUrl} size={tvScaled(42)} />
    <p>
      <b>{name}</b>
      {detail && <small>{detail}</small>}
    </p>
  </div>
);

function ActorView({ page, member }: { page: PlayerScreenState; member: XrayCastEntry }) {
  const { t } = useTranslation();
  const { alsoIn, inPlaylist } = useActorTitles(page, member);
  const titles = inPlaylist.slice(0, MOST_TITLES);
  return (
    <div className={styles.content}>
      <div className={styles.actor}>
        <figure>
          <XRayPortrait address={member.profileUrl} />
        </figure>
        <div>
          <h3>{member.character?.trim() || member.name}</h3>
          <XRayActorLines member={member} alsoIn={alsoIn} />
          {member.id > 0 && (
            <ActionButton
              label={t('playerControls.xrayPause.filmography')}
              autofocus
              onPress={() => openActorFromXray(page, member)}
            />
          )}
        </div>
      </div>
      {titles.length > 0 && <XRayPlaylistHeading count={titles.length} />}
      <div className={styles.titles}>
        {titles.map((link, index) => (
          <TvFocusCard
            key={index}
            cornerRadius={10}
            scrollAlignment={0.8}
            label={link.title}
            onSelect={() => openTitleFromXray(page, link)}
          >
            <figure>
              <XRayPortrait address={link.posterUrl} glyph="filmPlaceholder" />
            </figure>
          </TvFocusCard>
        ))}
      </div>
    </div>
  );
}

/** The cast list that appears on a pause. It takes no focus, so OK resumes. */
export function TvCastStrip({ cast, onClose }: { cast: readonly XrayCastEntry[]; onClose: () => void }) {
  const { t } = useTranslation();
  return (
    <div className={styles.stripScrim} onPointerDown={onClose}>
      <aside className={styles.strip} aria-label={t('playerControls.inThisMovie')}>
        <h2>
          <XRayBadge />
          {t('playerControls.inThisMovie')}
        </h2>
        <div tabIndex={-1}>
          {cast.slice(0, MOST_IN_STRIP).map((member, index) => (
            <Person key={index} {...member} detail={member.character} />
          ))}
        </div>
      </aside>
    </div>
  );
}

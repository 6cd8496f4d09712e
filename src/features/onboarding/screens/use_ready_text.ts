import { useTranslation } from 'react-i18next';
import { useListFailureText } from '#features/catalogue';
import type { ReadyText } from '#features/engagement';
import { useSubscriptionEndText } from '#features/playlists';
import { useNotifier } from '#kit/use_notifier.ts';
import { useSetUp } from '../onboarding_services.ts';
import type { SetupWorkParts } from '../services/setup_work.ts';

type List = SetupWorkParts['liveTv' | 'films' | 'series'];

/** What the set-up's last page says of the playlist: only what has arrived from the provider is ready. */
export function useReadyText(): ReadyText {
  const { t } = useTranslation();
  const { playlists, liveTv, films, series } = useSetUp();
  // The playlist that was just added joins the list a moment later.
  const hasPlaylist = useNotifier(playlists, (p) => p.playlists.length > 0);
  const lists = [useList(liveTv), useList(films), useList(series)];
  const states = lists.map(({ state }) => state);
  const failureText = useListFailureText(lists.find(({ failure }) => failure)?.failure ?? null);
  const endText = useSubscriptionEndText();

  if (!hasPlaylist)
    return { glyph: 'check', title: t('setupReady.title'), text: t('setupReady.subtitleNoPlaylist') };
  if (states.includes('filled'))
    return { glyph: 'check', title: t('setupReady.title'), text: t('setupReady.subtitle') };
  if (states.includes('loading'))
    return { glyph: 'pending', title: t('setupReady.titleLoading'), text: t('setupReady.subtitleLoading') };
  const text = states.includes('failed') ? failureText : (endText ?? t('setupReady.subtitleEmpty'));
  return { glyph: 'warning', title: t('setupReady.titleEmpty'), text };
}

function useList(list: List) {
  const state = useNotifier(list, ({ items, knowledge, activePlaylistId }) =>
    // A new playlist becomes the active one a moment after it has been added.
    items.length > 0 ? 'filled' : activePlaylistId === null ? 'loading' : knowledge,
  );
  return { state, failure: useNotifier(list, ({ failure }) => failure) };
}

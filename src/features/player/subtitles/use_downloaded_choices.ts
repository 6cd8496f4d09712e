import { useEffect, useState } from 'react';
import { toFailure } from '#core/services/failure.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { Failure } from '#platform/contract.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import type { Choice } from '../tracks/track_choices.ts';
import { labelWithLanguage, type SubtitleSearchResult } from './subtitle_results.ts';

/**
 * The subtitle files already on the device for what is playing. `onDone` gets null when a file was applied.
 */
export function useDownloadedChoices(
  page: PlayerScreenState,
  onDone: (failure: Failure | null, label: string) => void,
): Choice[] {
  const screen = useScreen();
  const { externalSubtitles } = page.parts;
  const [found, setFound] = useState<{ scopeKey: string; files: readonly SubtitleSearchResult[] } | null>(
    null,
  );
  const [busyFileId, setBusyFileId] = useState<number | null>(null);
  const current = useNotifier(page.engine, () => externalSubtitles.current);
  const scopeKey = useNotifier(page, () => externalSubtitles.scopeKey);
  useEffect(() => {
    if (page.isLive) return;
    void page.services.onlineSubtitles
      .cachedForContent(externalSubtitles.content)
      .then((files) => setFound({ scopeKey, files }));
  }, [page, externalSubtitles, scopeKey]);

  const stored = found?.scopeKey === scopeKey ? found.files : [];
  const isListed = !current || stored.some(({ fileId }) => fileId === current.fileId);
  return (isListed ? stored : [current, ...stored]).map((result) => ({
    key: `file-${result.fileId}`,
    label: labelWithLanguage(result),
    isChosen: result.fileId === current?.fileId,
    isBusy: result.fileId === busyFileId,
    async choose() {
      if (busyFileId !== null) return;
      setBusyFileId(result.fileId);
      const picked = await externalSubtitles.pick(result, scopeKey).catch(toFailure);
      setBusyFileId(null);
      if (screen.isMounted() && picked) onDone(picked === true ? null : picked, labelWithLanguage(result));
    },
  }));
}

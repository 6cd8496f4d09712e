import { type ClipboardEvent, type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useKit } from '#kit/kit_services.ts';
import { mediumHaptic } from '#kit/motion/haptics.ts';
import { useScreen } from '#kit/screen_context.ts';
import { isListLink, readPastedText } from '../../services/pasted_text.ts';
import type { PlaylistType } from '../../services/playlist.ts';
import {
  changesForType,
  type DraftFaults,
  draftFaults,
  EMPTY_DRAFT,
  hasFaults,
  type PlaylistDraft,
  withLoginOfLink,
} from '../../services/playlist_draft.ts';
import type { ReportFormAction, useAddingPlaylist } from '../use_adding_playlist.ts';

/** A change of this many characters counts as a paste. */
const PASTED_LENGTH = 2;
const isMessage = (text: string) => /\s/.test(text.trim());

/** What is said of pasted text. */
const FOUND = {
  login: 'addPlaylist.linkXtreamFilled',
  portal: 'addPlaylist.linkMacFilled',
  link: 'addPlaylist.linkM3uFilled',
} as const;

interface PlaylistFormOptions
  extends Pick<ReturnType<typeof useAddingPlaylist>, 'isBusy' | 'add' | 'showError'> {
  firstType: PlaylistType;
  report: ReportFormAction | undefined;
}

/** What the viewer has typed or pasted for a new playlist, and what is wrong with it. */
export function usePlaylistForm({ isBusy, add, showError, firstType, report }: PlaylistFormOptions) {
  const { t } = useTranslation();
  const { platform } = useKit();
  const screen = useScreen();
  const [draft, setDraft] = useState<PlaylistDraft>({ type: firstType, ...EMPTY_DRAFT });
  const [faults, setFaults] = useState<DraftFaults>({});
  const [info, setInfo] = useState<(typeof FOUND)[keyof typeof FOUND] | null>(null);

  const change = (changes: Partial<PlaylistDraft>) => {
    setDraft((before) => ({ ...before, ...changes }));
    setFaults({});
    showError(null);
  };
  const chooseType = (type: PlaylistType) => {
    setInfo(null);
    change(changesForType(type));
  };
  const fillIn = (text: string) => {
    const found = readPastedText(text);
    if (!found) return false;
    const { link, login, macAddress } = found;
    // An address alone may be that of a portal.
    const isForPortal = draft.type === 'macPortal' && !login && !macAddress && !isListLink(link);
    const type = isForPortal ? draft.type : found.type;
    change({
      ...changesForType(type),
      link: login?.baseUrl ?? link,
      ...(login && { username: login.username, password: login.password }),
      ...(macAddress && { macAddress }),
    });
    setInfo(macAddress ? FOUND.portal : login ? FOUND.login : FOUND.link);
    report?.('paste', type);
    return true;
  };
  /** `pasteByHand` is called when the browser, or the viewer whom it asks, refuses to tell what was copied. */
  const paste = async (pasteByHand: () => void) => {
    const text = await platform.surroundings.readClipboard().catch(() => null);
    if (!screen.isMounted()) return;
    if (text === null) return pasteByHand();
    if (fillIn(text)) return;
    setInfo(null);
    showError(t('addPlaylist.pasteEmpty'));
  };
  const changeLink = (text: string) => {
    const isPasted = text.length - draft.link.length >= PASTED_LENGTH;
    const found = isPasted ? readPastedText(text) : null;
    const isForList = draft.type === 'm3u' && !isMessage(text);
    if (found?.macAddress || (!isForList && (found?.login || isListLink(found?.link ?? '')))) fillIn(text);
    else change({ link: found && isMessage(text) ? found.link : text });
  };
  /** A field would join the lines of a message, which say what belongs together. */
  const pasteIntoField = (event: ClipboardEvent) => {
    const text = event.clipboardData.getData('text/plain');
    if (!isBusy && isMessage(text) && fillIn(text)) event.preventDefault();
  };
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (isBusy) return;
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    const whole = withLoginOfLink(draft);
    const found = draftFaults(whole);
    setDraft(whole);
    setFaults(found);
    if (hasFaults(found)) {
      report?.('form_invalid', whole.type);
      return mediumHaptic();
    }
    void add({ ...whole, password: whole.password.trim() });
  };
  const field = (name: Exclude<keyof PlaylistDraft, 'type'>) => ({
    value: draft[name],
    onChange: (text: string) => change({ [name]: text }),
    disabled: isBusy,
    fault: faults[name] && t(faults[name]),
  });
  return { draft, setDraft, info, field, changeLink, chooseType, paste, pasteIntoField, submit };
}

/*
 * Puts a question between Back and leaving the application. Back first goes to the caller's
 * `goBack`; only if that returns `false` does the dialog open, and only a confirmed dialog quits.
 */
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useBackInterceptor } from '#kit/navigation/route_context.ts';
import { showConfirmDialog } from '#kit/overlays/show_confirm_dialog.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useServices } from '../services.ts';

/**
 * Asks for confirmation before Back closes the application. `goBack` returns whether it handled Back itself.
 */
export function useExitConfirmation(goBack: () => boolean) {
  const { t } = useTranslation();
  const { platform } = useServices();
  const screen = useScreen();
  // A ref changes at once and without a render, so a second Back while the dialog is open finds it
  // set and opens no second dialog.
  const isAsking = useRef(false);
  const confirmExit = async () => {
    if (isAsking.current) return;
    isAsking.current = true;
    const isLeaving = await showConfirmDialog(screen, {
      title: t('common.exitConfirm.title'),
      message: t('common.exitConfirm.body'),
      confirmLabel: t('common.exit'),
      cancelLabel: t('common.exitConfirm.stay'),
      colour: 'var(--accent-colour)',
      icon: 'signOut',
    });
    isAsking.current = false;
    if (isLeaving) platform.device.quit(t('common.goodbye'));
  };
  useBackInterceptor(() => {
    if (!goBack()) void confirmExit();
    // Returned in both cases, since the answer to the dialog arrives only later.
    return true;
  });
}

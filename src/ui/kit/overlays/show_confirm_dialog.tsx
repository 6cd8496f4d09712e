/*
 * Asks for confirmation on a small card and reduces the route's result to a boolean. A screen that
 * is already gone counts as a refusal, and nothing is pushed.
 */
import { isGone, type ScreenContext } from '../screen_context.ts';
import { type Confirmation, ConfirmationCard } from './confirmation_card.tsx';
import styles from './dialog_cards.module.css';
import { cardRoute } from './dialog_frame.tsx';

/** True only when the confirm button was pressed. */
export async function showConfirmDialog(screen: ScreenContext, confirmation: Confirmation) {
  if (isGone(screen)) return false;
  // A dismissed card resolves with undefined, which the strict comparison turns into false.
  return (await screen.navigator.push(<ConfirmDialogFrame {...confirmation} />, cardRoute)) === true;
}

export const ConfirmDialogFrame = (confirmation: Confirmation) => (
  <div className={styles.centre}>
    <ConfirmationCard {...confirmation} />
  </div>
);

import { createContext, type ReactNode, use } from 'react';
import { layoutMetrics } from '../layout/layout_metrics.ts';
import { isGone, type ScreenContext } from '../screen_context.ts';
import { AdaptiveDialogPanel } from './adaptive_dialog_panel.tsx';
import { dialogRoute } from './dialog_frame.tsx';
import { sheetRoute } from './sheet_frame.tsx';

/** For the dialog. */
interface AdaptiveSheetOptions {
  maxWidth?: number;
  heightFactor?: number;
}

const InsideAppSheet = createContext(false);

/** True inside a dialog opened by `showAdaptiveSheet`, which already has a frame and needs no drag handle. */
export const useIsInsideAppSheet = () => use(InsideAppSheet);

/**
 * Shows a bottom sheet in a narrow window and a dialog otherwise. The content closes it with
 * `useRoute().close(result)`. Resolves with undefined if it is dismissed.
 */
export async function showAdaptiveSheet<Result>(
  screen: ScreenContext,
  content: ReactNode,
  { maxWidth = 520, heightFactor = 0.8 }: AdaptiveSheetOptions = {},
): Promise<Result | undefined> {
  if (isGone(screen)) return undefined;
  if (layoutMetrics({ width: innerWidth, isTvDevice: false }).isCompactWidth)
    return screen.navigator.push<Result>(content, sheetRoute);
  return screen.navigator.push<Result>(
    <InsideAppSheet value>
      <AdaptiveDialogPanel maxWidth={maxWidth} heightFactor={heightFactor}>
        {content}
      </AdaptiveDialogPanel>
    </InsideAppSheet>,
    dialogRoute,
  );
}

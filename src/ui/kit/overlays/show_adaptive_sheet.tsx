import { createContext, type ReactNode, use } from 'react';
import { layoutMetrics } from '../layout/layout_metrics.ts';
import { isGone, type ScreenContext } from '../screen_context.ts';
import { AdaptiveDialogPanel } from './adaptive_dialog_panel.tsx';
import { dialogRoute } from './dialog_frame.tsx';
import { fullBleedSheetRoute, sheetRoute } from './sheet_frame.tsx';

interface AdaptiveSheetOptions {
  /** The first three options apply to the dialog only. */
  maxWidth?: number;
  heightFactor?: number;
  alignHigh?: boolean;
  /** Sheet only: the content adds its own padding for the keyboard and bottom edge. */
  fullBleed?: boolean;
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
  { maxWidth = 520, heightFactor = 0.8, alignHigh = false, fullBleed = false }: AdaptiveSheetOptions = {},
): Promise<Result | undefined> {
  if (isGone(screen)) return undefined;
  if (layoutMetrics({ width: innerWidth, isTvDevice: false }).isCompactWidth)
    return screen.navigator.push<Result>(content, fullBleed ? fullBleedSheetRoute : sheetRoute);
  return screen.navigator.push<Result>(
    <InsideAppSheet value>
      <AdaptiveDialogPanel maxWidth={maxWidth} heightFactor={heightFactor} alignHigh={alignHigh}>
        {content}
      </AdaptiveDialogPanel>
    </InsideAppSheet>,
    dialogRoute,
  );
}

import { createContext, type ReactNode, use } from 'react';
import { layoutMetrics } from '../layout/layout_metrics.ts';
import { isGone, type ScreenContext } from '../screen_context.ts';
import { AdaptiveDialogPanel } from './adaptive_dialog_panel.tsx';
import { dialogRoute } from './dialog_frame.tsx';
import { fullBleedSheetRoute, sheetRoute } from './sheet_frame.tsx';

interface AdaptiveSheetOptions {
  /** The first three are for the dialog. */
  maxWidth?: number;
  heightFactor?: number;
  alignHigh?: boolean;
  /** Of the sheet: the content keeps clear of keyboard and lower edge itself. */
  fullBleed?: boolean;
}

const InsideAppSheet = createContext(false);

/** Is the caller in a dialog made by `showAdaptiveSheet`? It has a frame then and needs no handle to drag it by. */
export const useIsInsideAppSheet = () => use(InsideAppSheet);

/**
 * A sheet from below in a narrow window, a dialog in others. The content closes itself with `useRoute().close(result)`;
 * dismissed, there is no result.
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

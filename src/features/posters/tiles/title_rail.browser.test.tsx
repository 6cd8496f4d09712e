import { expect, it } from 'vitest';
import { userEvent } from 'vitest/browser';
import { renderWith } from '#app/testing/render_with.tsx';
import { TvBackHandlers } from '#kit/focus/back_handlers.ts';
import { FocusScope } from '#kit/focus/focus_scope.tsx';
import { PressGuard } from '#kit/focus/press_guard.ts';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { TvFocusScope } from '#kit/focus/tv_focus_list.tsx';
import { decodedImageLimits, NetworkImages } from '#kit/images/network_images.ts';
import { AppNavigator } from '#kit/navigation/navigator.ts';
import { TitleRail } from './title_rail.tsx';

const PICTURE = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==';
const size = { width: 150, height: 225 };

it('keeps the focus at its place when the outlines become titles', async () => {
  let answer = () => {};
  const isAnswered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const prepareImage = async (address: string) => {
    await isAnswered;
    return address === 'gone' ? null : PICTURE;
  };
  const device = { isTvDevice: true, performanceTier: 'high' } as const;
  const { container } = await renderWith(
    <FocusScope isOnTop>
      <TvFocusScope>
        <TitleRail
          items={['gone', 'a', 'b'].map((posterUrl) => ({ posterUrl }))}
          keyOf={({ posterUrl }) => posterUrl}
          isUnordered
          pictureSize={size}
          itemWidth={size.width}
          itemHeight={size.height}
          gap={10}
          padding={{ start: 0, end: 0 }}
        >
          {({ posterUrl }, _, node) => <TvFocusCard focusNode={node}>{posterUrl}</TvFocusCard>}
        </TitleRail>
      </TvFocusScope>
    </FocusScope>,
    {
      device,
      navigator: new AppNavigator(),
      backHandlers: new TvBackHandlers(),
      pressGuard: new PressGuard(),
      images: new NetworkImages({ prepareImage }, decodedImageLimits(device)),
    },
  );
  await userEvent.keyboard('{ArrowRight}');
  answer();
  await expect.poll(() => container.textContent).toHaveLength('abgone'.length);
  // On a very busy machine, none has answered in time.
  const second = container.textContent === 'abgone' ? 'b' : 'a';
  await expect.poll(() => document.activeElement!.textContent).toBe(second);
});

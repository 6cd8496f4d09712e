import { useEffect, useState } from 'react';
import { type DeviceRecord, isLowTierTv } from '#core/device_facts.ts';
import type { TitleLook } from '#core/titles.ts';
import type { PictureBox } from '#platform/contract.ts';
import { type KitServices, useKit } from '../kit_services.ts';
import { useIsInFront } from '../navigation/use_is_in_front.ts';
import { boxOfFrame, choosePicture, inSizeFor, type PictureFrame } from './choose_picture.ts';
import { type ImageServices, useImageServices } from './image_services.ts';
import type { NetworkImages } from './network_images.ts';
import { useNetworkImage } from './use_network_image.ts';

type Size = Omit<PictureBox, 'fit'>;

/** The picture that a frame of this size draws of a title, and the copy of it to load. */
export function pictureOfTitle(
  images: Pick<NetworkImages, 'shapeOf'>,
  title: TitleLook,
  frame: PictureFrame,
  size: Size,
) {
  const chosen = choosePicture(title, frame, images.shapeOf);
  const box = boxOfFrame(frame, size);
  const isUpright = frame === 'upright' || frame === 'fan' || chosen.kind === 'whole';
  const width = (isUpright ? box.width : (box.height * 16) / 9) * devicePixelRatio;
  const file = chosen.address && inSizeFor(chosen.address, isUpright ? 'upright' : 'wide', width);
  return { ...chosen, box, file: chosen.kind === 'colours' ? null : file };
}

/** A slow television would need too long for a larger hero. */
function affordable(device: DeviceRecord, frame: PictureFrame, { width, height }: Size): Size {
  const scale = isLowTierTv(device) && frame === 'hero' ? Math.min(1, SLOW_HERO_WIDTH / (width || 1)) : 1;
  return { width: width * scale, height: height * scale };
}

/** Loads in advance what `TitlePicture` will draw of a title in a frame of this size. Returns whether there is a picture. */
export async function preloadTitle(
  { images, device }: Pick<ImageServices & KitServices, 'images' | 'device'>,
  title: TitleLook,
  frame: PictureFrame,
  size: Size,
  signal?: AbortSignal,
) {
  const asked = new Set<string>();
  let isThere = false;
  for (;;) {
    const { file, box } = pictureOfTitle(images, title, frame, affordable(device, frame, size));
    // What has been learned from one address may lead to another.
    if (!file || asked.has(file)) return isThere;
    asked.add(file);
    isThere = (await images.load(file, box, signal)) !== null;
  }
}

/** Loads what a frame draws of a title, and goes on to its next picture when one does not load. */
export function useTitlePicture(title: TitleLook, frame: PictureFrame, size: Size) {
  const { images } = useImageServices();
  const { device } = useKit();
  const picture = pictureOfTitle(images, title, frame, affordable(device, frame, size));
  const box = size.width ? picture.box : NO_BOX;
  const { place, fadesIn } = useNetworkImage(picture.file, box);
  useMissingPictures(images, [title.posterUrl, title.backdropUrl], box);
  return { ...picture, place, fadesIn, shape: (picture.address && images.shapeOf(picture.address)) || 2 / 3 };
}

const SLOW_HERO_WIDTH = 960;
const NO_BOX = { width: 0, height: 0, fit: 'cover' } as const;

/** Draws the title again when one of its missing pictures can be loaded, as the network may be back. */
function useMissingPictures(
  images: Pick<NetworkImages, 'loadWhenThere' | 'missingSince'>,
  addresses: readonly (string | null | undefined)[],
  { width, height, fit }: PictureBox,
) {
  const [, drawAgain] = useState({});
  const missing = addresses.find((address) => address && images.missingSince(address) !== null);
  const isInFront = useIsInFront();
  useEffect(() => {
    if (!missing || !width || !isInFront) return;
    const gone = new AbortController();
    void images
      .loadWhenThere(missing, { width, height, fit }, gone.signal)
      .then(() => !gone.signal.aborted && drawAgain({}));
    return () => gone.abort();
  }, [images, missing, isInFront, width, height, fit]);
}

import { createLog } from '#core/log.ts';

const LONGEST_SIDE = 1600;
const log = createLog('Feedback');

/**
 * Returns the picture as a PNG of limited size, or null if it cannot be read.
 * Redrawing also drops its metadata.
 */
export async function normaliseScreenshot(file: Blob): Promise<Blob | null> {
  try {
    const image = await createImageBitmap(file);
    const scale = Math.min(1, LONGEST_SIDE / Math.max(image.width, image.height));
    const scaled = (length: number) => Math.max(1, Math.round(length * scale));
    const canvas = new OffscreenCanvas(scaled(image.width), scaled(image.height));
    const context = canvas.getContext('2d')!;
    context.imageSmoothingQuality = 'medium';
    context.drawImage(image, 0, 0, canvas.width, canvas.height);
    image.close();
    return await canvas.convertToBlob({ type: 'image/png' });
  } catch (error) {
    log('unreadable picture:', error);
    return null;
  }
}

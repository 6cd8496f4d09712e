import { useCallback, useEffect, useState } from 'react';
import { useKit } from '../kit_services.ts';

/**
 * Pictures of the embedded services, for the gallery: `picture('f12p.jpg')` is the
 * poster of the twelfth film.
 */
export function useExamplePictures() {
  const { platform } = useKit();
  const [origin, setOrigin] = useState('');
  useEffect(() => {
    void platform.device.launch().then(({ settings }) => setOrigin(settings.KORVELLO_TMDB_IMAGES_URL ?? ''));
  }, [platform]);
  return useCallback(
    (name: string, size = 'w500') => (origin ? `${origin}/t/p/${size}/${name}` : null),
    [origin],
  );
}

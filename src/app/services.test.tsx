import { useTranslation } from 'react-i18next';
import { expect, it } from 'vitest';
import { buildOnDemand, useServices } from './services.ts';
import { renderApp } from './testing/render_app.tsx';

function Facts() {
  const { environment } = useServices();
  const { t } = useTranslation();
  return `${environment.environment}: ${t('errors.tryAgain')}`;
}

it('lets two applications live side by side', async () => {
  const one = await renderApp(<Facts />, { language: 'fr', launch: { environment: 'preprod' } });
  const two = await renderApp(<Facts />, { language: 'es' });
  await one.services.cacheManager.setCached('cache_explorer', 'of the first', 'explorer');
  expect(await two.services.cacheManager.getCached('cache_explorer')).toBeNull();
  expect(one.container.textContent).toContain('preprod: Réessayer');
  expect(two.container.textContent).toContain('production: Reintentar');
});

it('can build every service', async () => {
  const { services } = await renderApp('a screen');
  for (const name of Object.getOwnPropertyNames(services))
    expect(services[name as keyof typeof services], name).toBeDefined();
});

interface Letters {
  a: { dispose(): void };
  b: { dispose(): void };
  never: string;
  chicken: string;
  egg: string;
}

it('builds what is read, once, and ends it in the opposite order', () => {
  const steps: string[] = [];
  const letter = (name: string) => {
    steps.push(`+${name}`);
    return { dispose: () => void steps.push(`-${name}`) };
  };
  const { services, dispose } = buildOnDemand<Letters>(
    {},
    {
      b: ({ a }) => a && letter('b'),
      a: () => letter('a'),
      never: () => steps.push('never'),
      chicken: ({ egg }) => egg,
      egg: ({ chicken }) => chicken,
    },
  );
  expect(services.b).toBe(services.b);
  expect(() => services.egg).toThrow('egg → chicken → egg');
  dispose();
  // What still runs at that moment may read it, and must not start it again.
  expect(services.b).toBeDefined();
  expect(steps).toEqual(['+a', '+b', '-b', '-a']);
});

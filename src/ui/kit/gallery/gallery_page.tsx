/*
 * Collects the `examples.tsx` modules of the neighbouring folders and lets the query string decide
 * which of them to draw. The page keeps no state: its links are query strings made by `address`,
 * so a reload shows the same view again.
 */
import type { Examples } from './examples.ts';
import styles from './gallery_page.module.css';

/**
 * Vite resolves this call while building, so its arguments have to stay literals. Being eager, it
 * fills the map before the first render.
 */
const files = import.meta.glob<Examples>('../*/examples.tsx', { eager: true, import: 'default' });
/**
 * '../overlays/examples.tsx' splits into '..', 'overlays' and 'examples.tsx', so the key is
 * 'overlays'.
 */
const folders = new Map(Object.entries(files).map(([path, examples]) => [path.split('/')[1]!, examples]));

/**
 * All components of the kit, for building and testing: `?page=gallery&folder=overlays`, and with `&example=NAME` one
 * of them with the whole page to itself. Only with `npm start -- --environment development`.
 */
export function GalleryPage() {
  const query = new URLSearchParams(location.search);
  const folder = query.get('folder') ?? 'theme';
  // An unknown folder leaves the examples empty, but the navigation is still drawn.
  const examples = folders.get(folder) ?? {};
  const Example = examples[query.get('example') ?? ''];
  if (Example)
    return (
      <div className={styles.whole}>
        <Example />
      </div>
    );
  return (
    <div className={styles.page}>
      <nav className={styles.folders}>
        {[...folders.keys()].map((name) => (
          <a key={name} href={address(name)} aria-current={name === folder ? 'page' : undefined}>
            {name}
          </a>
        ))}
      </nav>
      <main className={styles.examples}>
        {Object.entries(examples).map(([name, Shown]) => (
          <section key={name} aria-label={name}>
            <h2>
              <a href={address(folder, name)} tabIndex={-1}>
                {name}
              </a>
            </h2>
            <Shown />
          </section>
        ))}
      </main>
    </div>
  );
}

const address = (folder: string, example?: string) =>
  `?${new URLSearchParams({ page: 'gallery', folder, ...(example && { example }) })}`;

/*
 * Fills a map from folder names to pages when the module loads, then lets the query choose the
 * folder and the example. The kit's examples are imported with the module, while those of features
 * sit behind lazy pages. Kit examples render directly, but feature examples wait for the
 * application's start to be decided. All links only change the query, so the address holds the
 * whole state.
 */
import { type ComponentType, type ReactNode, useEffect } from 'react';
import type { Examples } from '#kit/gallery/examples.ts';
import { lazyPage } from '#kit/navigation/lazy_page.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useServices } from '../services.ts';
import { Splash } from '../start/splash.tsx';
import styles from './gallery_page.module.css';

interface PageProps {
  folder: string;
  /** The one example that gets the whole page. */
  example: string | null;
}
type ExamplesProps = PageProps & { examples: Examples };

const kit = import.meta.glob<Examples>('../../ui/kit/*/examples.tsx', { eager: true, import: 'default' });
const features = import.meta.glob<Examples>(['../../features/*/examples.tsx', '../*/examples.tsx'], {
  import: 'default',
});

const folders = new Map<string, ComponentType<PageProps>>();
/**
 * The last folder of the path is the name: `../../ui/kit/overlays/examples.tsx` gives `overlays`.
 */
const folderOf = (path: string) => path.split('/').at(-2)!;
for (const [path, examples] of Object.entries(kit))
  folders.set(folderOf(path), (props) => <KitExamples {...props} examples={examples} />);
// Runs after the kit's loop, so a feature folder of the same name would take the place of the
// kit's.
for (const [path, load] of Object.entries(features))
  folders.set(
    folderOf(path),
    lazyPage(async () => {
      const examples = await load();
      return (props) => <FeatureExamples {...props} examples={examples} />;
    }),
  );

/**
 * All components of the kit and some screens of features, for building and testing:
 * `?page=gallery&folder=overlays`, and with `&example=NAME` one of them with the whole page to itself. Only
 * with `npm start -- --environment development`.
 */
export function GalleryPage() {
  const query = new URLSearchParams(location.search);
  const folder = query.get('folder') ?? 'theme';
  const example = query.get('example');
  // An unknown folder leaves `page` undefined, and the links are still there to choose another.
  const Page = folders.get(folder);
  const page = Page && <Page folder={folder} example={example} />;
  if (example) return <div className={styles.whole}>{page}</div>;
  return (
    <div className={styles.page}>
      <nav className={styles.folders}>
        {[...folders.keys()].map((name) => (
          <a key={name} href={address(name)} aria-current={name === folder ? 'page' : undefined}>
            {name}
          </a>
        ))}
      </nav>
      <main className={styles.examples}>{page}</main>
    </div>
  );
}

function KitExamples({ folder, example, examples }: ExamplesProps) {
  const Example = examples[example ?? ''];
  if (Example) return <Example />;
  return Object.entries(examples).map(([name, Shown]) => (
    <section key={name} aria-label={name}>
      <ExampleHeading folder={folder} name={name} />
      <Shown />
    </section>
  ));
}

/** Screens need the whole page and the data of a signed-in viewer, so the folder's page only lists them. */
function FeatureExamples({ folder, example, examples }: ExamplesProps) {
  // Without an example, or with an unknown name, the lookup finds nothing and the list of links
  // follows.
  const Example = examples[example ?? ''];
  if (Example)
    return (
      <AfterColdStart>
        <Example />
      </AfterColdStart>
    );
  return Object.keys(examples).map((name) => (
    <section key={name} aria-label={name}>
      <ExampleHeading folder={folder} name={name} />
    </section>
  ));
}

function AfterColdStart({ children }: { children: ReactNode }) {
  const { appStart } = useServices();
  const kind = useNotifier(appStart, (start) => start.page.kind);
  useEffect(() => void appStart.decide(), [appStart]);
  // The example is not mounted during these three stages, so it cannot read data before the start
  // is decided.
  return kind === 'opening' || kind === 'splash' || kind === 'coldStart' ? <Splash /> : children;
}

const ExampleHeading = ({ folder, name }: { folder: string; name: string }) => (
  <h2>
    <a href={address(folder, name)} tabIndex={-1}>
      {name}
    </a>
  </h2>
);

/**
 * Spreading a missing example adds nothing: `address('theme')` gives `?page=gallery&folder=theme`.
 */
const address = (folder: string, example?: string) =>
  `?${new URLSearchParams({ page: 'gallery', folder, ...(example && { example }) })}`;

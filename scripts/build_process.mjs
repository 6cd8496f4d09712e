// Builds the page and the host into the folder that is given. It is a process of its own, because the
// bundler's memory would otherwise stay with the host all evening.
import { build } from 'vite';

process.env.NODE_ENV = 'production';
const [folder] = process.argv.slice(2);
const parts = { page: 'vite.config.ts', host: 'vite.host.config.ts' };
try {
  await Promise.all(
    Object.entries(parts).map(([name, configFile]) =>
      build({
        configFile,
        logLevel: 'warn',
        build: {
          outDir: `${folder}/${name}`,
          chunkSizeWarningLimit: 10_000, // large chunks are fine, because they are served locally
          rolldownOptions: { checks: { bundlerTimings: false } }, // only a busy machine has any
        },
      }),
    ),
  );
} catch (error) {
  process.send(error.message, () => process.exit(1));
}

// Read before anything else, also by versions of Node that know neither modules nor newer JavaScript.
const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(
    `Korvello needs Node 24 (20.19 is enough), and this is ${process.version}. ` +
      'Get it from https://nodejs.org/en/download, then start again.',
  );
  process.exit(1);
}
// What this process starts need not look again, and an update may have moved this file by then.
process.execArgv.splice(process.execArgv.indexOf('-r'), 2);

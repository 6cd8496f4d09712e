import { SealedBox } from '../stores/sealed_box.ts';

/** Another process that wants to open a box. Tells the code of its failure. */
await SealedBox.open(process.argv[2]!, Buffer.alloc(32, 1)).then(
  () => process.send!('open'),
  (failure) => process.send!(failure.code),
);
process.disconnect();

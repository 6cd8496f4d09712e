import { SealedBox } from '../storage/sealed_box.ts';

/** A second process that tries to open a box and reports the code of its failure. */
await SealedBox.open(process.argv[2]!, Buffer.alloc(32, 1)).then(
  () => process.send!('open'),
  (failure) => process.send!(failure.code),
);
process.disconnect();

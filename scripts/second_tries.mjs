/** A Vitest reporter that names each test that passed only at its second try, with the error of the first. */
export default class SecondTries {
  onTestRunEnd(modules) {
    const tests = modules.flatMap((module) => [...module.children.allTests()]);
    const flaky = tests.filter((test) => test.diagnostic()?.flaky);
    if (flaky.length > 0) console.log(`\n${flaky.length} passed only at the second try:`);
    for (const test of flaky) {
      const [error] = test.result().errors ?? [];
      const place = error?.stack
        ?.split('\n')
        .find((line) => /^\s+at /.test(line) && !line.includes('node_modules'));
      console.log(
        `\n${test.module.relativeModuleId} › ${test.fullName}\n  ${error?.message}\n${place ?? ''}`,
      );
    }
  }
}

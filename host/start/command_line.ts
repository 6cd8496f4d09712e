import { parseArgs } from 'node:util';
import { isOurLink } from './link_schemes.ts';

/** The arguments after `npm start --`. */
export interface CommandLine {
  data: string | undefined;
  port: number | undefined;
  environment: string | undefined;
  isTelevision: boolean;
  /** Runs beside the host of the same data folder and uses its services. */
  isSecondDevice: boolean;
  opensWindow: boolean;
  isLogged: boolean;
  link: string | null;
}

const HELP = `npm start -- [--tv] [--second-device] [--no-open] [--port N] [--data DIR] [--environment NAME] [--log] [LINK]`;

/** Exits with a usage line when the arguments are invalid. */
export function parseCommandLine(args: string[]): CommandLine {
  try {
    const { values, positionals } = parseArgs({
      args,
      allowPositionals: true,
      options: {
        data: { type: 'string' },
        port: { type: 'string' },
        tv: { type: 'boolean', default: false },
        'second-device': { type: 'boolean', default: false },
        environment: { type: 'string' },
        'no-open': { type: 'boolean', default: false },
        log: { type: 'boolean', default: false },
      },
    });
    const port = values.port === undefined ? undefined : Number(values.port);
    if (port !== undefined && !(Number.isInteger(port) && port >= 0 && port < 65_536)) {
      throw new Error(`${values.port} is not a port number.`);
    }
    const [link = null, ...others] = positionals;
    if (others.length > 0 || (link && !isOurLink(link)))
      throw new Error(`${positionals.join(' ')} is not a Korvello link.`);
    return {
      data: values.data,
      port,
      environment: values.environment,
      isTelevision: values.tv,
      isSecondDevice: values['second-device'],
      opensWindow: !values['no-open'],
      isLogged: values.log,
      link,
    };
  } catch (error) {
    console.error(`${(error as Error).message}\n${HELP}`);
    process.exit(1);
  }
}

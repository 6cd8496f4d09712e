import 'react';

/** Custom properties in `style={{ '--dialog-colour': colour }}`. */
declare module 'react' {
  interface CSSProperties {
    [name: `--${string}`]: string | number | undefined;
  }
}

/** Runs one callback after the next frame is painted. Further requests are dropped while one is pending. */
export class AfterFrame {
  #frame = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #isPending = false;

  readonly run = (callback: () => void) => {
    if (this.#isPending) return;
    this.#isPending = true;
    // Callbacks of a frame run before it is drawn, a task that they start runs after it.
    this.#frame = requestAnimationFrame(() => {
      this.#timer = setTimeout(() => {
        this.#isPending = false;
        callback();
      });
    });
  };

  readonly cancel = () => {
    this.#isPending = false;
    cancelAnimationFrame(this.#frame);
    clearTimeout(this.#timer);
  };
}

import type { NotificationTray, PushPermission } from '#platform/push.ts';

/** Stands in for the system's notifications. The permission is refused unless a test sets `answer`. */
export class TestTray implements NotificationTray {
  current: PushPermission = 'default';
  answer: PushPermission = 'denied';
  questions = 0;
  shown: { title: string; body: string; tap(): void }[] = [];

  permission() {
    return this.current;
  }

  async requestPermission() {
    if (this.current !== 'default') return this.current;
    this.questions++;
    this.current = this.answer;
    return this.current;
  }

  show({ title, body }: { title: string; body: string }, tap: () => void) {
    const notification = { title, body, tap };
    this.shown.push(notification);
    return () => {
      this.shown = this.shown.filter((other) => other !== notification);
    };
  }
}

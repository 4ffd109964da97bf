/**
 * Lets the first report through, then at most one in each interval, and always the last, so that a
 * page draws a steady bar instead of thousands of messages.
 */
export function throttle<Report>(
  intervalMs: number,
  isLast: (report: Report) => boolean,
  send: (report: Report) => void,
) {
  let sentAt = Number.NEGATIVE_INFINITY;
  return (report: Report) => {
    const now = performance.now();
    if (now - sentAt < intervalMs && !isLast(report)) return;
    sentAt = now;
    send(report);
  };
}

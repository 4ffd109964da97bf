/** Throttles progress reports: sends the first, then one in each interval at most, and always the last. */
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

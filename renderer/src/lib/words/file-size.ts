const KB = 1024;
const MB = KB * KB;

/** Nothing for a size that is unknown. */
export function fmtSize(bytes?: number) {
  if (!bytes) return "";
  return bytes < MB ? `${Math.round(bytes / KB)} KB` : `${(bytes / MB).toFixed(1)} MB`;
}

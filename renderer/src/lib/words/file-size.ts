const KB = 1024;
const MB = KB * KB;

/** Returns an empty text if the size is unknown. */
export function fmtSize(bytes?: number) {
  if (!bytes) return "";
  return bytes < MB ? `${Math.round(bytes / KB)} KB` : `${(bytes / MB).toFixed(1)} MB`;
}

/** The 32-bit FNV-1a hash, for seeds that have to be the same on every visit and computer. */
export function fnv1a(text: string) {
  let hash = 2166136261;
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 16777619);
  return hash >>> 0;
}

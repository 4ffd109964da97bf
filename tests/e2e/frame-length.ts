/** Runs in a page. Returns the duration of a frame, measured over several, as two may be reported almost at once. */
export async function frameLength() {
  const nextFrame = () => new Promise<number>(requestAnimationFrame);
  const first = await nextFrame();
  let last = first;
  for (let frame = 0; frame < 10; frame++) last = await nextFrame();
  return (last - first) / 10;
}

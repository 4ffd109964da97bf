/** Either the square in the middle, or the whole picture with no side longer than this. In pixels. */
export type PictureSize = { square: number } | { longestSide: number };

const READABLE_TYPES = ["image/jpeg", "image/png", "image/webp", "image/gif", "image/bmp"];
const QUALITY = 0.85;

/** Turns a file that the student chose into a JPEG data URL of this size; fails with a sentence for them. */
export async function pictureFrom(file: File, size: PictureSize) {
  if (!READABLE_TYPES.includes(file.type.toLowerCase())) {
    throw new Error("Choose a JPEG, PNG or WebP picture.");
  }
  const image = await createImageBitmap(file).catch(() => null);
  if (!image) throw new Error("That file could not be read as a picture.");
  try {
    return draw(image, size);
  } finally {
    image.close();
  }
}

function draw(image: ImageBitmap, size: PictureSize) {
  const { from, to } = cutOut(image, size);
  const canvas = document.createElement("canvas");
  canvas.width = to.width;
  canvas.height = to.height;
  const surface = canvas.getContext("2d");
  if (!surface) throw new Error("This computer could not prepare the picture.");
  // A JPEG has nothing to see through, and what was clear would turn black.
  surface.fillStyle = "white";
  surface.fillRect(0, 0, to.width, to.height);
  surface.imageSmoothingQuality = "high";
  surface.drawImage(image, from.x, from.y, from.width, from.height, 0, 0, to.width, to.height);
  return canvas.toDataURL("image/jpeg", QUALITY);
}

/** Which part of the image is drawn, and how large it becomes. */
export function cutOut({ width, height }: { width: number; height: number }, size: PictureSize) {
  if ("square" in size) {
    const side = Math.min(width, height);
    return {
      from: { x: (width - side) / 2, y: (height - side) / 2, width: side, height: side },
      to: { width: size.square, height: size.square },
    };
  }
  const scale = Math.min(1, size.longestSide / Math.max(width, height));
  const scaled = (length: number) => Math.max(1, Math.round(length * scale));
  return { from: { x: 0, y: 0, width, height }, to: { width: scaled(width), height: scaled(height) } };
}

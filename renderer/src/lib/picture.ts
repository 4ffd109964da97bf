/** Target size in pixels: a square from the middle, or the whole picture with a limited longest side. */
export type PictureSize = { square: number } | { longestSide: number };

const READABLE_TYPES = ["image/jpeg", "image/png", "image/webp", "image/gif", "image/bmp"];
const QUALITY = 0.85;

/** Converts an image file to a JPEG data URL. Rejects with a message for the student. */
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
  // JPEG has no transparency; transparent areas would become black.
  surface.fillStyle = "white";
  surface.fillRect(0, 0, to.width, to.height);
  surface.imageSmoothingQuality = "high";
  surface.drawImage(image, from.x, from.y, from.width, from.height, 0, 0, to.width, to.height);
  return canvas.toDataURL("image/jpeg", QUALITY);
}

/** Returns the source area and the target size. */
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

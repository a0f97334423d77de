/*
 * Builds a small PNG from plain bytes: drawMachine colours the points row by row, and chunk wraps
 * the header, the compressed rows and the end mark. The picture is made once, when the module
 * loads, and shared as one File.
 */
import { crc32, deflateSync } from "node:zlib";

const WIDTH = 160;
const HEIGHT = 120;
const SKY = [150, 180, 200];
const GROUND = [120, 105, 85];
const MACHINE = [235, 165, 30];

/**
 * The length counts the data alone, while the checksum covers type and data together. Both are
 * written into one frame, whose halves then go before and after the content.
 */
function chunk(type: string, data: Buffer): Buffer {
  const content = Buffer.concat([Buffer.from(type), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length, 0);
  frame.writeUInt32BE(crc32(content), 4);
  return Buffer.concat([frame.subarray(0, 4), content, frame.subarray(4)]);
}

/** A yellow machine in a quarry, as far as 160 × 120 points allow. */
function drawMachine(): Buffer {
  const rows = Array.from({ length: HEIGHT }, (_, y) => {
    const colors = Array.from({ length: WIDTH }, (_, x) => {
      const body = x > 50 && x < 120 && y > 55 && y < 85;
      const cabin = x > 55 && x < 80 && y > 35 && y < 60;
      return body || cabin ? MACHINE : y < 70 ? SKY : GROUND;
    });
    // Each row begins with a filter byte, 0 for no filter, so it takes 1 + 160 × 3 = 481 bytes.
    return [0, ...colors.flat()];
  });
  const header = Buffer.alloc(13);
  header.writeUInt32BE(WIDTH, 0);
  header.writeUInt32BE(HEIGHT, 4);
  // Eight bits per colour, no transparency.
  header.set([8, 2], 8);
  return Buffer.concat([
    Buffer.from("\x89PNG\r\n\x1a\n", "latin1"),
    chunk("IHDR", header),
    chunk("IDAT", deflateSync(Buffer.from(rows.flat()))),
    chunk("IEND", Buffer.alloc(0)),
  ]);
}

/** The file behind the photos of the sample data. */
export const SAMPLE_PICTURE = new File([new Uint8Array(drawMachine())], "machine.png", { type: "image/png" });

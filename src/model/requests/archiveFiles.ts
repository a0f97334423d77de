import { z } from "zod";
import { instant, uuid } from "../server/fields";
import { ARCHIVE_FILE_KINDS } from "./archiveKinds";

/** A file kept with a request or a machine. */
export const archiveFileDtoSchema = z.strictObject({
  id: uuid,
  kind: z.enum(ARCHIVE_FILE_KINDS),
  name: z.string(),
  mime: z.string(),
  sizeBytes: z.int().nonnegative(),
  inPassport: z.boolean(),
  /** The server holds a poster frame of the video. */
  poster: z.boolean(),
  createdBy: z.string(),
  createdById: uuid,
  createdAt: instant,
});
export type ArchiveFile = z.infer<typeof archiveFileDtoSchema>;

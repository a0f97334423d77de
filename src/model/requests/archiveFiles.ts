import { z } from "zod";
import { instant, uuid } from "../server/fields";
import { type CodeOf, codes } from "../text/codes";

const archiveFileKinds = codes({
  WORK_ORDER: "Заказ-наряд",
  ACT: "Акт выполненных работ",
  PHOTO_FAILED: "Фото неисправного узла",
  PHOTO_NEW: "Фото нового узла",
  OTHER: "Другой файл",
  REPAIR_PHOTO: "Фото ремонта",
  REPAIR_VIDEO: "Видео ремонта",
});
export const ARCHIVE_FILE_KINDS = archiveFileKinds.codes;
export const ARCHIVE_FILE_LABELS = archiveFileKinds.labels;
export type ArchiveFileKind = CodeOf<typeof ARCHIVE_FILE_KINDS>;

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

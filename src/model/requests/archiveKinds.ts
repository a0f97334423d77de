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

export const ARCHIVE_PHOTO_KINDS: readonly ArchiveFileKind[] = ["PHOTO_FAILED", "PHOTO_NEW", "REPAIR_PHOTO"];
/** Photos and videos of a repair, which are shown together; the other kinds are papers. */
export const REPAIR_MEDIA_KINDS: readonly ArchiveFileKind[] = ["REPAIR_PHOTO", "REPAIR_VIDEO"];

/** For one request. */
export const REPAIR_MEDIA_MAX = 20;
export const REPAIR_VIDEO_MAX_BYTES = 100 * 1024 * 1024;
/** A larger poster frame is left out. */
export const REPAIR_VIDEO_POSTER_MAX_BYTES = 300 * 1024;
export const REPAIR_VIDEO_TYPES = ["video/mp4", "video/quicktime", "video/webm"] as const;
/** Scans of one repair from before. */
export const ARCHIVE_FILES_MAX = 10;

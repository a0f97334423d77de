/*
 * Reads a person's documents and opens the scan of one.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import { openFile } from "@/media/documents";
import type { StaffDocument } from "./staffDocumentRules";

export const staffDocumentsKey = (userId: string) => ["users", "documents", userId] as const;

/**
 * Both addresses share one cache key, so `own` changes where the list comes from, not where it is
 * kept. Without retries a refusal such as 403 shows at once.
 */
export const staffDocuments = (userId: string, own: boolean) =>
  read<StaffDocument[]>(
    staffDocumentsKey(userId),
    own ? at("me", "documents") : at("users", userId, "documents"),
    { retry: false },
  );

export async function openScan({ id, file }: Pick<StaffDocument, "id" | "file">): Promise<void> {
  if (file) await openFile(`/api/v1${at("staff-documents", id, "file")}`, file);
}

import { dropDraft } from "@/core/drafts";
import * as files from "@/device/files";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import { keepCopy, removeCopies } from "@/sync/keptPhotos";
import { localId } from "@/sync/localId";
import { formStore, type Store } from "@/ui/formStore";
import { NEW_REPORT, type ReportDraft } from "./reportRules";

/**
 * The reports that are being written, by their drafts' files. The home and the request's card show the same one, and
 * whichever is covered stays alive: with a report of its own it would write that over the other's draft.
 */
const reports = new Map<string, Store<ReportDraft>>();

/** The report whose draft is in this file. `draft` is what an earlier run of the app has left there. */
export function reportIn(file: string, draft = NEW_REPORT): Store<ReportDraft> {
  const report = reports.get(file) ?? formStore(draft);
  reports.set(file, report);
  return report;
}

const photosOf = ({ checks }: ReportDraft) => Object.values(checks).flatMap(({ photo }) => photo ?? []);

/** Changes a report. The photos that it no longer holds are deleted. */
export function enterReport(report: Store<ReportDraft>, change: Partial<ReportDraft>): void {
  const before = photosOf(report.get());
  report.fill(change);
  const now = photosOf(report.get());
  removeCopies(
    files,
    before.filter(({ uri }) => !now.some((photo) => photo.uri === uri)),
  );
}

/** Empties a report that the server has, and deletes its draft with the photos. */
export function forgetReport(file: string, draft?: ReportDraft): Promise<void> {
  enterReport(reportIn(file, draft), NEW_REPORT);
  return dropDraft(file);
}

/** Takes a picked photo to where it survives until its report is sent. Fails when it can't be written there. */
export async function keepCheckPhoto(photo: PickedPhoto): Promise<PickedPhoto> {
  const { uri } = await keepCopy(files, "visit-report-photos", localId(), photo);
  void removeTemporary(photo.uri);
  return { ...photo, uri };
}

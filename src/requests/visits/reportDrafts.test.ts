/*
 * Follows the photos of visit reports on an in-memory disk: they are copied when picked, and
 * deleted once their report is changed or forgotten. File contents are compared, because the
 * copies get new addresses.
 */
import { expect, test } from "vitest";
import { readDraft, writeDraft } from "@/core/drafts";
import { files } from "@/device/disk.memory";
import type { PickedPhoto } from "@/media/takePhoto";
import { enterReport, forgetReport, keepCheckPhoto, reportIn } from "./reportDrafts";

const FILE = "draft-visit-report-u-1.json";
const taken = async (name: string): Promise<PickedPhoto> => {
  const uri = `file:///cache/${name}.jpg`;
  files.set(uri, new Blob([name]));
  return keepCheckPhoto({ uri, mimeType: "image/jpeg", takenAt: "2027-05-03T06:00:00Z" });
};
const result = (photo?: PickedPhoto) => ({ checks: { 0: { skipped: false, note: "Сухо", photo } } });
const stored = () => Promise.all([...files.values()].map((file) => file.text()));

test("a visit's report is one wherever it is shown, and its photos live as long as it holds them", async () => {
  const report = reportIn(FILE);
  enterReport(report, result(await taken("first")));
  expect(reportIn(FILE).get()).toMatchObject({ checks: { 0: { note: "Сухо" } } });
  // Polled because the picked original is removed without being waited for; only the kept copy may
  // remain.
  await expect.poll(stored).toEqual(["first"]);

  enterReport(report, result(await taken("second")));
  await expect.poll(stored).toEqual(["second"]);

  await writeDraft(FILE, { typed: report.get() });
  await forgetReport(FILE);
  expect(reportIn(FILE).get()).toMatchObject({ report: "", checks: {} });
  expect(await readDraft(FILE)).toBeNull();
  await expect.poll(stored).toEqual([]);
});

test("a draft of an earlier run that the server turns out to have goes with its photos", async () => {
  const photo = await taken("earlier");
  // No report is open for this file, so the draft passed in fills a new one first. Emptying that
  // finds the photo; without the draft its copy would stay on the disk.
  await forgetReport("draft-visit-report-u-2.json", { report: "Готово", checksOf: "", ...result(photo) });
  await expect.poll(stored).toEqual([]);
});

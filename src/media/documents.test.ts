/*
 * Runs the document downloads against a stubbed `fetch` and a disk in memory, with mocks for the
 * dialogs, the share sheet and the token refresh. The tests queue the server's answers, call a
 * download and check what the user was told, what reached the share sheet and which files are
 * left. Each test starts with a signed-in user and an empty disk, because the downloads watch
 * whether whoever asked is still there.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { refresh, setTokenOwner } from "@/core/tokens";
import { ask, tell } from "@/device/dialogs";
import { files } from "@/device/disk.memory";
import { openShareSheet } from "@/device/share";
import { downloadAct, downloadInvoice, openFile, sharePassPdf } from "./documents";

// Only the refresh is replaced: the real token owner has to stay, so that `setTokenOwner` acts on
// what the downloads check.
vi.mock(import("@/core/tokens"), async (original) => ({
  ...(await original()),
  refresh: vi.fn(async () => {}),
}));
vi.mock("@/device/dialogs", () => ({ ask: vi.fn(async () => true), tell: vi.fn() }));
vi.mock("@/device/share", () => ({ openShareSheet: vi.fn(async () => true) }));

const server = vi.fn<(url: string) => Promise<Response>>();
/**
 * One answer per status, used up in order: `answers(401, 200)` refuses the first request and lets
 * the second through.
 */
const answers = (...statuses: number[]) => {
  for (const status of statuses) server.mockResolvedValueOnce(new Response("{}", { status }));
};

beforeEach(() => {
  vi.stubGlobal("fetch", server);
  // Forgets the recorded calls but keeps the implementations, so `ask` and `openShareSheet` still
  // give true.
  vi.clearAllMocks();
  setTokenOwner("anna");
  files.clear();
});
afterEach(() => vi.unstubAllGlobals());

test("an act goes to the share sheet, also after the sign-in has run out", async () => {
  answers(401, 200);
  await downloadAct("r/1", "АКТ-15");
  expect(refresh).toHaveBeenCalledOnce();
  // The slash in the id has to arrive as %2F, or it would split the id into two parts of the path.
  expect(server.mock.lastCall?.[0]).toMatch(/\/api\/v1\/requests\/r%2F1\/act$/);
  expect(openShareSheet).toHaveBeenCalledWith({
    uri: "file:///cache/АКТ-15.pdf",
    mime: "application/pdf",
    title: "Акт АКТ-15",
    kind: "com.adobe.pdf",
  });
  expect(tell).not.toHaveBeenCalled();
});

/**
 * As a file name ".." would mean the parent folder, so it has to be replaced before anything is
 * written.
 */
const scan = { name: "..", mime: "image/png" };

test.each([
  [() => downloadAct("1", "5"), 404, "Акт недоступен"],
  [() => downloadAct("1", "5"), 404, "Заявка ещё не закрыта или документ не сформирован"],
  [() => downloadAct("1", "5"), 503, "Повторите позже"],
  [() => downloadInvoice("1", "5", () => {}), 429, "Повторите позже"],
  [() => openFile("/api/v1/scan", scan), 404, "Документ удалён или у вас нет доступа"],
  [() => openFile("/api/v1/scan", scan), 500, "Повторите позже"],
  [() => downloadInvoice("1", "5", () => {}), 409, "Счёт выставляется по закрытой заявке с суммами в акте"],
])("a refused document says why (%#)", async (open, status, text) => {
  answers(status);
  await open();
  // Titles and texts are flattened into one list, so a row may expect either.
  expect(vi.mocked(tell).mock.calls.flat()).toContain(text);
  expect(openShareSheet).not.toHaveBeenCalled();
});

test("without bank requisites the user fills them in, or asks who may", async () => {
  const fill = vi.fn();
  // Both calls are refused for missing requisites. The first question gets the mock's usual yes
  // and the second a no, so `fill` runs once.
  answers(400, 400);
  await downloadInvoice("1", "5", fill);
  vi.mocked(ask).mockResolvedValueOnce(false);
  await downloadInvoice("1", "5", fill);
  expect(fill).toHaveBeenCalledOnce();

  vi.mocked(ask).mockClear();
  answers(400);
  await downloadInvoice("1", "5");
  expect(ask).not.toHaveBeenCalled();
  expect(tell).toHaveBeenLastCalledWith(
    "Не хватает реквизитов",
    "Попросите администратора заполнить банк, БИК, корр. счёт и расчётный счёт",
  );
});

test("no network, no share sheet: one message each, and a document never takes the folder's place", async () => {
  server.mockRejectedValueOnce(new Error("offline"));
  await downloadAct("1", "5");
  expect(tell).toHaveBeenLastCalledWith(
    "Не получилось",
    "Не удалось загрузить акт. Проверьте связь и повторите",
  );
  // The file is loaded but no sheet opens, so it stays on the disk and the user is told that it
  // was saved.
  vi.mocked(openShareSheet).mockResolvedValueOnce(false);
  answers(200);
  await openFile("/api/v1/scan", scan);
  expect(vi.mocked(tell).mock.lastCall?.[0]).toBe("Файл сохранён");
  expect([...files.keys()]).toEqual(["file:///cache/file"]);
});

test("a pass request is made by the server and shared", async () => {
  const order = { userIds: ["1"], from: "2026-06-01", to: "2026-06-02" };
  // The first answer's body stands in for the PDF; the second is a refusal whose body carries no
  // message, so the general text is shown.
  answers(200, 400);
  expect(await sharePassPdf("1", "SC/7", order)).toBe(true);
  expect([...files.keys()]).toEqual(["file:///cache/Пропуск_SC_7.pdf"]);
  expect(await sharePassPdf("1", "SC/7", order)).toBe(false);
  expect(tell).toHaveBeenLastCalledWith("Заявка на пропуск не сформирована", "Проверьте связь и повторите");
  server.mockRejectedValueOnce(new Error("offline"));
  await expect(sharePassPdf("1", "SC/7", order)).rejects.toThrow();
});

const pass = () => sharePassPdf("1", "7", { userIds: ["1"], from: "2026-06-01", to: "2026-06-01" });

test.each([
  ["pass", pass],
  ["act", () => downloadAct("1", "5")],
])("nobody sees a %s once the user who asked for it is gone", async (_, open) => {
  // The sign-out comes at two moments: first while the server answers, then while the file is
  // being written.
  for (const isWritten of [false, true]) {
    server.mockImplementationOnce(async () => {
      if (!isWritten) setTokenOwner(null);
      return new Response("passport data");
    });
    if (isWritten) {
      // Bound before the spy takes its place, so the file really is written after the sign-out,
      // and the empty disk below proves that it was removed again.
      const write = files.set.bind(files);
      vi.spyOn(files, "set").mockImplementation((uri, file) => {
        setTokenOwner(null);
        return write(uri, file);
      });
    }
    // The pass fails after a sign-out while the act ends quietly, so both endings are accepted.
    await open().catch(() => {});
    expect(openShareSheet).not.toHaveBeenCalled();
    expect([...files.keys()]).toEqual([]);
    setTokenOwner("anna");
  }
  // Clearing the mocks before a test would leave this implementation in place, so the real write
  // is put back here.
  vi.mocked(files.set).mockRestore();
});

import { at } from "@/core/at";
import { OfflineError } from "@/core/errors";
import { fetchWithTimeout, inTime, platformError } from "@/core/http";
import { API_PREFIX, apiBaseUrl, UPLOAD_TIMEOUT_MS } from "@/core/server";
import { signedDownload } from "@/core/signedDownload";
import { authHeader, currentSignIn, refresh, watchSignIn } from "@/core/tokens";
import { ask, tell } from "@/device/dialogs";
import { cacheFile, removeFile, writeBytes } from "@/device/files";
import { inOrder } from "@/device/inOrder";
import { openShareSheet } from "@/device/share";
import { actFileName, fileNameFor, invoiceFileName, sanitize } from "./documentNames";

// Documents of the server, handed to the phone's other apps: who reads or forwards them does it there.

const PDF = "application/pdf";

/** Title and text of an alert. */
type Message = readonly [title: string, text: string];

interface SharedDocument {
  /** From "/api/v1" on. */
  path: string;
  name: string;
  mime?: string | undefined;
  /** Stands above the share sheet. */
  title: string;
  /** What the user reads, or is asked, when the server gives the document with such a status only. */
  refused(status: number): Message | Promise<void>;
  /** For a phone without a share sheet. */
  unopened: Message;
  /** With a title of its own, or without. */
  failed: string | Message;
}

interface LoadedFile {
  uri: string;
  mime: string | undefined;
  title: string;
  /** Whether the user who asked for it is still signed in: nobody else may see it. */
  isStillIn(): boolean;
}

const inSheets = inOrder();

/** The phone refuses a second sheet while one is open, so the next document waits for it. */
function openSheet({ uri, mime, title, isStillIn }: LoadedFile): Promise<boolean> {
  return inSheets(async () => {
    if (isStillIn())
      return openShareSheet({ uri, mime, title, kind: mime === PDF ? "com.adobe.pdf" : undefined });
    await removeFile(uri);
    throw new OfflineError();
  });
}

const underWay = new Map<string, Promise<void>>();
/** Documents of one name share one file: the next is not loaded into it while the sheet still offers the last. */
const inFiles = inOrder();

/**
 * Ends in the share sheet or in one message, and never fails; after a sign-out it ends without either. Whoever presses
 * again while it loads gets the same one.
 */
export function shareDocument(document: SharedDocument): Promise<void> {
  const isStillIn = watchSignIn();
  const asked = `${currentSignIn()} ${document.path}`;
  const shared =
    underWay.get(asked) ??
    inFiles(() => loadAndShare(document, isStillIn), document.name).finally(() => underWay.delete(asked));
  underWay.set(asked, shared);
  return shared;
}

async function loadAndShare(document: SharedDocument, isStillIn: () => boolean): Promise<void> {
  const { path, name, mime, title, refused, unopened, failed } = document;
  if (!isStillIn()) return;
  try {
    const { uri, status } = await signedDownload(apiBaseUrl() + path, fileNameFor(name));
    if (uri === undefined) {
      const answer = refused(status);
      await ("then" in answer ? answer : tell(...answer));
    } else if (!(await openSheet({ uri, mime, title, isStillIn }))) await tell(...unopened);
  } catch {
    if (!isStillIn()) return;
    await tell(...(typeof failed === "string" ? (["Не получилось", failed] as const) : failed));
  }
}

interface ServerFile {
  name: string;
  mime: string;
}

export function openFile(path: string, { name, mime }: ServerFile): Promise<void> {
  return shareDocument({
    path,
    name,
    mime,
    title: name,
    refused: (status) => [
      "Файл недоступен",
      status === 404 ? "Документ удалён или у вас нет доступа" : "Повторите позже",
    ],
    unopened: ["Файл сохранён", "Скан загружен, но открыть его на этом устройстве нельзя"],
    failed: "Не удалось загрузить скан. Проверьте связь и повторите",
  });
}

interface AttachedDocument {
  /** Of the API, without its prefix. */
  path: string;
  name: string;
  mime: string | null | undefined;
  title: string;
  failed: string | Message;
}

/** A document that belongs to a record. Whatever goes wrong, users read the same. */
export function openAttached({ path, name, mime, title, failed }: AttachedDocument): Promise<void> {
  const message: Message = typeof failed === "string" ? ["Не получилось", failed] : failed;
  return shareDocument({
    path: `/api/v1${path}`,
    name,
    mime: mime ?? undefined,
    title,
    refused: () => message,
    unopened: message,
    failed,
  });
}

export const openPdf = (path: string, name: string, title: string): Promise<void> =>
  openAttached({
    path,
    name,
    mime: PDF,
    title,
    failed: ["PDF недоступен", "Проверьте связь и повторите"],
  });

/** A machine's document; one without a scan has nothing to open. */
export async function openEquipmentDocument(document: {
  id: string;
  file: ServerFile | null;
}): Promise<void> {
  if (document.file)
    await openFile(`/api/v1${at("equipment-documents", document.id, "file")}`, document.file);
}

/** Says nothing of the document. */
const isBusy = (status: number) => status === 429 || status >= 500;

export function downloadAct(requestId: string, actNumber: string): Promise<void> {
  return shareDocument({
    path: `/api/v1${at("requests", requestId, "act")}`,
    name: actFileName(actNumber),
    mime: PDF,
    title: `Акт ${actNumber}`,
    refused: (status) => [
      "Акт недоступен",
      isBusy(status) ? "Повторите позже" : "Заявка ещё не закрыта или документ не сформирован",
    ],
    unopened: ["Акт сохранён", "Файл загружен, но открыть его на этом устройстве нельзя"],
    failed: "Не удалось загрузить акт. Проверьте связь и повторите",
  });
}

const NO_REQUISITES = {
  title: "Не хватает реквизитов",
  text: "Для счёта заполните в реквизитах: банк, БИК, корр. счёт и расчётный счёт",
  yes: "Заполнить",
  no: "Позже",
};
const ASK_FOR_REQUISITES = "Попросите администратора заполнить банк, БИК, корр. счёт и расчётный счёт";

/** `fill` opens the company's bank requisites, without which there is no invoice; not everybody may fill them in. */
export function downloadInvoice(requestId: string, number: string, fill?: () => void): Promise<void> {
  const name = invoiceFileName(number);
  const noRequisites = async () => {
    if (!fill) await tell(NO_REQUISITES.title, ASK_FOR_REQUISITES);
    else if (await ask(NO_REQUISITES)) fill();
  };
  return shareDocument({
    path: `/api/v1${at("requests", requestId, "invoice")}`,
    name,
    mime: PDF,
    title: `Счёт ${name.replace(/\.pdf$/, "")}`,
    refused: (status) =>
      status === 400
        ? noRequisites()
        : [
            "Счёт недоступен",
            isBusy(status) ? "Повторите позже" : "Счёт выставляется по закрытой заявке с суммами в акте",
          ],
    unopened: ["Счёт сохранён", "Файл загружен, но открыть его на этом устройстве нельзя"],
    failed: "Не удалось загрузить счёт. Проверьте связь и повторите",
  });
}

interface PassRequest {
  userIds: string[];
  /** Days, YYYY-MM-DD. */
  from: string;
  to: string;
  /** Names the car as well. */
  vehicle?: true;
}

/** Has a site pass request made as a PDF. Gives false when the server refused it; a lost connection fails. */
export async function sharePassPdf(
  requestId: string,
  number: string,
  request: PassRequest,
): Promise<boolean> {
  const ordered = () =>
    fetchWithTimeout(
      API_PREFIX + at("requests", requestId, "pass-request"),
      {
        method: "POST",
        headers: { ...authHeader(), "Content-Type": "application/json" },
        body: JSON.stringify({ ...request, format: "pdf" }),
      },
      UPLOAD_TIMEOUT_MS,
    );
  const isStillIn = watchSignIn();
  let answer = await ordered();
  if (answer.status === 401) {
    await refresh();
    if (!isStillIn()) throw new OfflineError();
    answer = await ordered();
  }
  if (!answer.ok) {
    const refusal = await platformError(answer);
    await tell("Заявка на пропуск не сформирована", refusal?.message ?? "Проверьте связь и повторите");
    return false;
  }
  const bytes = new Uint8Array(await inTime(UPLOAD_TIMEOUT_MS, answer.arrayBuffer()));
  const name = `${sanitize(`Пропуск_${number}`)}.pdf`;
  return inFiles(async () => {
    if (!isStillIn()) throw new OfflineError();
    const uri = cacheFile(name);
    await writeBytes(uri, bytes);
    const title = `Заявка на пропуск · ${number}`;
    if (!(await openSheet({ uri, mime: PDF, title, isStillIn })))
      await tell("Файл сохранён", "Открыть его на этом устройстве нельзя");
    return true;
  }, name);
}

/*
 * Keeps the papers of staff and tells whether a licence covers a machine. Each paper is stored
 * without its state, which depends on the day and is added by shown whenever it is sent out.
 * Creating and changing share write, which checks the form and fills the record. People may handle
 * their own papers, while those of a colleague need the right to manage users.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import { documentState } from "@/equipment/documents/documentRules";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { addDaysIso } from "@/model/time/days";
import {
  readCategories,
  STAFF_DOCUMENT_KINDS,
  type StaffDocument,
  staffDocumentHasFile,
} from "@/staff/documents/staffDocumentRules";
import { checked, type Env, notFound } from "../http";
import { SAMPLE_PICTURE } from "../pictures";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { assertMay } from "./requestRules";

type Stored = Omit<StaffDocument, "state" | "daysLeft"> & { userId: string };

/**
 * The day is the UTC one, not that of the company's time zone.
 */
const today = () => new Date().toISOString().slice(0, 10);
/**
 * A form sends an empty field as an empty string, so that is accepted here and turned into null by
 * write.
 */
const dayOrNone = z.union([z.literal(""), z.iso.date("Дата в формате ГГГГ-ММ-ДД")]);

/**
 * Form fields arrive as text, which is why removeFile is the word "true" and categories is one
 * string that readCategories takes apart.
 */
const documentForm = z.object({
  kind: z.enum(STAFF_DOCUMENT_KINDS),
  title: z.string().max(200, "Не более 200 символов"),
  number: z.string().max(100, "Не более 100 символов"),
  issuedAt: dayOrNone,
  validUntil: dayOrNone,
  categories: z.string(),
  removeFile: z.literal("true").optional(),
  file: z.file().optional(),
});

function sample({ users }: World): Stored[] {
  const operator = users.find(({ email }) => email === "operator@fleet.example.com")!;
  const licence: Stored = {
    id: randomUUID(),
    userId: operator.id,
    kind: "OPERATOR_LICENSE",
    title: null,
    number: "СА 123456",
    issuedAt: addDaysIso(today(), -3000),
    validUntil: addDaysIso(today(), 12),
    categories: ["B", "C"],
    file: { name: "Удостоверение.png", mime: "image/png" },
  };
  return [licence];
}

/** What an operator's licence lacks for a machine. Of a paper that nobody has entered nothing is known. */
export function licenceLack(
  { staffDocuments }: World,
  operatorId: string,
  { permitCategory }: Pick<Equipment, "permitCategory">,
): string | null {
  const licence = staffDocuments.find(
    ({ userId, kind }) => userId === operatorId && kind === "OPERATOR_LICENSE",
  );
  // Something is lacking only if a licence is on file and the machine asks for a category. With B
  // and C on the licence, a machine that needs C gives null and one that needs D gives the
  // message.
  const lacks = licence && permitCategory && !licence.categories.includes(permitCategory);
  return lacks ? `В удостоверении нет категории ${permitCategory}` : null;
}

/** The papers that allow people to work on machines. */
export const staffDocuments = subsystem(sample, (routes, world) => {
  // The routes hold this one array, while licenceLack reads it from the world. It must be changed
  // in place, as push and splice do; a new array put in the world would leave the two apart.
  const list = world.staffDocuments;
  // The id comes from the path unless the caller names one. Only an id of the administrator's own
  // company is returned.
  const colleagueId = (c: Context<Env>, id = c.req.param("id")) => {
    assertMay(c.var.user, "user:manage");
    const user = world.users.find((known) => known.id === id);
    if (user?.company !== c.var.user.company) throw notFound("Пользователь не найден");
    return user.id;
  };
  const named = (c: Context<Env>) => {
    const document = list.find(({ id }) => id === c.req.param("id"));
    if (!document) throw notFound("Документ не найден");
    // The owner passes at once; for anybody else colleagueId demands the right and the same
    // company, and its result is not needed.
    if (document.userId !== c.var.user.id) colleagueId(c, document.userId);
    return document;
  };
  const write = async (c: Context<Env>, document: Stored) => {
    const { file, removeFile, categories, ...fields } = checked(documentForm, await c.req.parseBody());
    // A new file wins over removeFile, and with neither the present one stays. Only its name and
    // type are kept, not its contents.
    const scan = file ? { name: file.name, mime: file.type } : removeFile ? null : document.file;
    Object.assign(document, {
      kind: fields.kind,
      title: fields.title || null,
      number: fields.number || null,
      issuedAt: fields.issuedAt || null,
      validUntil: fields.validUntil || null,
      categories: readCategories(categories),
      file: staffDocumentHasFile(fields.kind) ? scan : null,
    });
    return c.json(shown(document));
  };
  const of = (id: string) => list.filter(({ userId }) => userId === id).map(shown);

  routes.get("/me/documents", (c) => c.json(of(c.var.user.id)));
  routes.get("/users/:id/documents", (c) => c.json(of(colleagueId(c))));
  routes.post("/users/:id/documents", async (c) => {
    // Incomplete until write has filled in the other fields, hence the cast.
    const document = { id: randomUUID(), userId: colleagueId(c), file: null } as Stored;
    const answer = await write(c, document);
    // Added only after write has succeeded, so a form that fails the checks leaves no half-filled
    // paper in the list.
    list.push(document);
    return answer;
  });
  routes.patch("/staff-documents/:id", (c) => write(c, named(c)));
  routes.delete("/staff-documents/:id", (c) => {
    // named throws before splice runs, so the index is that of a paper really in the list.
    list.splice(list.indexOf(named(c)), 1);
    return c.body(null, 204);
  });
  routes.get("/staff-documents/:id/file", (c) => {
    if (!named(c).file) throw notFound();
    // Uploaded contents are not stored, so each paper with a file answers with the same sample
    // picture.
    return c.body(SAMPLE_PICTURE, 200, { "Content-Type": "image/png" });
  });
});

/**
 * Leaves out the owner's id and works out the state from the expiry date and today, so it changes
 * as days pass without a write.
 */
const shown = ({ userId: _, ...document }: Stored): StaffDocument => ({
  ...document,
  ...documentState(document.validUntil, today()),
});

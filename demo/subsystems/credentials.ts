/*
 * Keeps the certificates and permits of companies and engineers, and builds the engineer's own
 * profile from them and from closed requests. All credentials lie in one list, and each route
 * narrows it to the company or the user before it looks for an id. Creating and editing share one
 * path, which sets the status anew from the kind of credential. A renewal and the credential it
 * renews point at each other, and saving and removing keep that link up to date.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import { AppError } from "@/model/server/errors";
import { type CredentialInput, credentialSchema, myCredentialSchema } from "@/model/staff/credentialBodies";
import { isCredentialExpired, isVerifiedKind } from "@/model/staff/credentials";
import { addDaysIso } from "@/model/time/days";
import type { Credential, EngineerProfile } from "@/staff/credentials/credentialRecords";
import { bodyOf, checked, type Env, notFound } from "../http";
import { SAMPLE_PICTURE } from "../pictures";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import type { CompanyKey } from "./companies";
import { assertMay } from "./requestRules";
import type { Person } from "./users";

/**
 * The company serves to narrow the list and is taken off again before a credential is sent out.
 */
type StoredCredential = Credential & { company: CompanyKey };

/**
 * Defaults to be spread first, so that whatever follows wins. The id, company, kind and status are
 * missing here, and the type makes each record supply them.
 */
const NEW = {
  userId: null,
  brand: null,
  title: null,
  number: null,
  validUntil: null,
  expired: false,
  rejectReason: null,
  renewalId: null,
  replacedAt: null,
  document: null,
};
/**
 * Only a name and a type are kept for a document. The picture itself is the same sample for all.
 */
const CERTIFICATE = { name: "Сертификат.png", mime: "image/png" };

function sample({ users }: World) {
  // Dates are counted from today in UTC, so the credential with 12 days left stays close to its
  // end whenever the demo starts.
  const today = new Date().toISOString().slice(0, 10);
  const engineer = users.find(({ email }) => email === "engineer@service.example.com");
  const own = { ...NEW, userId: engineer?.id ?? null, renewalOfId: null, company: "service" } as const;
  // Both ids are made in advance because the two records name each other: the old one has the
  // refused one as its renewal, and the refused one points back.
  const refused = randomUUID();
  const old = randomUUID();
  const list: StoredCredential[] = [
    {
      ...own,
      id: randomUUID(),
      kind: "OEM_CERTIFIED",
      brand: "Горан",
      title: "Трансмиссия",
      number: "ГС-0412",
      validUntil: addDaysIso(today, 200),
      status: "CONFIRMED",
      document: CERTIFICATE,
    },
    {
      ...own,
      id: old,
      kind: "OEM_CERTIFIED",
      brand: "Ладвик",
      validUntil: addDaysIso(today, 12),
      status: "CONFIRMED",
      renewalId: refused,
    },
    {
      ...own,
      id: refused,
      kind: "OEM_CERTIFIED",
      brand: "Ладвик",
      status: "REJECTED",
      rejectReason: "На фото не читается номер",
      renewalOfId: old,
      document: CERTIFICATE,
    },
    {
      ...own,
      id: randomUUID(),
      kind: "PERMIT",
      title: "Электробезопасность, группа III",
      validUntil: addDaysIso(today, -20),
      expired: true,
      status: "SELF",
    },
    {
      ...own,
      id: randomUUID(),
      userId: null,
      kind: "DEALER",
      brand: "Горан",
      title: "Центральный округ",
      status: "PENDING",
    },
  ];
  return { list, profiles: new Map<string, EngineerProfile["profile"]>() };
}

const tags = z.array(z.string());
/**
 * A null year passes before coercion, which would make it 0 and fail the bound of 1950.
 */
const profileSchema = z.object({
  experienceSince: z.coerce.number("Укажите год").int().min(1950, "Год от 1950").nullable(),
  brands: tags,
  workKinds: tags,
});

/** What makers and permits say of the company and its engineers. */
export const credentials = subsystem(sample, (routes, world) => {
  const data = world.credentials;
  const shown = ({ company: _, ...credential }: StoredCredential): Credential => credential;
  // Takes in the engineers' credentials too, since each record carries a company whether or not it
  // has a user.
  const ofCompany = ({ company }: Person) => data.list.filter((credential) => credential.company === company);
  const ofUser = ({ id }: Person) => data.list.filter(({ userId }) => userId === id);

  // Creates a credential, or replaces the known one when it is given.
  const save = async (c: Context<Env>, body: CredentialInput, known?: StoredCredential) => {
    const { file } = await c.req.parseBody();
    // A kind that has to be verified needs its file on every save, so an edit must attach the
    // document again.
    if (isVerifiedKind(body.kind) && !(file instanceof File)) {
      const details = [{ field: "file", message: "Приложите фото документа" }];
      throw new AppError("VALIDATION_ERROR", "Проверьте заполненные поля", details);
    }
    // The order of the spreads matters: defaults, then the known record with its id and company,
    // then the body. The fields below them come last, so a body cannot set its own status. Editing
    // a CONFIRMED credential of a verified kind thus makes it PENDING again and clears the reason
    // for refusal.
    const credential: StoredCredential = {
      ...NEW,
      id: randomUUID(),
      company: c.var.user.company,
      renewalOfId: null,
      ...known,
      ...body,
      expired: isCredentialExpired(body.validUntil),
      status: isVerifiedKind(body.kind) ? "PENDING" : "SELF",
      rejectReason: null,
      document: file instanceof File ? { name: file.name, mime: file.type } : null,
    };
    // The edited record takes the old one's place, which keeps the order of the list.
    if (known) data.list[data.list.indexOf(known)] = credential;
    else data.list.push(credential);
    // If this credential renews another, that one is made to point here. A null renewalOfId
    // matches no id, so nothing happens.
    const renewed = data.list.find(({ id }) => id === credential.renewalOfId);
    if (renewed) renewed.renewalId = credential.id;
    return c.json(shown(credential), known ? 200 : 201);
  };
  // The list passed in sets the limits: an id outside it gets the same 404 as one that does not
  // exist.
  const named = (c: Context<Env>, among: StoredCredential[]) => {
    const credential = among.find(({ id }) => id === c.req.param("id"));
    if (!credential) throw notFound();
    return credential;
  };
  const remove = (c: Context<Env>, { id }: StoredCredential) => {
    data.list = data.list.filter((credential) => credential.id !== id);
    // Clears the link on the credential that the removed one was to renew, so that it does not
    // name a renewal that is gone.
    for (const credential of data.list) if (credential.renewalId === id) credential.renewalId = null;
    return c.body(null, 204);
  };

  routes.get("/company/credentials", (c) => c.json(ofCompany(c.var.user).map(shown)));
  routes.post("/company/credentials", async (c) => {
    assertMay(c.var.user, "company:write");
    return save(c, checked(credentialSchema, await c.req.parseBody()));
  });
  routes.delete("/company/credentials/:id", (c) => {
    assertMay(c.var.user, "company:write");
    return remove(c, named(c, ofCompany(c.var.user)));
  });

  routes.post("/me/credentials", async (c) => {
    const body = checked(myCredentialSchema, await c.req.parseBody());
    // The user id is spread after the body, so the credential goes to the caller whatever the form
    // says.
    return save(c, { ...body, userId: c.var.user.id });
  });
  routes.patch("/me/credentials/:id", async (c) => {
    const known = named(c, ofUser(c.var.user));
    const body = checked(myCredentialSchema, await c.req.parseBody());
    return save(c, { ...body, userId: c.var.user.id }, known);
  });
  routes.delete("/me/credentials/:id", (c) => remove(c, named(c, ofUser(c.var.user))));
  routes.get("/me/credentials/:id/document", (c) => {
    // The 404 covers both a credential that is not the caller's and one without a document.
    if (!named(c, ofUser(c.var.user)).document) throw notFound();
    return c.body(SAMPLE_PICTURE, 200, { "Content-Type": "image/png" });
  });

  const profileOf = (user: Person): EngineerProfile => {
    // Owners have a profile as well as engineers. Other roles get a 404.
    if (user.role !== "ENGINEER" && user.role !== "OWNER") throw notFound("Профиля инженера нет");
    const closed = world.requests.filter(
      ({ assignedTo, status }) => assignedTo?.id === user.id && status === "CLOSED",
    );
    // Counts closed requests by the machine's manufacturer: Горан, Тайгар, Горан gives 2 and 1.
    const brands = new Map<string, number>();
    for (const { equipment } of closed)
      brands.set(equipment.manufacturer, (brands.get(equipment.manufacturer) ?? 0) + 1);
    // An engineer who has saved nothing gets an empty profile, and one with no closed requests a
    // return rate of null, as there is nothing to take a share of.
    return {
      user: { fullName: user.fullName },
      profile: data.profiles.get(user.id) ?? { experienceSince: null, brands: [], workKinds: [] },
      stats: {
        closedTotal: closed.length,
        closedYear: closed.length,
        arrivalHours: null,
        returnRate: closed.length > 0 ? 0 : null,
        topBrands: [...brands].map(([brand, count]) => ({ brand, count })),
      },
      credentials: ofUser(user).map(shown),
    };
  };
  routes.get("/me/engineer-profile", (c) => c.json(profileOf(c.var.user)));
  routes.patch("/me/engineer-profile", async (c) => {
    // The body is checked before the map is touched, so a refused form leaves the saved profile as
    // it was.
    data.profiles.set(c.var.user.id, await bodyOf(c, profileSchema));
    return c.json(profileOf(c.var.user));
  });
});

/*
 * Builds full request records from short samples, and the photos, parts and references to people
 * inside them. requestRecord derives nearly everything from the sample's status and age: the
 * status gives the steps taken, the age spreads their times, and the times decide which later
 * fields are filled. A few fields are getters that look into the world or the record on each read,
 * so they follow later changes. The result is returned but not added to the world; that is left to
 * the caller.
 */
import { randomUUID } from "node:crypto";
import { REQUEST_STATUSES } from "@/model/requests/requestCodes";
import type { RequestDetail, RequestPart, RequestPhoto } from "@/model/requests/requestDetail";
import { ARRIVAL_SIDES } from "@/model/requests/requestPhotos";
import { isOnExchange } from "@/model/requests/statusTexts";
import { sampleId } from "../sampleId";
import type { World } from "../world";
import { newAddition } from "./additionRecord";
import { COMPANIES, type CompanyKey } from "./companies";
import { contractorOf, type Deal, sourceOf } from "./deals";
import type { Machine } from "./equipment";
import { listingOf } from "./listings";
import { partsWaitOf } from "./quoteViews";
import type { SampleRequest } from "./requestSample";
import type { Site } from "./sites";
import type { Person } from "./users";

/** A request as the server keeps it: without what depends on who looks and when. */
export type RequestRecord = Omit<
  RequestDetail,
  "statusLabel" | "isOverdue" | "availableTransitions" | "editable"
> & {
  company: CompanyKey;
  /** Made on the exchange, with this request on one of its sides. */
  deal: Deal | null;
};

const HOUR = 3_600_000;
/**
 * Stands in for a sample without a report of its own; its hours and parts show only once the work
 * is done.
 */
const USUAL: NonNullable<SampleRequest["report"]> = {
  hours: 3.5,
  parts: [{ name: "Ремкомплект уплотнений", quantity: 1, unit: "компл" }],
};
const REPORT = "Заменил изношенный узел, проверил под нагрузкой, течи и посторонних шумов нет.";

/**
 * Fields given by the caller override the defaults. The url is built from the generated id, so a
 * caller who passes an id has to pass a matching url as well.
 */
export function newPhoto(
  requestId: string,
  photo: Pick<RequestPhoto, "kind" | "takenAt"> & Partial<RequestPhoto>,
): RequestPhoto {
  const id = randomUUID();
  const url = `/api/v1/requests/${requestId}/photos/${id}`;
  return { id, url, caption: null, sizeBytes: 0, light: false, ...photo };
}

/**
 * A part starts without price, warehouse or issue date; whatever the caller gives overrides these.
 * Each call makes a new id, so two parts with the same name stay apart.
 */
export function newPart(
  part: Pick<RequestPart, "name" | "quantity" | "unit"> & Partial<RequestPart>,
): RequestPart {
  return {
    id: randomUUID(),
    article: null,
    unitPrice: null,
    source: null,
    warehouseId: null,
    warehouseName: null,
    partId: null,
    unitCost: null,
    suggestedPrice: null,
    issuedAt: null,
    ...part,
  };
}

/**
 * Copies just these fields, so that the rest of a person's record does not travel with a request.
 */
export const userRef = ({ id, fullName }: Person) => ({ id, fullName });
export const colleague = ({ id, fullName, phone }: Person) => ({ id, fullName, phone });

/** With a contractor who does not use the platform. */
export const AGREEMENT = {
  id: sampleId("client", 9),
  name: "ООО «Редуктор-Сервис»",
  phone: "+7 900 555-02-09",
  external: true,
  number: "17/26",
  responseHours: 24,
  laborRate: null,
};

/**
 * A sample names its machine in its own way; here the machine and the site are already found and
 * passed as objects.
 */
interface NewRequest extends Omit<SampleRequest, "machine"> {
  machine: Machine;
  site: Site;
}

/**
 * The company and the client come from the site, not from the machine. Passing now fixes the
 * moment from which all times are counted, both the past steps and the planned date.
 */
export function requestRecord(
  sample: NewRequest,
  number: number,
  world: World,
  now = Date.now(),
): RequestRecord {
  const { title, description, type, priority = "NORMAL", status, due, age, workTypes = [] } = sample;
  const { machine, site, report = USUAL } = sample;
  const { company, client } = site;
  const id = sampleId("request", number);
  const staff = world.users.filter((user) => user.company === company);
  // Whichever dispatcher or owner comes first among the company's users; a company must have at
  // least one, as the record relies on it.
  const dispatcher = staff.find(({ role }) => role === "DISPATCHER" || role === "OWNER")!;
  // An author who is not named or not among the staff falls back to the dispatcher, while an
  // engineer who is not found leaves the request unassigned.
  const author = staff.find(({ email }) => email === sample.author) ?? dispatcher;
  const engineer = staff.find(({ email }) => email === sample.engineer);
  const refuser = staff.find(({ email }) => email === sample.declined?.by);

  // The steps taken so far are spread evenly over the request's age.
  const taken = status === "CANCELLED" ? 0 : REQUEST_STATUSES.indexOf(status);
  // Each time is the age reduced by the share of steps passed. With a status at index 3 and an age
  // of 8 hours, the four times lie 8, 6, 4 and 2 hours back, so the last step is earlier than now
  // unless the age is 0.
  const times = REQUEST_STATUSES.slice(0, taken + 1).map((_, step) =>
    new Date(now - age * HOUR * (1 - step / (taken + 1))).toISOString(),
  );
  // Steps are known by their place in REQUEST_STATUSES, so changing the order of that list would
  // shift every date below. A step not yet reached gives null.
  const reached = (step: number) => times[step] ?? null;
  const createdAt = times[0]!;
  const completedAt = reached(4);
  // Report, hours, parts and photos all hang on this flag, so a request has them from step 4 on
  // and not before.
  const done = completedAt !== null;

  // The printed number counts down from 2000, so 12 gives 1988. A negative due puts the planned
  // date in the past, and a received pass is valid for 480 hours, which is 20 days. Ids of photos,
  // parts and history entries are random and differ from run to run.
  return {
    company,
    id,
    number: `${COMPANIES[company].requestPrefix}-${2000 - number}`,
    title,
    status,
    type,
    priority,
    contractorName: sample.outside ? AGREEMENT.name : null,
    // Reads the record's own status and listing at the time of the call. Copying the record by
    // spreading it would turn this and the other getters into fixed values.
    get onExchange() {
      return isOnExchange(this.status, this.listing?.status);
    },
    plannedAt: due === undefined ? null : new Date(now + due * HOUR).toISOString(),
    createdAt,
    awaitingPrepayment: false,
    fromJournal: false,
    description,
    diagnostics:
      type === "BREAKDOWN" || type === "DIAGNOSTICS"
        ? { failedUnit: null, symptom: null, code: null, canEdit: !done, canConfirm: taken >= 3 }
        : undefined,
    equipment: {
      id: machine.id,
      inventoryNumber: machine.inventoryNumber,
      manufacturer: machine.manufacturer,
      model: machine.model,
      kind: machine.kind,
      year: machine.year ?? null,
      engineHours: machine.engineHours,
      serviceIntervalHours: machine.serviceIntervalHours ?? null,
      lastServiceHours: machine.lastServiceHours ?? null,
    },
    site: { id: site.id, name: site.name, address: site.address, pass: site.pass },
    passIssuedAt: null,
    passReceived: sample.pass
      ? {
          number: sample.pass,
          validUntil: new Date(now + 480 * HOUR).toISOString().slice(0, 10),
          requestNumber: null,
        }
      : null,
    /** Follows the price requests for its parts. */
    get partsWait() {
      // Looked up by the request's id on each read, so nothing here has to be updated when a price
      // request changes.
      return partsWaitOf(world, id);
    },
    customerRating: sample.rating ? { ...sample.rating, createdAt: reached(5) ?? createdAt } : null,
    repeatOf: null,
    workTypes: world.workTypes.filter(({ name }) => workTypes.includes(name)),
    client: client && {
      id: client.id,
      name: client.name,
      contactName: client.contactName,
      phone: client.phone,
      address: client.address,
    },
    createdBy: userRef(author),
    assignedTo: engineer ? { ...colleague(engineer), isActive: true } : null,
    assignedAt: reached(1),
    assigneeSeenAt: reached(2),
    acceptedAt: reached(2),
    arrivedAt: reached(3),
    completedAt,
    closedAt: reached(5),
    cancelledAt: status === "CANCELLED" ? createdAt : null,
    cancelReason: status === "CANCELLED" ? "Машину перевезли на другой участок" : null,
    returnReason: null,
    engineerReport: done ? REPORT : null,
    engineerHours: done ? report.hours : null,
    corrected: null,
    equipmentHoursAtWork: done ? machine.engineHours : null,
    claim: sample.claim ?? null,
    failure: null,
    customerSignature: null,
    parts: done ? report.parts.map(newPart) : [],
    laborRate: 2500,
    vatRate: 22,
    photos: done
      ? [...ARRIVAL_SIDES, "WORK" as const].map((kind) => newPhoto(id, { kind, takenAt: times[3]! }))
      : [],
    reportedEngineHours: null,
    plannedHours: 3,
    contactName: site.contactName,
    contactPhone: site.contactPhone,
    agreement: sample.outside ? AGREEMENT : null,
    additions: sample.addition
      ? [newAddition(id, 1, { createdBy: (engineer ?? dispatcher).fullName, ...sample.addition })]
      : [],
    repairMedia: [],
    ...(sample.replacedUnits && { replacedUnits: sample.replacedUnits }),
    additionTerms: client && {
      laborRate: 2500,
      vatRate: 22,
      customerInKalvor: client.kalvorJoinedAt !== null,
      signLimit: 50_000,
      customerName: client.name,
    },
    externalAct: null,
    externalPrice: null,
    assignedBy: engineer ? colleague(dispatcher) : null,
    declined: refuser ? { by: userRef(refuser), reason: sample.declined!.reason, at: createdAt } : null,
    history: times.map((time, step) => ({
      id: randomUUID(),
      fromStatus: REQUEST_STATUSES[step - 1] ?? null,
      toStatus: REQUEST_STATUSES[step]!,
      kind: "TRANSITION",
      actor: userRef([author, dispatcher, engineer, engineer, engineer, dispatcher][step] ?? dispatcher),
      comment: null,
      createdAt: time,
    })),
    act:
      status === "CLOSED" ? { id: randomUUID(), number: `А-${2000 - number}`, createdAt: times[5]! } : null,
    // Comes from the world on each read, and onExchange above depends on it.
    get listing() {
      return listingOf(world, id);
    },
    deal: null,
    // Takes the whole record, so a deal set after the record was built is seen here as well.
    get contractor() {
      return contractorOf(this);
    },
    get source() {
      return sourceOf(this);
    },
    updatedAt: times.at(-1)!,
  };
}

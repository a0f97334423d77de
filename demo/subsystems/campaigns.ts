/*
 * Runs service campaigns: a bulletin names a brand, and if need be a model and serial numbers, and
 * fleets record a plan, a result and a repair for their machines. These lie in one check per
 * machine inside the campaign. Which machines are covered, their stages and the totals are worked
 * out anew at each read. A fleet is answered with its machines, another company with counts only.
 * Writes for a single machine go through checkOf, which proves that it is the caller's and
 * covered.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import {
  type CampaignInspectionPlan,
  campaignInspectionPlanSchema,
  campaignRepairSchema,
  type ServiceCampaignInput,
  type ServiceCampaignResult,
  serviceCampaignResultSchema,
  serviceCampaignSchema,
} from "@/model/fleet/campaignBodies";
import {
  type CampaignMachine,
  campaignStage,
  emptyCampaignStages,
  type InspectionPeriod,
  type ServiceCampaign,
} from "@/model/fleet/campaigns";
import { AppError } from "@/model/server/errors";
import { addDaysIso } from "@/model/time/days";
import { bodyOf, checked, type Env, notFound } from "../http";
import { once } from "../once";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { COMPANIES } from "./companies";
import type { Machine } from "./equipment";
import { inWorkingBranch } from "./fleetCovers";
import { photoAnswer } from "./photos";
import { requestRecord } from "./requestRecords";
import { assertMay, may } from "./requestRules";
import type { Person } from "./users";

/** What a fleet has done about one of its machines. */
interface Check {
  /**
   * The revision is the time of writing and doubles as the version that a later result is compared
   * with.
   */
  result?: Pick<ServiceCampaignResult, "outcome" | "note" | "measurement"> & {
    revision: string;
    photoId?: string;
  };
  /**
   * Only the id is kept: the repair's status is read from the request itself, so the stage follows
   * the repair without an update here.
   */
  repairId?: string;
  plan?: Pick<CampaignInspectionPlan, "assigneeId" | "dueOn">;
}

interface Campaign extends ServiceCampaignInput {
  id: string;
  closedAt: string | null;
  /** By the machines' ids. */
  checks: Map<string, Check>;
}

const today = () => new Date().toISOString().slice(0, 10);

/**
 * Machines, requests and users must exist first, since the checks refer to them by id. One
 * campaign still has time left and the other is a day past due, with plans for today and for three
 * days ago.
 */
function sample({ equipment, requests, users }: World): Campaign[] {
  const machine = (number: string) => equipment.find((one) => one.inventoryNumber === number)!.id;
  const repair = (title: string) =>
    requests.find((request) => request.title === title && request.company === "fleet")!.id;
  const dispatcher = users.find(({ email }) => email === "dispatcher@fleet.example.com")!.id;
  const revision = new Date(Date.now() - 30 * 3_600_000).toISOString();
  return [
    {
      id: sampleId("campaign", 1),
      title: "Болты опорно-поворотного круга",
      brand: "Горан",
      model: "ЭГ-380",
      serialFrom: "21000",
      serialTo: "24999",
      instructions:
        "Проверьте затяжку болтов опорно-поворотного круга моментом 1250 Н·м. Болт, который провернулся, замените вместе с соседними.",
      dueOn: addDaysIso(today(), 20),
      closedAt: null,
      checks: new Map([
        [
          machine("БЛ-201"),
          {
            result: {
              outcome: "NEEDS_REPAIR",
              note: "Провернулись три болта подряд",
              measurement: "870 Н·м",
              revision,
              photoId: "sample",
            },
            repairId: repair("Ремонт гидромотора хода"),
          },
        ],
      ]),
    },
    {
      id: sampleId("campaign", 2),
      title: "Трубки рабочих тормозов",
      brand: "Горан",
      model: "СГ-45",
      instructions: "Осмотрите тормозные трубки у заднего моста: трещины, потёртости, следы жидкости.",
      dueOn: addDaysIso(today(), -1),
      closedAt: null,
      checks: new Map<string, Check>([
        [
          machine("БЛ-101"),
          {
            result: { outcome: "NEEDS_REPAIR", note: "Трубка потёрта о раму", revision },
            repairId: repair("Стук в заднем мосту"),
          },
        ],
        [machine("БЛ-102"), { result: { outcome: "OK", measurement: "2,4 мм", revision } }],
        [machine("БЛ-1000"), { plan: { assigneeId: dispatcher, dueOn: today() } }],
        [machine("БЛ-1001"), { plan: { assigneeId: dispatcher, dueOn: addDaysIso(today(), -3) } }],
      ]),
    },
  ];
}

const isFleet = ({ company }: Person) => COMPANIES[company].mode === "FLEET_OWNER";

/** Of most machines the sample knows no serial number: they count by their model alone. */
const covers = ({ brand, model, serialFrom, serialTo }: Campaign, machine: Machine) =>
  machine.manufacturer === brand &&
  (!model || machine.model === model) &&
  (!serialFrom ||
    !/^\d+$/.test(machine.serialNumber ?? "") ||
    (Number(machine.serialNumber) >= Number(serialFrom) && Number(machine.serialNumber) <= Number(serialTo)));

/**
 * Days compare as text. On 2030-05-10, "2030-05-10" is TODAY, "2030-05-11" is UPCOMING and
 * "2030-05-09" is OVERDUE.
 */
const periodOf = (dueOn: string): InspectionPeriod =>
  dueOn === today() ? "TODAY" : dueOn > today() ? "UPCOMING" : "OVERDUE";

function machineAnswer(world: World, user: Person, campaign: Campaign, machine: Machine): CampaignMachine {
  // A machine without a check reads like one with an empty check, so neither needs a case of its
  // own.
  const { result, repairId, plan } = campaign.checks.get(machine.id) ?? {};
  const repair = world.requests.find(({ id }) => id === repairId);
  // The revision and photo id are split off, since they leave under other names: one as
  // resultRevision, the other only within the photo's address.
  const { revision, photoId, ...written } = result ?? {};
  // The photo route does not read the "of" part. It makes the address change with each new photo,
  // so a browser does not go on showing a cached old one.
  const photo = `/api/v1/service-campaigns/${campaign.id}/machines/${machine.id}/photo?of=${photoId}`;
  // The spreads leave a part out altogether when there is nothing to tell. The overdue mark here
  // follows the campaign's due day and ends with a result; the inspection's period follows the
  // machine's own plan.
  return {
    id: machine.id,
    number: machine.inventoryNumber,
    model: machine.model,
    branch: machine.branchName,
    stage: campaignStage(result?.outcome, repair?.status),
    overdue: !result && !!campaign.dueOn && campaign.dueOn < today(),
    ...(result && { result: written as CampaignMachine["result"], resultRevision: revision }),
    ...(photoId && { photoUrl: photo }),
    ...(repair && { repair: { id: repair.id, number: repair.number, status: repair.status } }),
    ...(plan?.dueOn && {
      inspection: {
        mine: plan.assigneeId === user.id,
        period: periodOf(plan.dueOn),
        dueOn: plan.dueOn,
        assignee: world.users.find(({ id }) => id === plan.assigneeId)?.fullName ?? null,
      },
    }),
  };
}

/** A factory reads how far its campaign is, a fleet its own machines. */
function answerFor(world: World, user: Person, campaign: Campaign): ServiceCampaign {
  // The checks hold what fleets found on single machines, so they are taken out before the rest is
  // copied into an answer for any reader.
  const { checks: _, ...bulletin } = campaign;
  // A fleet's user gets the machines of his working branch, while for other readers the counts run
  // over the machines of all fleet owners.
  const machines = world.equipment
    .filter(
      (machine) =>
        COMPANIES[machine.company].mode === "FLEET_OWNER" &&
        covers(campaign, machine) &&
        (!isFleet(user) || inWorkingBranch(world, user, machine.branchName ?? null)),
    )
    .map((machine) => machineAnswer(world, user, campaign, machine));
  const stages = emptyCampaignStages();
  for (const { stage } of machines) if (stage) stages[stage] += 1;
  const count = (outcome: ServiceCampaignResult["outcome"]) =>
    machines.filter(({ result }) => result?.outcome === outcome).length;
  // A plan stays in place after the inspection, so a machine with a result has to be left out of
  // the overdue ones explicitly.
  return {
    ...bulletin,
    factory: COMPANIES.factory.name,
    stages,
    overdueInspections: machines.filter(
      ({ result, inspection }) => !result && inspection?.period === "OVERDUE",
    ).length,
    ...(isFleet(user)
      ? { machines, inspectionAssignees: assigneesOf(world, user) }
      : { results: { OK: count("OK"), NEEDS_REPAIR: count("NEEDS_REPAIR"), FIXED: count("FIXED") } }),
  };
}

/**
 * Inspections can be given to those who hold the right that recording a result requires.
 */
const assigneesOf = ({ users }: World, { company }: Person) =>
  users
    .filter((user) => user.company === company && may(user, "request:update"))
    .map(({ id, fullName, branchName = null }) => ({ id, name: fullName, branch: branchName }));

/**
 * The parameter names matter: campaignOf and checkOf read "id" and "equipmentId" from the path.
 */
const MACHINE = "/service-campaigns/:id/machines/:equipmentId";

/** The bulletins of the factory, and what the fleet finds on its machines. */
export const campaigns = subsystem(sample, (routes, world) => {
  const campaignOf = (c: Context<Env>): Campaign => {
    const found = world.campaigns.find(({ id }) => id === c.req.param("id"));
    if (!found) throw notFound("Кампания не найдена");
    return found;
  };
  // Finds the campaign, the caller's own machine and its check, and refuses a machine that the
  // bulletin does not cover.
  const checkOf = (c: Context<Env>) => {
    const campaign = campaignOf(c);
    const machine = world.equipment.find(
      (one) =>
        one.id === c.req.param("equipmentId") && one.company === c.var.user.company && covers(campaign, one),
    );
    if (!machine) throw notFound("Машина не входит в кампанию");
    const check = campaign.checks.get(machine.id) ?? {};
    // The check is filed even when it is new and empty, so a handler can change the returned
    // object and the change is kept without another set.
    campaign.checks.set(machine.id, check);
    return { campaign, machine, check };
  };

  routes.get("/service-campaigns", (c) => {
    assertMay(c.var.user, "dashboard:read");
    const all = world.campaigns.map((campaign) => answerFor(world, c.var.user, campaign));
    // A campaign that covers none of a fleet's machines is hidden from it. A factory's answer has
    // no machines field, and undefined is not 0, so its campaigns stay, even those that match
    // nothing.
    return c.json(all.filter(({ machines }) => machines?.length !== 0));
  });

  routes.post("/service-campaigns", async (c) => {
    assertMay(c.var.user, "request:update");
    // Fleet users can hold the right to update requests too, so the right alone does not tell who
    // may publish.
    if (isFleet(c.var.user)) throw new AppError("FORBIDDEN", "Бюллетени публикует завод");
    const body = await bodyOf(c, serviceCampaignSchema);
    world.campaigns.unshift({ ...body, id: randomUUID(), closedAt: null, checks: new Map() });
    return c.body(null, 204);
  });

  routes.patch("/service-campaigns/:id/close", (c) => {
    assertMay(c.var.user, "request:update");
    // Closing again keeps the first time.
    campaignOf(c).closedAt ??= new Date().toISOString();
    return c.body(null, 204);
  });

  routes.put(`${MACHINE}/result`, async (c) => {
    assertMay(c.var.user, "request:update");
    const isForm = c.req.header("Content-Type")?.startsWith("multipart/form-data");
    // A result with a photo comes as a form, one without as JSON. The photo is set apart so that
    // the schema sees the same fields either way.
    const { photo, ...sent } = isForm ? await c.req.parseBody() : { photo: null, ...(await c.req.json()) };
    const { submissionId, expectedRevision, ...result } = checked(serviceCampaignResultSchema, sent);
    const file = photo && checked(z.file().mime(["image/jpeg", "image/png"]), photo);
    // A submission id makes a repeated delivery count once. Without one, a random key makes each
    // delivery a new submission.
    return once(world, c, submissionId ?? randomUUID(), async () => {
      const { check } = checkOf(c);
      // "NEW" stands for a machine that has no result yet. The comparison has to stay inside once:
      // a repeated delivery still carries the old revision and would be refused as stale, although
      // its result was taken.
      if (expectedRevision && expectedRevision !== (check.result?.revision ?? "NEW"))
        throw new AppError("STALE_VERSION", "Результат этой машины уже изменили. Проверьте его");
      // A result sent without a photo keeps the photo of the one before.
      const photoId = file ? randomUUID() : check.result?.photoId;
      if (file) world.photoFiles.set(photoId!, file);
      // The result is replaced whole, so a note that is not sent again is gone. The plan and the
      // repair of the check stay.
      check.result = { ...result, revision: new Date().toISOString(), photoId };
      return c.body(null, 204);
    });
  });

  // Going through checkOf limits the photo to the company that owns the machine.
  routes.get(`${MACHINE}/photo`, (c) => photoAnswer(world, checkOf(c).check.result?.photoId ?? ""));

  routes.put(`${MACHINE}/repair`, async (c) => {
    const { user } = c.var;
    assertMay(user, "request:update");
    const body = await bodyOf(c, campaignRepairSchema);
    const { campaign, machine, check } = checkOf(c);
    // A machine gets one repair per campaign. This is tested before the action is looked at, so it
    // holds for linking and for creating.
    if (check.repairId) throw new AppError("DUPLICATE", "Ремонт этой машины уже выбран");
    if (body.action === "LINK") {
      const request = world.requests.find(({ id }) => id === body.requestId);
      // An unknown request has no machine and fails here just like a request for another one.
      if (request?.equipment.id !== machine.id) throw notFound("Заявка не найдена");
      check.repairId = request.id;
      return c.body(null, 204);
    }
    // Linking needs only the right to update; a new request needs the right to create as well.
    assertMay(user, "request:create");
    const site = world.sites.find(({ id, company }) => id === body.siteId && company === user.company);
    if (!site) throw notFound("Объект не найден");
    const { title, instructions: description } = campaign;
    // The bulletin's title and instructions become those of the repair. Without "as const" the
    // type and status would widen to plain strings.
    const draft = { title, description, type: "REPAIR", status: "DRAFT", age: 0, machine, site } as const;
    const request = requestRecord(draft, world.requests.length + 1, world);
    world.requests.push(request);
    check.repairId = request.id;
    return c.body(null, 204);
  });

  routes.put("/service-campaigns/:id/inspection-plan", async (c) => {
    assertMay(c.var.user, "request:update");
    const { equipmentIds, ...plan } = await bodyOf(c, campaignInspectionPlanSchema);
    const { checks } = campaignOf(c);
    for (const id of equipmentIds) {
      const check = checks.get(id);
      // The new plan is laid over the old one, so what the body leaves out stays: a plan for A on
      // the 10th with only the 12th sent becomes A on the 12th. The result and the repair are
      // carried over.
      checks.set(id, { ...check, plan: { ...check?.plan, ...plan } });
    }
    return c.body(null, 204);
  });
});

/*
 * Shows the owner of a repaired machine what a factory wants checked on built-in parts, takes the
 * results, and keeps the consent that lets a factory see where a part is. Checks and installations
 * lie in two lists under a request's id. The routes get the request from `visibleRequest` and use
 * its id to pick from those lists, then change the stored entries directly.
 */
import {
  type InstalledLotAccess,
  installationConsentSchema,
  type StockLotCheck,
  stockLotCheckActionSchema,
} from "@/model/parts/lotCheckBodies";
import { bodyOf, notFound } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { requestRecord } from "./requestRecords";
import { assertMay, visibleRequest } from "./requestRules";

const FACTORY = { id: sampleId("company", 1), name: "Завод «Горан»" };

/** The fleet's last closed repair has parts of the factory in it. */
function sample({ requests }: World) {
  const repair = requests.find(({ company, status }) => company === "fleet" && status === "CLOSED");
  // If there is no such repair the id is undefined, and as the lookups compare it with a request's
  // own id, the sample then shows up nowhere.
  const place = { requestId: repair?.id };
  const check: StockLotCheck = {
    id: sampleId("lotCheck", 1),
    part: "Насос гидравлический",
    code: "НГ-2217",
    factoryName: FACTORY.name,
    instructions: "Проверьте вал насоса: в этой партии были трещины",
    status: "PENDING",
    resultNote: null,
    replacementRequestId: null,
  };
  const installation: InstalledLotAccess = {
    stockMoveId: sampleId("stockMove", 1),
    article: "НГ-38",
    name: "Насос гидравлический",
    code: "НГ-2217",
    factories: [{ ...FACTORY, granted: true }],
  };
  return { checks: [{ ...place, check }], installations: [{ ...place, installation }] };
}

/** What factories ask owners to check on built-in parts, and who lets them see where those are. */
export const lotChecks = subsystem(sample, (routes, world) => {
  // Filters and unwraps in one pass: an empty array drops an entry that belongs to another
  // request. What comes out are the stored objects and not copies, and the PATCH route relies on
  // that.
  const checksOf = (requestId: string) =>
    world.lotChecks.checks.flatMap((known) => (known.requestId === requestId ? known.check : []));
  const installationsOf = (requestId: string) =>
    world.lotChecks.installations.flatMap((known) =>
      known.requestId === requestId ? known.installation : [],
    );

  routes.get("/requests/:id/lot-checks", (c) => c.json(checksOf(visibleRequest(world, c).id)));

  routes.patch("/requests/:id/lot-checks/:checkId", async (c) => {
    const body = await bodyOf(c, stockLotCheckActionSchema);
    assertMay(c.var.user, "request:update");
    const request = visibleRequest(world, c);
    // Searched within this request's checks, so the id of a check on another request ends as not
    // found.
    const check = checksOf(request.id).find(({ id }) => id === c.req.param("checkId"));
    if (!check) throw notFound("Проверка не найдена");
    if (body.action === "COMPLETE") Object.assign(check, { status: body.status, resultNote: body.note });
    else {
      // The draft needs a machine that is in `world.equipment` and has a site; both are taken for
      // granted here.
      const machine = world.equipment.find(({ id }) => id === request.equipment.id)!;
      // The owner's note becomes the description, and the factory's instructions stand in until
      // there is one. The sample check, with its null note, gives the title «Заменить: Насос
      // гидравлический» and the text about cracks in the shaft.
      const replacement = requestRecord(
        {
          title: `Заменить: ${check.part}`,
          description: check.resultNote ?? check.instructions,
          type: "REPAIR",
          status: "DRAFT",
          age: 0,
          machine,
          site: machine.site!,
        },
        world.requests.length + 1,
        world,
      );
      world.requests.push(replacement);
      // Ties the check to its draft. The check's status and note stay as they were, since this
      // action reports no result.
      check.replacementRequestId = replacement.id;
    }
    return c.json(checksOf(request.id));
  });

  routes.get("/requests/:id/lot-sharing", (c) =>
    c.json({ installations: installationsOf(visibleRequest(world, c).id) }),
  );

  routes.patch("/requests/:id/lot-sharing", async (c) => {
    const { stockMoveId, factoryId, granted } = await bodyOf(c, installationConsentSchema);
    assertMay(c.var.user, "company:write");
    const installation = installationsOf(visibleRequest(world, c).id).find(
      (known) => known.stockMoveId === stockMoveId,
    );
    const factory = installation?.factories.find(({ id }) => id === factoryId);
    // One answer for an unknown stock move and for a factory that isn't listed on it.
    if (!factory) throw notFound("Партия не найдена");
    // Consent is withdrawn by the same call with `granted` false; the factory stays in the list
    // and can be allowed again.
    factory.granted = granted;
    return c.body(null, 204);
  });
});

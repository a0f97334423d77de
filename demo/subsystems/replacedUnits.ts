/*
 * Keeps the list of units replaced in a repair and looks their serial numbers up in the company's
 * other requests. The lists live on the requests themselves, so this subsystem has no state of its
 * own. Both writing routes compare the caller's version before they change a request, while the
 * lookup only reads.
 */
import {
  replacedUnitsSchema,
  unitInstallationQuery,
  unitTransferSchema,
} from "@/model/requests/replacedUnits";
import type { UnitInstallationCheck, UnitRemovalCheck } from "@/model/requests/unitChecks";
import { warrantyVisitSerialKey } from "@/model/warranty/machineKeys";
import { bodyOf, notFound, queryOf } from "../http";
import { subsystem } from "../subsystem";
import { assertVersion, changed, companyRequest, visibleRequest } from "./requestRules";

/** Units that were replaced in repairs, and what other repairs know of their serial numbers. */
export const replacedUnits = subsystem(
  () => ({}),
  (routes, world) => {
    routes.patch("/requests/:id/repair-record/units", async (c) => {
      const request = companyRequest(world, c);
      const { items } = await bodyOf(c, replacedUnitsSchema);
      assertVersion(request, c.req.header("If-Match"));
      // The list sent replaces the stored one as a whole, so a unit left out of it is gone.
      changed(request, { replacedUnits: items });
      return c.json({ items });
    });

    routes.get("/requests/:id/repair-record/unit-installation", (c) => {
      const { id } = visibleRequest(world, c);
      const { serial, kind } = queryOf(c, unitInstallationQuery);
      // The request being edited is left out, or its own saved units would be reported as found
      // elsewhere.
      const others = world.requests.filter(
        (request) => request.id !== id && request.company === c.var.user.company,
      );
      // Gives one entry per matching unit, so a request with two matches appears twice. Stored
      // serials are turned into keys before the comparison; the one asked for is compared as the
      // query schema returns it.
      const found = (field: "removedSerial" | "installedSerial") =>
        others.flatMap((request) =>
          (request.replacedUnits ?? [])
            .filter((unit) => warrantyVisitSerialKey(unit[field]) === serial)
            .map((unit) => ({ request, unit })),
        );
      // A removed unit is answered with its earlier removals, dated by completion or else by the
      // last update. For any other kind only the fact of an installation elsewhere is told.
      if (kind === "REMOVED") {
        const previousRemovals = found("removedSerial").map(({ request, unit }) => ({
          requestId: request.id,
          number: request.number,
          repairedAt: request.completedAt ?? request.updatedAt,
          removed: unit.removed,
          installed: unit.installed,
        }));
        return c.json({ previousRemovals } satisfies UnitRemovalCheck);
      }
      const installedElsewhere = found("installedSerial").length > 0;
      return c.json({ installedElsewhere, history: null } satisfies UnitInstallationCheck);
    });

    routes.post("/requests/:id/repair-record/unit-transfer", async (c) => {
      const request = companyRequest(world, c);
      const { index, sourceNumber, version } = await bodyOf(c, unitTransferSchema);
      // The version comes in the body here, not in the If-Match header as for the list.
      assertVersion(request, version);
      const source = world.requests.find(({ number }) => number === sourceNumber);
      const units = request.replacedUnits ?? [];
      // An index past the end of the list finds no unit and gets the same answer as an unknown
      // source number.
      if (!source || !units[index]) throw notFound("Наряд не найден");
      const mark = { number: source.number, branch: null, at: source.completedAt ?? source.updatedAt };
      // Only the unit at the given index gets the mark, replacing an earlier one; the others keep
      // their place and content.
      changed(request, {
        replacedUnits: units.map((unit, place) => (place === index ? { ...unit, transferFrom: mark } : unit)),
      });
      return c.body(null, 204);
    });
  },
);

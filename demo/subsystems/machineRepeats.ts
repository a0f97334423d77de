/*
 * Answers, for one machine, with the repairs after which it failed again. The list is rebuilt from
 * the world's requests on each call, with fixed demo texts laid over them, and this subsystem
 * keeps no state of its own. The handler resolves the machine first and then keeps the repairs
 * that belong to it.
 */
import type { FleetRepeatRepair } from "@/fleet/repeats/repeatRecords";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { companyMachine } from "./equipment";

const HOUR = 3_600_000;
const later = (instant: string, hours: number) => new Date(Date.parse(instant) + hours * HOUR).toISOString();

const photo = (number: number) => {
  const id = sampleId("repeat photo", number);
  return { id, url: `/api/v1/intakes/photos/${id}` };
};

function repairs({ requests }: World) {
  const repair = (title: string, more: Partial<FleetRepeatRepair>) => {
    // The title must match a fleet request exactly: without a match, the destructuring below
    // throws.
    const request = requests.find((known) => known.title === title && known.company === "fleet")!;
    const { id, number, description, closedAt, equipment, photos } = request;
    return {
      equipmentId: equipment.id,
      id,
      number,
      closedAt,
      previous: null,
      symptom: description,
      works: "",
      photos: photos.map(({ id: photoId, url }) => ({ id: photoId, url })),
      repeats: [],
      ...more,
    } satisfies FleetRepeatRepair & { equipmentId: string };
  };
  const first = repair("Ремонт гидромотора хода", { works: "Заменён гидромотор, промыта магистраль." });
  const radiator = repair("Течь радиатора", { works: "Запаян нижний бачок, заменён патрубок." });
  // `hoursAfter` and `at` state the same gap and must change together: a radiator repair closed at
  // 10:00 gets a report at 08:00 the next day.
  const report = {
    id: sampleId("repeat report", 1),
    hoursAfter: 22,
    at: later(radiator.closedAt ?? new Date().toISOString(), 22),
    description: "Под радиатором снова лужа, за смену ушло три литра.",
    photos: [photo(1), photo(2)],
  };
  return [
    repair("Снова отстаёт правая гусеница", {
      previous: { id: first.id, number: first.number, hoursAfter: 39 },
    }),
    first,
    { ...radiator, repeats: [report] },
  ];
}

/** The repairs after which a fleet's machines broke again. */
export const machineRepeats = subsystem(
  () => ({}),
  (routes, world) => {
    routes.get("/fleet/equipment/:id/repeat-repairs", (c) => {
      const { id } = companyMachine(world, c);
      const own = repairs(world).filter(({ equipmentId }) => equipmentId === id);
      // `equipmentId` is there for the filter above and is no part of the record sent out.
      return c.json(own.map(({ equipmentId: _, ...repair }): FleetRepeatRepair => repair));
    });
  },
);

/*
 * Keeps the covers under which a dispatcher works in another branch for a while, and tells which
 * branch a user works in now. A manager adds a cover, which starts out unselected; the dispatcher
 * then selects it, and coverOf finds it until it ends, is deselected or is deleted. Nothing is
 * written when a cover ends, because its times are compared with the clock at each read. Code
 * elsewhere narrows branch-bound records to what a user may see through inWorkingBranch, which
 * rests on the same lookup.
 */
import { randomUUID } from "node:crypto";
import type { FleetDispatcherCover, FleetDispatcherCoverList } from "@/fleet/covers/coverRecords";
import { fleetDispatcherCoverSchema, fleetDispatcherSwitchSchema } from "@/model/fleet/dispatchBodies";
import { AppError } from "@/model/server/errors";
import { bodyOf, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import type { Person } from "./users";

/**
 * Holds the dispatcher's id alone; the name and the active flag are worked out when the list is
 * read, so neither can go stale here.
 */
interface Cover extends Omit<FleetDispatcherCover, "dispatcher" | "active"> {
  dispatcherId: string;
}

const HOUR = 3_600_000;

const sample = ({ users }: World): Cover[] => [
  {
    id: randomUUID(),
    dispatcherId: users.find(({ email }) => email === "north@fleet.example.com")!.id,
    branchName: "Юг",
    startsAt: new Date(Date.now() - HOUR).toISOString(),
    endsAt: new Date(Date.now() + 6 * HOUR).toISOString(),
    selected: false,
  },
];

/**
 * The times are compared as text, which gives time order as long as they are UTC strings in the
 * form toISOString writes. The start counts as inside and the end as outside.
 */
const isActive = ({ startsAt, endsAt }: Cover) => {
  const now = new Date().toISOString();
  return startsAt <= now && now < endsAt;
};

/** The cover in whose branch the user works now. */
export const coverOf = ({ fleetCovers }: World, { id }: Person) =>
  fleetCovers.find((cover) => cover.dispatcherId === id && cover.selected && isActive(cover));

/** The branch in which the user works now; none: in all of them. */
export const workingBranch = (world: World, user: Person): string | null =>
  coverOf(world, user)?.branchName ?? user.branchName ?? null;

export function inWorkingBranch(world: World, user: Person, branchName: string | null): boolean {
  const own = workingBranch(world, user);
  // A null own branch lets through records of any branch and those without one. A user bound to
  // "Юг" does not get records whose branch is null.
  return own === null || own === branchName;
}

/** Dispatchers who stand in for those of other branches. */
export const fleetCovers = subsystem(sample, (routes, world) => {
  const { fleetCovers: covers } = world;
  const manages = ({ role }: Person) => role === "ADMIN" || role === "MANAGER";
  const assertManages = (user: Person) => {
    if (!manages(user)) throw new AppError("FORBIDDEN", "Замещение назначает руководитель");
  };

  routes.get("/fleet/dispatcher-covers", (c) => {
    const { user } = c.var;
    const canManage = manages(user);
    const machines = world.equipment.filter(({ company }) => company === user.company);
    const answer: FleetDispatcherCoverList = {
      canManage,
      homeBranch: user.branchName ?? null,
      items: covers
        .filter(({ dispatcherId }) => canManage || dispatcherId === user.id)
        .map(({ dispatcherId, ...cover }) => ({
          ...cover,
          dispatcher: world.users.find(({ id }) => id === dispatcherId)?.fullName ?? "",
          active: isActive({ ...cover, dispatcherId }),
        })),
      dispatchers: world.users
        .filter(({ company, role }) => company === user.company && role === "DISPATCHER")
        .map(({ id, fullName, branchName = null }) => ({ id, fullName, fleetBranchName: branchName })),
      branches: [...new Set(machines.flatMap(({ branchName }) => branchName ?? []))],
    };
    return c.json(answer);
  });

  routes.post("/fleet/dispatcher-covers", async (c) => {
    const body = await bodyOf(c, fleetDispatcherCoverSchema);
    assertManages(c.var.user);
    // Equal times are refused too, since such a cover could not be active at any moment.
    if (body.endsAt <= body.startsAt) {
      throw new AppError("VALIDATION_ERROR", "Окончание должно быть позже начала");
    }
    // The flag comes after the spread, so the body cannot create a cover that is already selected.
    const cover = { id: randomUUID(), ...body, selected: false };
    covers.push(cover);
    return c.json({ id: cover.id }, 201);
  });

  routes.put("/fleet/dispatcher-covers/select", async (c) => {
    const { coverId } = await bodyOf(c, fleetDispatcherSwitchSchema);
    const own = covers.filter(({ dispatcherId }) => dispatcherId === c.var.user.id);
    // A null id skips this check, because it means a return to the home branch. The check stands
    // before the loop, so a refused request leaves the earlier selection as it was.
    if (coverId && !own.some((cover) => cover.id === coverId && isActive(cover))) {
      throw notFound("Замещение уже закончилось");
    }
    // One pass sets the chosen cover and clears the user's others, so at most one stays selected.
    // With null no id matches and all of them are cleared.
    for (const cover of own) cover.selected = cover.id === coverId;
    return c.body(null, 204);
  });

  routes.delete("/fleet/dispatcher-covers/:id", (c) => {
    assertManages(c.var.user);
    const place = covers.findIndex(({ id }) => id === c.req.param("id"));
    // Without this check the index -1 would make splice remove the last cover.
    if (place < 0) throw notFound("Замещение уже отменено");
    covers.splice(place, 1);
    return c.body(null, 204);
  });
});

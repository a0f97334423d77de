/*
 * Lets an administrator list, add, change and block the people of his own company. The users
 * themselves live in world.users, and this subsystem's own state is only what is known of their
 * phones. Which machines a person runs is stored on the machines, so pin writes it there and
 * staffUser reads it back. Blocking somebody also ends his sign-ins.
 */
import { randomBytes, randomUUID } from "node:crypto";
import type { Context } from "hono";
import { STATUS_META } from "@/model/requests/requestCodes";
import { AppError } from "@/model/server/errors";
import {
  createUserSchema,
  listUsersSchema,
  type StaffUser,
  updateUserSchema,
} from "@/model/staff/userBodies";
import { bodyOf, type Env, notFound, queryOf } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { assertMay } from "./requestRules";
import { endSignIns } from "./signIns";
import type { Person } from "./users";

/**
 * The pattern takes only hexadecimal digits and hyphens, so a word such as "me" in this place does
 * not match.
 */
const USER = "/users/:id{[0-9a-f-]+}";
/**
 * Fractions work too: ago(0.3) is 18 minutes back.
 */
const ago = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();

/** What the platform has seen of a user's phone. */
type Phone = Pick<StaffUser, "lastLoginAt" | "appVersion" | "appSeenAt" | "notifyCheckedAt">;
const NO_PHONE: Phone = { lastLoginAt: null, appVersion: null, appSeenAt: null, notifyCheckedAt: null };

const sample = ({ users }: World) => {
  // Phones are filed by user id, which is looked up by address here because ids are not written
  // out in the sample.
  const seen = (email: string, phone: Phone) =>
    [users.find((user) => user.email === email)?.id ?? "", phone] as const;
  return {
    phones: new Map([
      seen("engineer@service.example.com", {
        lastLoginAt: ago(40),
        appVersion: "1.0.0",
        appSeenAt: ago(2),
        notifyCheckedAt: ago(0.3),
      }),
      seen("engineer2@service.example.com", {
        lastLoginAt: ago(900),
        appVersion: "0.9.4",
        appSeenAt: ago(30),
        notifyCheckedAt: ago(5),
      }),
    ]),
  };
};

/** The company's people as its administrator keeps them. */
export const staff = subsystem(sample, (routes, world) => {
  const colleague = (c: Context<Env>): Person => {
    const user = world.users.find(({ id }) => id === c.req.param("id"));
    // An unknown id gives an undefined company, so it gets the same 404 as a person from another
    // company.
    if (user?.company !== c.var.user.company) throw notFound("Пользователь не найден");
    return user;
  };
  /** An operator's machines name him, and that is where they are kept. */
  const pin = (operator: Person, equipmentIds: readonly string[]) => {
    const { id, fullName, phone } = operator;
    // Goes over all machines of the company, so the given ids replace the earlier choice and do
    // not add to it. Going from machines A and B to B and C takes him off A, renews him on B and
    // adds him to C. He is taken out first each time, so he cannot appear twice.
    for (const machine of world.equipment.filter(({ company }) => company === operator.company)) {
      const others = (machine.operators ?? []).filter((known) => known.id !== id);
      const isOwn = equipmentIds.includes(machine.id);
      machine.operators = isOwn ? [...others, { id, fullName, phone, permit: null }] : others;
    }
  };

  routes.get("/users", (c) => {
    const { role, search = "", isActive } = queryOf(c, listUsersSchema);
    const found = world.users.filter(
      (user) =>
        user.company === c.var.user.company &&
        (isActive === undefined || isActive === !user.isBlocked) &&
        (!role || user.role === role) &&
        user.fullName.toLowerCase().includes(search.toLowerCase()),
    );
    return c.json(found.map((user) => staffUser(world, user)));
  });

  routes.get(USER, (c) => {
    assertMay(c.var.user, "user:manage");
    return c.json(staffUser(world, colleague(c)));
  });

  routes.post("/users", async (c) => {
    assertMay(c.var.user, "user:manage");
    const { email, fullName, phone, role, equipmentIds = [] } = await bodyOf(c, createUserSchema);
    if (world.users.some((known) => known.email === email))
      throw new AppError("DUPLICATE", "Пользователь с такой почтой уже есть");
    // Six random bytes make eight base64url characters. The password is told only in the answer to
    // this call, since staffUser leaves it out.
    const temporaryPassword = randomBytes(6).toString("base64url");
    const user: Person = {
      id: randomUUID(),
      email,
      fullName,
      phone: phone ?? "",
      role,
      company: c.var.user.company,
      password: temporaryPassword,
      mustChangePassword: true,
      demo: false,
    };
    world.users.push(user);
    // Comes before the answer is built, because staffUser reads the machines to fill in
    // equipmentIds.
    pin(user, equipmentIds);
    return c.json({ ...staffUser(world, user), temporaryPassword }, 201);
  });

  routes.patch(USER, async (c) => {
    assertMay(c.var.user, "user:manage");
    const user = colleague(c);
    const { isActive, equipmentIds, phone, fullName, role } = await bodyOf(c, updateUserSchema);
    // A field that was not sent stays as it is, while a phone sent as null is cleared.
    if (fullName !== undefined) user.fullName = fullName;
    if (phone !== undefined) user.phone = phone ?? "";
    if (role !== undefined) user.role = role;
    // Runs after the name and phone are set, because pin copies both onto the machines. An empty
    // list also counts as sent and takes him off every machine.
    if (equipmentIds) pin(user, equipmentIds);
    if (isActive === undefined) return c.json(staffUser(world, user));
    user.isBlocked = !isActive;
    // Needed because isBlocked is looked at only on login: without this, somebody already signed
    // in could go on working.
    if (!isActive) endSignIns(world, ({ userId }) => userId === user.id);
    // Requests stay assigned to him; the count only tells the administrator how many are still
    // open.
    const open = world.requests.filter(
      ({ assignedTo, status }) => assignedTo?.id === user.id && !STATUS_META[status].terminal,
    );
    return c.json({ ...staffUser(world, user), openRequestsCount: open.length });
  });
});

/**
 * Searches the equipment for this person on each call, so the ids are always current. An empty
 * phone becomes null, and somebody without phone data gets the nulls of NO_PHONE.
 */
function staffUser(world: World, user: Person): StaffUser {
  const { id, email, fullName, phone, role, isBlocked, branchName = null } = user;
  const machines = world.equipment.filter(({ operators }) => operators?.some((known) => known.id === id));
  return {
    id,
    email,
    fullName,
    phone: phone || null,
    role,
    isActive: !isBlocked,
    fleetBranchName: branchName,
    equipmentIds: machines.map((machine) => machine.id),
    workHoursPerDay: 8,
    anonymizedAt: null,
    ...(world.staff.phones.get(id) ?? NO_PHONE),
  };
}

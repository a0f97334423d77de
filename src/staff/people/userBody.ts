import { hasKept } from "@/core/taken";
import { type CompanyMode, type StaffRole, staffRolesFor } from "@/model/company/companies";
import type { StaffUser } from "@/model/staff/userBodies";
import { normalizePhone } from "@/model/text/phones";
import type { Typed } from "@/ui/formStore";
import { tooShort } from "@/ui/tooShort";

/** What both the new user's form and the one for changes hold. */
type PersonTyped = Typed<"fullName" | "phone" | "role">;

type NewUserTyped = PersonTyped & Typed<"email">;

const NAME_MIN = 3;

/** The roles for a new user, with the one that companies of this mode add most at the top. */
export function newUserRoles(mode: CompanyMode): StaffRole[] {
  const roles = staffRolesFor(mode);
  const first = roles.includes("OPERATOR") ? "OPERATOR" : "ENGINEER";
  return [first, ...roles.filter((role) => role !== first)];
}

/** What is sent, or nothing while the name is too short. */
export function personBody({ fullName, phone, role }: PersonTyped, equipmentIds: readonly string[]) {
  if (fullName.trim().length < NAME_MIN) return null;
  return {
    fullName: fullName.trim(),
    phone: phone.trim() || null,
    role: role as StaffRole,
    ...(role === "OPERATOR" && { equipmentIds }),
  };
}

export type PersonBody = NonNullable<ReturnType<typeof personBody>>;

export function newUserBody(typed: NewUserTyped, equipmentIds: readonly string[]) {
  const person = personBody(typed, equipmentIds);
  return person && typed.email.includes("@") ? { ...person, email: typed.email.trim() } : null;
}

export const newUserLacks = ({ fullName, email }: NewUserTyped) => [
  tooShort(fullName, NAME_MIN, "ФИО"),
  !email.includes("@") && "электронная почта",
];

/** Whether a user is as this body leaves him. */
export const isPerson = (user: StaffUser, { phone, equipmentIds, ...sent }: Partial<PersonBody>): boolean =>
  hasKept(user, { ...sent, phone: phone && normalizePhone(phone) }) &&
  (!equipmentIds ||
    hasKept({ ids: [...(user.equipmentIds ?? [])].sort() }, { ids: [...equipmentIds].sort() }));

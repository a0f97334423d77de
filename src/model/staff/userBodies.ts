import { z } from "zod";
import { passwordSchema } from "../account/password";
import { type Role, STAFF_ROLES } from "../company/companies";
import { idSchema, isActiveQuery } from "../server/bodyFields";
import { normalizePhone } from "../text/phones";
import { workHoursPerDaySchema } from "../time/workHours";

export const createUserSchema = z.object({
  /** None: the user belongs to no branch of the fleet. */
  fleetBranchName: z.string().trim().min(1).max(120).nullish(),
  email: z.email("Некорректный адрес электронной почты").toLowerCase(),
  fullName: z.string().trim().min(3, "Укажите фамилию, имя и отчество").max(200),
  phone: z.string().trim().max(30).transform(normalizePhone).nullish(),
  role: z.enum(STAFF_ROLES),
  /** Without one the server makes a temporary password. */
  password: passwordSchema.optional(),
  /** The machines of an operator. */
  equipmentIds: z.array(idSchema).max(100).optional(),
  workHoursPerDay: workHoursPerDaySchema,
});

export const updateUserSchema = createUserSchema
  .omit({ email: true, password: true })
  .extend({ isActive: z.boolean() })
  .partial();

export const listUsersSchema = z.object({
  role: z.enum(STAFF_ROLES).optional(),
  isActive: isActiveQuery.optional(),
  search: z.string().trim().max(200).optional(),
});

/** The user as administration sees him. */
export type StaffUser = Required<Omit<z.infer<typeof createUserSchema>, "password" | "role">> & {
  id: string;
  role: Role;
  isActive: boolean;
  /** When the personal data were removed. */
  anonymizedAt: string | null;
  lastLoginAt: string | null;
  /** The app last seen, and when. */
  appVersion: string | null;
  appSeenAt: string | null;
  /** The phone's last check for notifications in the background. */
  notifyCheckedAt: string | null;
  /** Only in the answer to a creation. */
  temporaryPassword?: string;
  /** Only in the answer to a change of access. */
  openRequestsCount?: number;
};

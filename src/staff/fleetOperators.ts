import { at } from "@/core/at";
import { read } from "@/core/read";
import type { StaffUser } from "@/model/staff/userBodies";

/** The fleet's machine operators, those no longer active included. */
export const fleetOperators = () =>
  read<StaffUser[]>(["users", "operators"], at("users"), { query: { role: "OPERATOR" } });

import { at } from "@/core/at";
import { read } from "@/core/read";
import type { StaffUser } from "@/model/staff/userBodies";

/** The company's engineers, those who have left it too. */
export const engineers = () =>
  read<StaffUser[]>(["users", "engineers"], at("users"), { query: { role: "ENGINEER" } });

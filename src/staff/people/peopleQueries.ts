import { at } from "@/core/at";
import { read } from "@/core/read";
import type { RequestStatus } from "@/model/requests/requestCodes";
import type { RequestListPage } from "@/model/requests/requestList";
import type { StaffUser } from "@/model/staff/userBodies";

export const staffList = () => read<StaffUser[]>(["users", "staff"], at("users"));

export const staffUser = (id: string) => read<StaffUser>(["users", "detail", id], at("users", id));

/** In these a request still lies with its engineer. */
const OPEN_STATUSES: RequestStatus[] = ["ASSIGNED", "IN_PROGRESS", "ON_OBJECT", "COMPLETED_BY_ENGINEER"];

/** What an engineer has to do, the earliest first. */
export const openRequestsOf = (userId: string) =>
  read<RequestListPage>(["requests", "staff", userId], at("requests"), {
    query: { assignedToId: userId, status: OPEN_STATUSES, sort: "plannedAt", order: "asc", pageSize: 50 },
  });

import type { RequestDetail } from "@/model/requests/requestDetail";

/** The contractor outside the platform who does the works: nobody tells him anything but the office itself. */
export function outsideContractor({
  agreement,
  assignedTo,
}: Partial<Pick<RequestDetail, "agreement" | "assignedTo">>): string | null {
  return agreement?.external && !assignedTo ? agreement.name : null;
}

export const tellYourself = (contractor: string) => `Сообщите подрядчику сами: ${contractor}`;

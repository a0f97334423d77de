import { useCan } from "@/core/session";

/** What the signed-in user may do with the company's stock. */
export function useCompanyStockRights() {
  const may = useCan();
  return { read: may("stock:read"), write: may("stock:write") };
}

import { useQuery } from "@tanstack/react-query";
import { useCan } from "@/core/session";
import { vehicleStock } from "./queries";

/** What the signed-in user has in his vans; asked for only where he may use one. */
export function useVehicleStock() {
  const allowed = useCan()("stock:vehicle");
  const stock = useQuery({ ...vehicleStock(), enabled: allowed });
  return { allowed, stock };
}

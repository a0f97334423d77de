import { at } from "@/core/at";
import { read } from "@/core/read";

/** How a request is paid for through the platform; none when the company bills its customer itself. */
export const requestPayment = (requestId: string) =>
  read<{ payment: object | null }>(["requests", "payment", requestId], at("requests", requestId, "payment"), {
    staleTime: 60_000,
  });

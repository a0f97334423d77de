/*
 * Deletes a request's listing on the exchange, and counts that as done once the request's detail
 * shows a listing that is missing or no longer OPEN.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import { requestDetail } from "@/requests/queries";
import { ChangeButton } from "@/ui/ChangeButton";
import { exchangeKeys } from "../queries";

/**
 * Shown only when the caller sets `asks`; by default the button hands over false in place of a
 * question.
 */
const QUESTION = {
  title: "Снять с биржи?",
  text: "Исполнители больше не увидят заявку, отклики закроются.",
  yes: "Снять",
  destructive: true,
};

/** Takes a request off the exchange. */
export function WithdrawButton({ requestId, asks = false }: { requestId: string; asks?: boolean }) {
  return (
    <ChangeButton
      secondary
      title="Снять с биржи"
      ask={() => asks && QUESTION}
      send={() => api(at("requests", requestId, "listing"), { method: "DELETE" })}
      taken={() => becomes(requestDetail(requestId), ({ listing }) => listing?.status !== "OPEN")}
      refresh={[["requests"], exchangeKeys.all]}
      refused={["Не получилось", "Заявка не снята"]}
    />
  );
}

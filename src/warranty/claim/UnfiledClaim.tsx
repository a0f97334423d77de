/*
 * Draws the warranty block of a request that has no claim yet. A finished request leads to the
 * service's claim form; a fleet owner's draft is instead sent on by the server, which looks up the
 * recipient. In any other state only the text explains when a claim can be filed.
 */
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { ManufacturerClaim, RequestManufacturerClaim } from "@/model/warranty/claimRecords";
import { ChangeButton } from "@/ui/ChangeButton";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { openClaimDraft } from "../claimForms";
import { fleetWarrantyRoutingHint } from "../claimTexts";
import { manufacturerClaim, touchedByClaim } from "../queries";
import { FleetRecipientPreview } from "./FleetRecipientPreview";

interface Props {
  requestId: string;
  state: RequestManufacturerClaim;
  isDone: boolean;
  /** A request that a machine's owner has saved and not sent. */
  isFleetDraft: boolean;
  mayWrite: boolean;
}

/** Where a claim begins: with the service's form, or with the way that a machine's owner has it sent. */
export function UnfiledClaim({ requestId, state, isDone, isFleetDraft, mayWrite }: Props) {
  const { text } = useTheme();
  const { routing, prefill } = state;
  // Used unless the request is a fleet draft, whose text comes from the routing and the brand
  // instead.
  const hint = isDone
    ? "Не подана. Решение по гарантии выносит производитель — без его ответа заявку не закрыть."
    : "Подают после завершения работ: нужны узел, моточасы и фото.";
  // The preview waits for a routing that is READY but needs no right to write. The sending button
  // is the reverse: it needs the right and is offered whatever the routing says, as the server
  // checks the recipient anew.
  return (
    <Section title="Рекламация производителю">
      <Text style={text.secondary}>
        {isFleetDraft ? fleetWarrantyRoutingHint(routing, prefill.brand) : hint}
      </Text>
      {mayWrite && isDone && (
        <PrimaryButton title="Подать рекламацию" onPress={() => openClaimDraft(requestId)} />
      )}
      {isFleetDraft && routing?.status === "READY" && <FleetRecipientPreview requestId={requestId} />}
      {mayWrite && isFleetDraft && <RouteClaim requestId={requestId} />}
    </Section>
  );
}

/** The server finds who gets the claim, and files it with him. */
function RouteClaim({ requestId }: { requestId: string }) {
  // Addressed by the request, since there is no claim id before the answer. That a claim exists at
  // all is therefore enough for `taken`, unlike in `SendClaim`. The request's own detail is
  // refreshed along with the claim's queries.
  return (
    <ChangeButton<ManufacturerClaim>
      title="Проверить получателя и отправить"
      send={() => api(at("requests", requestId, "manufacturer-claim", "route"), { method: "POST" })}
      taken={() => taken(manufacturerClaim(requestId), ({ claim }) => claim ?? undefined)}
      refresh={[...touchedByClaim(requestId), ["requests", "detail", requestId]]}
      done={({ manufacturer }) => tell("Рекламация направлена", manufacturer.name)}
      refused={["Не отправлено", "Получатель рекламации не найден"]}
    />
  );
}

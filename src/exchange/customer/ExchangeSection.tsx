/*
 * Decides what a customer can do with a request on the exchange: withdraw it, look through its
 * offers, or hand it over in the first place. The cases are tested from the narrowest to the most
 * general and the first match returns, so their order matters. What gets past them ends in the
 * listing view if the listing is open, or in the prompt to publish if it isn't.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { becomes } from "@/core/taken";
import { isFleetWarranty } from "@/equipment/warranty";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { requestDetail } from "@/requests/queries";
import { ChangeButton } from "@/ui/ChangeButton";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { exchangeKeys } from "../queries";
import { ListingView } from "./ListingView";
import { WithdrawButton } from "./WithdrawButton";

/** The customer's side of the exchange on a request that nobody works on yet, or that is still offered there. */
export function ExchangeSection({ request }: { request: RequestDetail }) {
  const { text } = useTheme();
  const { user } = useSession();
  const { id, type, status, listing } = request;
  // A request without a listing counts as not listed, just like one whose listing has another
  // status.
  const isListed = listing?.status === "OPEN";
  // Once the request is no longer a draft, an open listing can only be taken back here. Later
  // branches can thus rely on a listed request being a draft.
  if (isListed && status !== "DRAFT") {
    return (
      <Section title="Биржа заявок">
        <WithdrawButton asks requestId={id} />
      </Section>
    );
  }
  // A fleet's warranty claim gets no prompt to publish, as it goes through its own section. If it
  // is listed all the same, it can still be withdrawn; otherwise the whole section is absent.
  if (isFleetWarranty(user?.companyMode, type)) {
    if (!isListed) return null;
    return (
      <Section title="Биржа заявок">
        <Text style={text.body}>Рекламацию парка направляют через раздел «Рекламация».</Text>
        <WithdrawButton requestId={id} />
      </Section>
    );
  }
  // A service centre isn't offered to publish a warranty request, but a draft that is already
  // listed passes on to the listing view.
  if (!isListed && user?.companyMode === "SERVICE_CENTER" && type === "WARRANTY") return null;
  return (
    <Section title="Биржа заявок">
      {isListed ? <ListingView request={request} listing={listing} /> : <PublishPrompt request={request} />}
    </Section>
  );
}

/**
 * Reached only when the listing is absent or not open. Publishing is offered to everyone who gets
 * here, the reserve contractor only if the listing says one is ready, and sending to a contractor
 * under an agreement only to fleet owners. The reserve request counts as done once the listing is
 * open.
 */
function PublishPrompt({ request: { id, listing } }: { request: RequestDetail }) {
  const { text } = useTheme();
  const { user } = useSession();
  return (
    <>
      <Text style={text.secondary}>
        Не успеваете своими силами — передайте заявку сервисным центрам, инженерам и другим заводам платформы.
      </Text>
      <SideBySide buttons>
        <PrimaryButton
          secondary
          title="Передать на биржу"
          onPress={() => router.push(requestScreenPath(id, "publish"))}
        />
        {listing?.reserveReady && (
          <ChangeButton
            secondary
            title="Запросить условия у запасного"
            send={() => api(at("requests", id, "listing", "reserve"), { method: "POST" })}
            taken={() => becomes(requestDetail(id), (seen) => seen.listing?.status === "OPEN")}
            refresh={[["requests"], exchangeKeys.all]}
          />
        )}
        {user?.companyMode === "FLEET_OWNER" && (
          <PrimaryButton
            secondary
            title="Отправить подрядчику"
            onPress={() => router.push(requestScreenPath(id, "send"))}
          />
        )}
      </SideBySide>
    </>
  );
}

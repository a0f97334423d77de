/*
 * Shows the estimates of one request as a section, for the contractor's side or the customer's.
 * Access is worked out first, and without it nothing is rendered or fetched. The list, the
 * approval limit and the open/closed state of all the forms then live in one component, which
 * hands them down to each EstimateEntry. A button under the list leads to the form for a new
 * estimate when the user's rights give it a title.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { companySettings } from "@/company/queries";
import { useSession } from "@/core/session";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { Entries } from "@/ui/Entries";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { useOneOpen } from "@/ui/useOneOpen";
import { previousEstimate } from "../estimateRules";
import { requestEstimates } from "../queries";
import { EstimateEntry } from "./EstimateEntry";
import { decisionsOn, type EstimateAccess, estimateAccess, newEstimateTitle } from "./sectionRules";

/** What the works of a deal will cost: sent by the contractor, decided on by the customer. */
export function EstimatesSection({ request }: { request: RequestDetail }) {
  const { user } = useSession();
  // A missing user or a null access both end in rendering nothing. The check sits outside
  // Estimates so that its hooks run unconditionally and its queries start only for someone with
  // access.
  const access = user && estimateAccess(request, user);
  return access && <Estimates id={request.id} access={access} />;
}

function Estimates({ id, access }: { id: string; access: EstimateAccess }) {
  const { text } = useTheme();
  const { data: estimates } = useQuery(requestEstimates(id));
  // Settings are fetched just for users who may decide. For the others the limit doesn't matter,
  // as decisionsOn returns null before it looks at it.
  const company = useQuery({ ...companySettings(), enabled: access.mayDecide });
  // This affects just the filter of the visible list. previousEstimate gets the unfiltered list
  // and an index in it, so an entry can still be compared with a REVISED version that is hidden.
  const [showsRevised, setShowsRevised] = useState(false);
  const forms = {
    previous: useOneOpen(),
    refresh: useOneOpen(),
    revision: useOneOpen(),
    rejection: useOneOpen(),
    // One for the whole section: it goes along to the estimate that is rejected in the end.
    reason: useForm({ reason: "" }),
  };
  // Stays undefined until the settings arrive, which differs from null. With undefined a
  // dispatcher gets no approval yet, so the section isn't marked as awaiting him either.
  const limit = company.data?.estimateApprovalLimit;
  const newTitle = estimates && newEstimateTitle(access, estimates);
  // Must stay below the hooks. Nothing is shown while loading, nor for an empty list when the user
  // has no form to open; an empty list with a title still shows the hint and the button.
  if (!estimates || (estimates.length === 0 && !newTitle)) return null;
  const { isContractor } = access;
  return (
    <Section
      title={isContractor ? "Смета собственнику" : "Смета подрядчика"}
      awaits={estimates.some((estimate) => decisionsOn(estimate, access, limit)?.approval === "OWN")}
    >
      {estimates.length === 0 && (
        <Text style={text.secondary}>
          {isContractor
            ? "Собственник ждёт смету после диагностики — дорогой ремонт без неё не сдать"
            : "Смет пока нет"}
        </Text>
      )}
      {estimates.some(({ status }) => status === "REVISED") && (
        <PrimaryButton
          secondary
          title={showsRevised ? "Скрыть предыдущие версии" : "Предыдущие версии"}
          onPress={() => setShowsRevised(!showsRevised)}
        />
      )}
      <Entries of={estimates.filter(({ status }) => showsRevised || status !== "REVISED")}>
        {(estimate) => (
          <EstimateEntry
            requestId={id}
            estimate={estimate}
            previous={previousEstimate(estimates, estimates.indexOf(estimate))}
            access={access}
            limit={limit}
            forms={forms}
          />
        )}
      </Entries>
      {newTitle && (
        <PrimaryButton
          secondary
          title={newTitle}
          onPress={() => router.push(requestScreenPath(id, "estimate"))}
        />
      )}
    </Section>
  );
}

/*
 * Lets the user search the company's catalog and then hands the chosen part to ReservePart, which
 * takes the place of the search. The typed text feeds the query, its answer and the request's own
 * parts become the choices, and a press on one of them sets the chosen part. Going back clears
 * that choice and brings the search up again.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { View } from "react-native";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { Fold } from "@/ui/Fold";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { useSearchPlace } from "@/ui/inSight";
import { Lines } from "@/ui/Lines";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useForm } from "@/ui/useForm";
import { useRested } from "@/ui/useRested";
import { useRule } from "@/ui/useRule";
import { companyParts } from "../queries";
import { ReservePart } from "./ReservePart";
import { type ChosenPart, partChoices } from "./reserveRules";

/** What the card has of the request. */
export type StockRequest = Pick<RequestDetail, "id" | "number" | "updatedAt" | "parts">;

/** Finds a part in the company's own warehouses and holds it for the request. */
export function RequestStock({ request }: { request: StockRequest }) {
  return (
    <Section title="Запчасти на своих складах">
      <Fold drops title="Найти запчасть" openTitle="Свернуть">
        <RequestStockForm request={request} />
      </Fold>
    </Section>
  );
}

/**
 * The search form and the choice live in this component, so the typed text is still there after a
 * return from ReservePart.
 */
function RequestStockForm({ request }: { request: StockRequest }) {
  const { place, onFocus } = useSearchPlace();
  const form = useForm({ search: "" });
  const search = useRested(useRule(form, (typed) => typed.search));
  const [part, setPart] = useState<ChosenPart | null>(null);
  // An empty search would ask for the whole catalog, and while a part is chosen the list isn't on
  // the screen, so the query rests in both cases.
  const found = useQuery({ ...companyParts(search), enabled: !part && search !== "" });
  // This return must stay below the hooks, which React needs in the same order on each render. The
  // key gives another part a fresh form and fresh choices.
  if (part) return <ReservePart key={part.id} part={part} request={request} back={() => setPart(null)} />;
  // Before anything is typed there is no answer yet, and the choices come from the parts of the
  // request itself.
  const choices = partChoices(search, found.data, request.parts);
  // The line that nothing was found waits for an answer, so it doesn't show for an empty search or
  // while the first answer is on its way.
  return (
    <>
      <View ref={place}>
        <FormField
          of={form}
          name="search"
          label="Артикул или название"
          maxLength={100}
          autoCorrect={false}
          onFocus={onFocus}
        />
      </View>
      {found.isError && (
        <PrimaryButton
          secondary
          title="Повторить поиск"
          busy={found.isFetching}
          onPress={() => found.refetch()}
        />
      )}
      <Group gap="sm">
        {choices.map((choice, index) => (
          <OptionRow
            // A request may need one part from two warehouses.
            // biome-ignore lint/suspicious/noArrayIndexKey: see above
            key={`${choice.id}/${index}`}
            title={`${choice.article} ${choice.name}`.trim()}
            onPress={() => setPart(choice)}
          />
        ))}
      </Group>
      <Lines of={[search !== "" && found.data && choices.length === 0 && "Позиции не найдены"]} />
    </>
  );
}

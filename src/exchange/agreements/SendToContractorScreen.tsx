/*
 * Lets a fleet pick one of its agreements in force and send the request from the route's `id` to
 * that contractor. The agreements are filtered first, then the choice is looked up in the filtered
 * list, and the button sends the id of that choice. After a success a message is shown and the
 * screen is left.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { requestDetail } from "@/requests/queries";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useLeave } from "@/ui/useLeave";
import { agreementTerms, openForRequests } from "./agreementRules";
import { agreements } from "./queries";

/** Where a fleet hands a request to one of its contractors, whom no other sees it. */
export function SendToContractorScreen() {
  const { text } = useTheme();
  const { id } = useLocalSearchParams<{ id: string }>();
  const all = useQuery(agreements());
  // Empty while nothing has loaded. `Loaded` below is therefore given `all.data && open`, which
  // stays undefined until the data is there; `open` alone would read as having no agreements.
  const open = openForRequests(all.data ?? []);
  // An id and not the agreement itself, so that the choice is found anew in each fresh list. The
  // empty string means nothing has been tapped, and then the first open agreement is preselected.
  // A tapped one that is gone leaves `chosen` undefined, which disables the button.
  const [tapped, tap] = useState("");
  // If the tapped one has ended meanwhile, no other takes its place unseen.
  const chosen = tapped ? open.find((agreement) => agreement.id === tapped) : open[0];
  const leave = useLeave();
  const send = useChange({
    send: (agreementId: string, { key }) =>
      api(at("agreements", agreementId, "send"), {
        method: "POST",
        body: { requestId: id },
        idempotencyKey: key,
      }),
    // An open listing isn't proof enough, as it could be aimed at somebody else: its target has to
    // be the contractor of the agreement that was sent. If that agreement is no longer among the
    // open ones, there is no contractor to compare with and the check stays false.
    taken: (agreementId) => {
      const contractor = open.find((agreement) => agreement.id === agreementId)?.contractor;
      return becomes(
        requestDetail(id),
        ({ listing }) => !!contractor && listing?.status === "OPEN" && listing.target?.id === contractor.id,
      );
    },
    refresh: [["requests"]],
    refused: ["Не отправлено", "Проверьте связь"],
    // The message isn't waited for, so the screen is left without an answer to it.
    done: () => {
      void tell(
        "Отправлено",
        "Заявку видит только этот подрядчик. Когда откликнется — выберите отклик в карточке заявки",
      );
      leave();
    },
  });
  return (
    <Screen>
      <Text style={text.label}>Подрядчик по договору</Text>
      <Loaded
        of={{ ...all, data: all.data && open }}
        wait={<Spinner />}
        missing="Не удалось загрузить. Проверьте связь"
        retry="Повторить"
        empty="Действующих договоров с подрядчиками в КАЛВОР нет — заведите их в веб-кабинете, «Подрядчики»."
      >
        {(options) => (
          <Group gap="sm">
            {options.map((agreement) => (
              <OptionRow
                key={agreement.id}
                title={agreement.name}
                subtitle={agreementTerms(agreement)}
                selected={agreement === chosen}
                onPress={() => tap(agreement.id)}
              />
            ))}
          </Group>
        )}
      </Loaded>
      <Text style={text.caption}>Без цены, по ставке договора. Отклики — в срок реакции по договору.</Text>
      <PrimaryButton
        title="Отправить"
        busy={send.busy}
        disabled={!chosen}
        onPress={() => chosen && send.run(chosen.id)}
      />
    </Screen>
  );
}

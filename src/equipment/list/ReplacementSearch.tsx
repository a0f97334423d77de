/*
 * Looks up repairs by the serial number of a unit, behind a button that opens the search. The text
 * being typed and the serial being searched are separate states: only pressing the search button
 * copies one into the other, and the query runs on the copy. The chosen history is part of the
 * query key, so switching it after a search asks again without another press.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { ReplacedUnitsView } from "@/requests/replaced/ReplacedUnitsView";
import { Choice } from "@/ui/Choice";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Field } from "@/ui/Field";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { replacedUnits } from "./listQueries";

/**
 * The literal types let the chosen value go straight into the kind state.
 */
const HISTORIES = [
  { value: "ALL", label: "Вся история" },
  { value: "REMOVED", label: "Только снятия" },
] as const;

/** Finds the repairs in which a unit was taken off a machine or put on it. */
export function ReplacementSearch({ initialSerial = "" }: { initialSerial?: string }) {
  const { text } = useTheme();
  const [isOpen, setOpen] = useState(false);
  // A given serial only fills the field on first mount; it is not searched until the button is
  // pressed.
  const [typed, setTyped] = useState(initialSerial);
  const [kind, setKind] = useState<"ALL" | "REMOVED">(initialSerial ? "REMOVED" : "ALL");
  const [serial, setSerial] = useState("");
  // Needs both an open panel and a submitted serial, so nothing is asked on mount.
  const found = useQuery({ ...replacedUnits(serial, kind), enabled: isOpen && !!serial });
  const search = () => {
    // A new serial changes the query key, and that starts the request. The comparison below still
    // sees the serial of this render, that is, the previous one, so it is true only when the same
    // text is submitted again. The length limits sit on the button, not here.
    setSerial(typed.trim());
    // A search that failed is not begun anew by the same words.
    if (typed.trim() === serial && found.isError) found.refetch();
  };
  return (
    <>
      <PrimaryButton
        secondary
        title={isOpen ? "Скрыть поиск по узлу" : "Найти замену по номеру узла"}
        onPress={() => setOpen(!isOpen)}
      />
      {isOpen && (
        <>
          <Field label="Серийный номер узла" autoCorrect={false} value={typed} onChangeText={setTyped} />
          <Choice
            filters
            spoken="Где искать узел"
            value={kind}
            options={HISTORIES}
            onChange={(history) => setKind(history)}
          />
          <PrimaryButton
            title="Найти замену"
            busy={found.isFetching}
            disabled={typed.trim().length < 2 || typed.length > 100}
            onPress={search}
          />
          <Failure of={[found]} />
          {found.data?.length === 0 && (
            <Text style={text.secondary}>В доступной истории совпадений нет.</Text>
          )}
          <Entries
            apart
            of={found.data ?? []}
            by={({ equipmentId, requestNumber }) => `${equipmentId} ${requestNumber}`}
          >
            {({ equipmentId, equipmentLabel, requestNumber, repairedAt, units }) => (
              <>
                <PrimaryButton
                  secondary
                  title={equipmentLabel}
                  onPress={() => router.push({ pathname: "/equipment/[id]", params: { id: equipmentId } })}
                />
                <Text style={text.caption}>{dots(requestNumber, formatDate(repairedAt))}</Text>
                <ReplacedUnitsView items={units} />
              </>
            )}
          </Entries>
        </>
      )}
    </>
  );
}

/*
 * Lets the user pick an engineer from the rows that engineerOptions builds, or says what to do
 * when there is nobody to pick. The choice is held by the caller: a press reports an id through
 * `choose`, and `chosenId` comes back as a prop.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import { useCan } from "@/core/session";
import type { StaffUser } from "@/model/staff/userBodies";
import { OptionRows } from "@/ui/OptionRows";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { engineerOptions } from "./assignRules";
import type { AssignSuggestion } from "./suggestions";

interface Props {
  engineers: readonly StaffUser[];
  suggestions: readonly AssignSuggestion[];
  /** Who has the request already: he can't be chosen. */
  currentId: string | undefined;
  chosenId: string;
  choose(id: string): void;
}

export function EngineerChoice({ engineers, suggestions, currentId, chosenId, choose }: Props) {
  if (engineers.length === 0) return <NoEngineers />;
  // If the chosen engineer is the current one by now, null goes in and no row counts as chosen.
  return (
    <OptionRows
      spoken="Инженер"
      items={engineerOptions(engineers, suggestions, currentId)}
      row={(option) => option}
      chosenId={chosenId === currentId ? null : chosenId}
      onPress={({ id, current }) => {
        // The current engineer keeps his row in the list, so a press on it is dropped here.
        if (!current) choose(id);
      }}
    />
  );
}

function NoEngineers() {
  const { text } = useTheme();
  const can = useCan();
  const mayAdd = can("user:manage");
  return (
    <>
      <Text style={text.secondary}>
        {mayAdd
          ? "Активных инженеров нет — добавьте инженера, и заявку можно будет назначить."
          : "Активных инженеров нет — добавить может администратор: «Профиль» → «Пользователи»."}
      </Text>
      {mayAdd && (
        <PrimaryButton secondary title="Добавить инженера" onPress={() => router.push("/staff/new")} />
      )}
    </>
  );
}

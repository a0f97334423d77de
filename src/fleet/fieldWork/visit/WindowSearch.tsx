/*
 * Searches for visit windows on a press and copies the chosen one into the proposal form. The
 * windows found become buttons; an empty answer gives a note instead, with BackupEngineers below
 * it if a backup may be chosen and the request doesn't leave its group.
 */
import { Text } from "react-native";
import { Failure } from "@/ui/Failure";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { BackupEngineers } from "./BackupEngineers";
import { type SearchProps, useOptionSearch } from "./useOptionSearch";
import { leavesGroup, offeredTexts, windowText } from "./windowRules";

/** Finds when the assigned engineer could come, or who could come instead of him. */
export function WindowSearch(props: SearchProps) {
  const { id, of: form, work } = props;
  const { text } = useTheme();
  const search = useOptionSearch(id, form);
  return (
    <>
      <PrimaryButton
        secondary
        title="Найти окно с действующими допусками"
        busy={search.busy}
        onPress={() => search.run({})}
      />
      {search.options?.length === 0 && (
        <>
          <Text style={text.caption}>На ближайшие 14 дней подходящих окон у назначенного инженера нет.</Text>
          {work.canChooseBackup && !leavesGroup(work) && <BackupEngineers {...props} />}
        </>
      )}
      <Failure of={[search]} />
      {search.options?.map((window) => (
        <PrimaryButton
          key={window.startsAt}
          secondary
          title={windowText(window)}
          onPress={() => {
            // Fills in offered along with the times. proposalBody compares it with the typed texts
            // to set checkAvailability.
            form.fill(offeredTexts(window));
            // Sets the search back to null, so the buttons go once a window is chosen.
            search.forget();
          }}
        />
      ))}
    </>
  );
}

import { Text } from "react-native";
import { Fold } from "@/ui/Fold";
import { OptionRow } from "@/ui/OptionRow";
import { spacing, useTheme } from "@/ui/theme";
import type { InvitationFilter } from "./clientQueries";
import { INVITATION_FILTERS } from "./invitationRules";

interface Props {
  chosen: InvitationFilter;
  choose(filter: InvitationFilter): void;
}

/** Narrows the register to one state of the invitation. */
export function InvitationFilters({ chosen, choose }: Props) {
  const { text } = useTheme();
  const label = INVITATION_FILTERS.find(({ value }) => value === chosen)?.label ?? "";
  return (
    <>
      <Text style={[text.caption, { marginTop: spacing.lg }]}>Состояние приглашения</Text>
      <Fold title={label}>
        {(close) =>
          INVITATION_FILTERS.map(({ value, label: title }) => (
            <OptionRow
              key={value}
              title={title}
              selected={value === chosen}
              onPress={() => {
                choose(value);
                close();
              }}
            />
          ))
        }
      </Fold>
    </>
  );
}

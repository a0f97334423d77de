/*
 * Offers the invitation states as chips under a caption; the choice is held by the parent, which
 * gets each new one through `choose`.
 */
import { Text } from "react-native";
import { Chips } from "@/ui/Chips";
import { Group } from "@/ui/Group";
import { useTheme } from "@/ui/theme";
import type { InvitationFilter } from "./clientQueries";
import { INVITATION_FILTERS } from "./invitationRules";

interface Props {
  chosen: InvitationFilter;
  choose(filter: InvitationFilter): void;
}

/**
 * Used both as the visible caption and as the label of the chips, so the two agree.
 */
const LABEL = "Состояние приглашения";

/** Narrows the register to one state of the invitation. */
export function InvitationFilters({ chosen, choose }: Props) {
  const { text } = useTheme();
  return (
    <Group gap="sm">
      <Text style={text.caption}>{LABEL}</Text>
      <Chips label={LABEL} value={chosen} options={INVITATION_FILTERS} onChange={choose} />
    </Group>
  );
}

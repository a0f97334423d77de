/*
 * Lists the rows of a commercial repair under its title, each followed by the factory's answer if
 * there is one. Without decisions, as on the page of a machine, the list falls back to an empty
 * one and the rows stand alone.
 */
import { Text } from "react-native";
import type { CommercialWarrantySnapshot } from "@/model/warranty/commercialBodies";
import type { CommercialRowDecision } from "@/model/warranty/commercialWarranty";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { useTheme } from "@/ui/theme";
import { workLines, workTitle } from "./commercialRules";

interface Props {
  work: CommercialWarrantySnapshot;
  decisions?: readonly CommercialRowDecision[];
}

/** The works and parts of a commercial repair that a claim is about. */
export function CommercialWarrantyRows({ work, decisions = [] }: Props) {
  const { text } = useTheme();
  return (
    <Group gap="sm">
      <Text style={text.label}>{workTitle(work)}</Text>
      <Lines of={workLines(work, decisions)} />
    </Group>
  );
}

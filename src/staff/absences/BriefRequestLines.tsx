/*
 * Puts a request's number and title above one line with its equipment, due time and status.
 */
import { Text } from "react-native";
import { Group } from "@/ui/Group";
import { useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";
import { type BriefRequest, briefLine } from "./reassignRules";

/** A request of an absent engineer: which one, and where it stands. */
export function BriefRequestLines({ request }: { request: BriefRequest }) {
  const { text } = useTheme();
  // Enlarged text fits fewer words on a line, so the title gets four lines instead of two before
  // it is cut.
  const isLarge = useLargeText();
  return (
    <Group>
      <Text numberOfLines={isLarge ? 4 : 2} style={text.body}>
        {`${request.number} · ${request.title}`}
      </Text>
      <Text style={text.secondary}>{briefLine(request)}</Text>
    </Group>
  );
}

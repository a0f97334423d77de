import { Text } from "react-native";
import { Group } from "@/ui/Group";
import { useTheme } from "@/ui/theme";
import { type BriefRequest, briefLine } from "./reassignRules";

/** A request of an absent engineer in two lines. */
export function BriefRequestLines({ request }: { request: BriefRequest }) {
  const { text } = useTheme();
  return (
    <Group>
      <Text numberOfLines={2} style={text.body}>
        {`${request.number} · ${request.title}`}
      </Text>
      <Text style={text.secondary}>{briefLine(request)}</Text>
    </Group>
  );
}

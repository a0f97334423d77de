import { Text } from "react-native";
import type { ClaimDetails } from "@/model/warranty/claimRecords";
import { Group } from "@/ui/Group";
import { Row } from "@/ui/Row";
import { useTheme } from "@/ui/theme";
import { claimRecipientRows } from "../claimTexts";

/** What a claim tells its recipient. */
export function ClaimRecipientDetails({ claim }: { claim: ClaimDetails }) {
  const { text } = useTheme();
  return (
    <>
      {claimRecipientRows(claim).map(([label, value]) => (
        <Row key={label} label={label} value={value} />
      ))}
      <Group>
        <Text style={text.caption}>Описание отказа</Text>
        <Text style={text.body}>{claim.description}</Text>
      </Group>
    </>
  );
}

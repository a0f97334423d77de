/*
 * Lays out the rows and the failure description of a claim for both recipient previews, the
 * service's and the fleet owner's, so that they read alike. The labels come from
 * `claimRecipientRows` and serve as React keys, so no two rows of one claim may share a label.
 */
import type { ReactNode } from "react";
import { Text } from "react-native";
import type { ClaimDetails } from "@/model/warranty/claimRecords";
import { Group } from "@/ui/Group";
import { Row } from "@/ui/Row";
import { useTheme } from "@/ui/theme";
import { claimRecipientRows } from "../claimTexts";

interface Props {
  claim: ClaimDetails;
  /** Rows that stand before its own. */
  children?: ReactNode;
}

/** What a claim tells its recipient. */
export function ClaimRecipientDetails({ claim, children }: Props) {
  const { text } = useTheme();
  return (
    <>
      <Group gap="sm">
        {children}
        {claimRecipientRows(claim).map(([label, value]) => (
          <Row key={label} label={label} value={value} />
        ))}
      </Group>
      <Group>
        <Text style={text.caption}>Описание отказа</Text>
        <Text style={text.body}>{claim.description}</Text>
      </Group>
    </>
  );
}

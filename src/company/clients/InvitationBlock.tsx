/*
 * Shows until when the present invitation holds, if there is one, and reissues it on a press,
 * passing the resulting link on to be shared. Without a link nothing is shared.
 */
import { Text } from "react-native";
import type { Client } from "@/model/company/clientBodies";
import { formatDate } from "@/model/time/dates";
import { ChangeButton } from "@/ui/ChangeButton";
import { useTheme } from "@/ui/theme";
import { changeInvitation, useShareInvitation } from "./invitation";

/** Invites a customer's company to confirm its tie. Each press makes a new link. */
export function InvitationBlock({ client: { id, priorityInviteExpiresAt: until } }: { client: Client }) {
  const { text } = useTheme();
  const share = useShareInvitation();
  // The date comes from the `client` prop, so a new one appears only after the client is read
  // again; hence the "clients" key in `refresh`.
  return (
    <>
      {!!until && <Text style={text.caption}>{`Приглашение действует до ${formatDate(until)}`}</Text>}
      <ChangeButton
        secondary
        title="Поделиться приглашением"
        send={(_, { key }) => changeInvitation(id, "reissue", key)}
        taken="onPhone"
        refresh={[["clients"]]}
        refused={["Не удалось создать приглашение", "Проверьте связь"]}
        done={(link) => link && share(link)}
      />
    </>
  );
}

/*
 * Lists the invited suppliers of a quote with the state of each invitation and a button to share
 * its link. The shared text is built on press from the quote and the full web address.
 */
import { webUrl } from "@/core/server";
import { tell } from "@/device/dialogs";
import { shareText } from "@/device/share";
import type { PartQuote } from "@/model/parts/quoteRecords";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { invitationText, inviteText } from "./quoteTexts";

/** Own suppliers, who answer on the web site by a link that the buyer can also send them himself. */
export function Invitations({ quote }: { quote: PartQuote }) {
  // The invitation holds just a path, so the server's web address is put before it. If sharing
  // fails, the rejection is caught and told to the user instead of being left unhandled.
  return (
    <Section title="Мои поставщики по ссылке">
      <Entries of={quote.invites}>
        {(invite) => (
          <>
            <Lines of={[invite.name, { text: inviteText(invite), kind: "caption" }]} />
            <PrimaryButton
              secondary
              title="Поделиться ссылкой"
              spoken={`Поделиться ссылкой: ${invite.name}`}
              onPress={() =>
                shareText(invitationText(quote, webUrl() + invite.path)).catch(() =>
                  tell("Не удалось открыть отправку ссылки"),
                )
              }
            />
          </>
        )}
      </Entries>
    </Section>
  );
}

/*
 * Folds away the history of a client's invitations and, once opened, lists each event with its
 * time and author. A failure shows the error's own message.
 */
import { useQuery } from "@tanstack/react-query";
import { PRIORITY_INVITATION_EVENT_LABELS } from "@/model/exchange/exchange";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { invitationJournal } from "./clientQueries";

/** What became of the client's invitations. */
export function InvitationJournal({ clientId }: { clientId: string }) {
  return (
    <Fold title="Журнал приглашений" openTitle="Свернуть журнал">
      <Journal clientId={clientId} />
    </Fold>
  );
}

/**
 * The query lives here and not in the outer component, so nothing is requested before the fold
 * renders its content.
 */
function Journal({ clientId }: { clientId: string }) {
  const journal = useQuery(invitationJournal(clientId));
  return (
    <Loaded
      of={journal}
      wait="Загрузка…"
      failed={({ message }) => message}
      empty="Событий приглашения пока нет"
    >
      {(events) => (
        <Lines
          of={events.map(({ event, at, author }) => ({
            text: dots(PRIORITY_INVITATION_EVENT_LABELS[event], formatDateTime(at), author),
            kind: "secondary",
          }))}
        />
      )}
    </Loaded>
  );
}

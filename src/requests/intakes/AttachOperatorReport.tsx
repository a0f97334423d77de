/*
 * Attaches a message to an open request in two steps. Closed, it shows the likely match, if there
 * is one, and a button; opened, it loads the requests to choose from, with the match chosen
 * beforehand, and posts the chosen id. Closing unmounts the options, so another choice is
 * forgotten and the next opening starts from the match again.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { dots } from "@/model/text/texts";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { type AttachOption, attachOptions, handled } from "./queries";

interface Props {
  intakeId: string;
  /** The request that the message most likely belongs to. */
  possibleMatch: AttachOption | undefined;
}

/** Adds a message to an open request of the same machine, instead of making a request of it. */
export function AttachOperatorReport({ intakeId, possibleMatch }: Props) {
  const [open, setOpen] = useState(false);
  // The query lives in Options, so a card that stays closed doesn't run it.
  if (open) return <Options intakeId={intakeId} firstId={possibleMatch?.id} close={() => setOpen(false)} />;
  return (
    <>
      <Lines
        of={[
          possibleMatch && {
            text: dots("Возможное совпадение", possibleMatch.number, possibleMatch.title),
            tone: "warn",
          },
        ]}
      />
      <PrimaryButton secondary title="Прикрепить к заявке" onPress={() => setOpen(true)} />
    </>
  );
}

interface OptionsProps {
  intakeId: string;
  firstId: string | undefined;
  close(): void;
}

function Options({ intakeId, firstId, close }: OptionsProps) {
  const options = useQuery(attachOptions(intakeId));
  // firstId is only the starting value: if it changes while the options are open, the choice stays
  // where it was.
  const [chosenId, setChosenId] = useState(firstId);
  // taken compares the intake's request with the id that was sent, so a message attached to some
  // other request doesn't pass for this one.
  const attach = useChange<string, unknown>({
    send: (requestId) => api(at("intakes", intakeId, "attach"), { method: "POST", body: { requestId } }),
    taken: (requestId) => handled(intakeId, ({ request }) => request?.id === requestId),
    refresh: [["intakes"], ["fleet"], ["requests"]],
    refused: "here",
    done: close,
  });
  // An id alone isn't enough to send. The likely match may be missing from the loaded options, or
  // they may not be there yet; chosen is then undefined and the button stays disabled.
  const chosen = options.data?.find(({ id }) => id === chosenId);
  return (
    <>
      <Loaded of={options} wait="Загрузка…" empty="По этой машине нет открытого ремонта.">
        {(requests) => (
          <>
            {requests.map(({ id, number, title }) => (
              <OptionRow
                key={id}
                selected={id === chosenId}
                title={dots(number, title)}
                onPress={() => setChosenId(id)}
              />
            ))}
            <PrimaryButton
              title="Прикрепить сообщение"
              busy={attach.busy}
              disabled={!chosen}
              onPress={() => chosen && attach.run(chosen.id)}
            />
          </>
        )}
      </Loaded>
      <PrimaryButton secondary title="Отмена" disabled={attach.busy} onPress={close} />
      <Failure of={[attach, options]} />
    </>
  );
}

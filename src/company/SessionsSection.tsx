/*
 * Lists the account's sign-ins and lets the user end one of them or all but the current one. Rows,
 * counts and buttons are derived from a single query, and both ways of ending a sign-in pass that
 * same query to the helpers that look for the result in the list.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken, vanishes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { ChangeButton } from "@/ui/ChangeButton";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { type SignedInDevice, signedInDevices } from "./queries";

const SHOWN_AT_FIRST = 3;

/** Where the account is signed in, with a way to end each sign-in but this one. */
export function SessionsSection() {
  const devices = useQuery(signedInDevices());
  // Goes one way: nothing sets it back to false, so the list stays open until the section
  // unmounts.
  const [all, setAll] = useState(false);
  return (
    <Loaded of={devices}>
      {(list) => {
        // Clamped at 0, as a short list would give a negative number. With 2 sign-ins, max(0, 2 -
        // 3) is 0 and both show; with 5 it is 2, so the slice ends at 3 and the button offers 2
        // more.
        const hidden = all ? 0 : Math.max(0, list.length - SHOWN_AT_FIRST);
        // Ending all the others is offered from two of them up, counted over the full list and not
        // just the rows shown; a single one has its own button.
        return (
          <Section title={`Устройства · ${list.length}`}>
            <Entries of={list.slice(0, list.length - hidden)}>{(device) => <Device {...device} />}</Entries>
            {hidden > 0 && (
              <PrimaryButton secondary title={`Показать все · ещё ${hidden}`} onPress={() => setAll(true)} />
            )}
            {list.filter((device) => !device.current).length > 1 && <EndOthers />}
          </Section>
        );
      }}
    </Loaded>
  );
}

function Device({ id, device, current, startedAt, lastSeenAt }: SignedInDevice) {
  return (
    <>
      <Lines
        of={[
          dots(device, current && "это устройство"),
          {
            text: `Вход ${formatDateTime(startedAt)} · активность ${formatDateTime(lastSeenAt)}`,
            kind: "caption",
          },
        ]}
      />
      {!current && (
        <ChangeButton
          secondary
          title="Выйти на этом устройстве"
          send={() => api(at("auth", "sessions", id), { method: "DELETE" })}
          taken={() => vanishes(signedInDevices(), (all) => all, id)}
        />
      )}
    </>
  );
}

/**
 * When the result is read from the list, undefined is given as long as a sign-in other than the
 * current one remains. After that the number ended is the drop in length: 4 before and 1 now give
 * 3.
 */
function EndOthers() {
  return (
    <ChangeButton
      secondary
      title="Выйти на остальных устройствах"
      ask={() => ({
        title: "Выйти на остальных устройствах?",
        text: "Здесь вход останется, на остальных устройствах нужно будет войти заново",
        yes: "Выйти",
        destructive: true,
      })}
      send={() => api<{ ended: number }>(at("auth", "sessions", "end-others"), { method: "POST", body: {} })}
      taken={() =>
        taken(signedInDevices(), (now, before) =>
          now.every(({ current }) => current)
            ? { ended: (before?.length ?? now.length) - now.length }
            : undefined,
        )
      }
      done={({ ended }) =>
        tell("Готово", ended > 0 ? `Выход выполнен на устройствах: ${ended}` : "Других устройств нет")
      }
    />
  );
}

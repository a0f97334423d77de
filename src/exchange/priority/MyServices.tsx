/*
 * Shows the customer's connections to its own services and lets it add or switch off one. Adding
 * takes two steps through one endpoint: a PREVIEW returns the service's name, and an ACCEPT of the
 * same link confirms it. `Invitation` keeps the previewed name with its token, so that a
 * confirmation applies to the link that was looked at. Both changes refresh the priority services,
 * which brings the list up to date.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears, becomes } from "@/core/taken";
import { priorityInviteToken } from "@/model/exchange/exchange";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { exchangeKeys, priorityConnections } from "../queries";

/** The services that see the company's requests first. */
export function MyServices() {
  const connections = useQuery(priorityConnections());
  // One change serves all rows: while one connection is being switched off the buttons of the
  // others are busy too, and a failure shows once below the list.
  const disable = useChange({
    send: (id: string) => api(at("priority-connections", id, "disable"), { method: "POST" }),
    // The connection has to be found in the list with `disabled` set; one that is missing from the
    // list doesn't count as switched off.
    taken: (id) => becomes(priorityConnections(), (all) => all.some((one) => one.id === id && one.disabled)),
    refresh: [exchangeKeys.priorityServices],
    refused: "here",
  });
  return (
    <Screen refresh={[connections]}>
      <Invitation />
      <Loaded of={connections} failed={({ message }) => message} retry="Повторить">
        {(all) =>
          all.map(({ id, name, disabled }) => (
            <Section key={id} title={name}>
              <Lines of={[disabled ? "Связь отключена" : "Связь подтверждена"]} />
              {!disabled && (
                <PrimaryButton
                  secondary
                  title="Отключить связь"
                  busy={disable.busy}
                  onPress={() => disable.run(id)}
                />
              )}
            </Section>
          ))
        }
      </Loaded>
      <Failure of={[disable]} />
    </Screen>
  );
}

interface Answer {
  token: string;
  action: "PREVIEW" | "ACCEPT";
}

/** Takes the link that a service has sent: first it is looked at, then confirmed. */
function Invitation() {
  const form = useForm({ link: "" });
  // The token is worked out from the typed link on each change and not stored. Without one the
  // button stays disabled.
  const token = useRule(form, ({ link }) => priorityInviteToken(link));
  // The token is kept beside the name to tell which link the preview belongs to.
  const [seen, setSeen] = useState<{ token: string; name: string } | null>(null);
  const answer = useChange({
    send: (body: Answer, { key }) =>
      api<{ name: string }>(at("priority-connections", "invite"), {
        method: "POST",
        body,
        idempotencyKey: key,
      }),
    // A preview makes no connection, so there is nothing to look for in the list. An acceptance is
    // recognised by an enabled connection with the previewed name, which is why `seen` has to stay
    // set until it is done.
    taken: ({ action }) =>
      action === "PREVIEW"
        ? "onPhone"
        : appears(
            `service ${seen?.name}`,
            priorityConnections(),
            // A connection that was switched off may come back as it was.
            (all) => all.filter(({ disabled }) => !disabled),
            ({ name }) => name === seen?.name,
          ),
    refresh: [exchangeKeys.priorityServices],
    refused: "here",
    // The token comes from the body that was sent, not from the field, which may hold another link
    // by now. After an acceptance both the preview and the link are emptied, ready for the next
    // invitation.
    done: ({ name }, { token: sent, action }) => {
      if (action === "PREVIEW") return setSeen({ token: sent, name });
      setSeen(null);
      form.fill({ link: "" });
    },
  });
  // An answer may come after the link has been changed.
  const service = seen?.token === token ? seen : null;
  return (
    <Section title="Свои сервисы">
      <FormField
        of={form}
        name="link"
        label="Ссылка приглашения"
        autoCapitalize="none"
        error={({ link }) =>
          link.trim() && !priorityInviteToken(link) ? "Вставьте всю ссылку из приглашения" : undefined
        }
        onChangeText={() => {
          // An edited link needs a new preview, so the button goes back from confirming to
          // checking, and an error about the former link goes away.
          setSeen(null);
          answer.clear();
        }}
      />
      {service && <Lines of={[`${service.name} появится в списке приоритетных сервисов.`]} />}
      <PrimaryButton
        title={service ? "Подтвердить связь" : "Проверить приглашение"}
        busy={answer.busy}
        disabled={!token}
        onPress={() => answer.run({ token, action: service ? "ACCEPT" : "PREVIEW" })}
      />
      <Failure of={[answer]} />
    </Section>
  );
}

/*
 * Shows a banner about the pass that a guarded site requires and, for a user with `pass:read`, a
 * form that orders the pass request as text or as a PDF. `passNotice` decides whether there is a
 * banner at all, what it says and how urgent it looks. The form keeps the chosen people and builds
 * the order, while the section keeps the issue time to show. Both buttons send through the
 * section's `attempt`, which holds that time still until an order has brought something.
 */
import { useQuery } from "@tanstack/react-query";
import { useNavigation } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import type { PassPerson } from "@/company/pass/passRecords";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { useCan } from "@/core/session";
import { shareText } from "@/device/share";
import { sharePassPdf } from "@/media/documents";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { Banner } from "@/ui/Banner";
import { ChangeButton } from "@/ui/ChangeButton";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { MANY_OPTIONS, ScrollWindow } from "@/ui/ScrollWindow";
import { SideBySide } from "@/ui/SideBySide";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useChosenInSight } from "@/ui/useChosenInSight";
import { passNotice, personNote, visitDay } from "./passNotice";

/**
 * The key lies outside "requests", the prefix that both order buttons refresh.
 */
const passPeople = () => read<PassPerson[]>(["pass-data", "people"], at("pass-data"));

/** Reminds of the pass that a guarded site asks for, and has the request for it written. */
export function PassSection({ request }: { request: RequestDetail }) {
  const { text } = useTheme();
  const mayApply = useCan()("pass:read");
  // Nothing here sets it back to false, so the form stays open after an order and the other format
  // can be ordered too.
  const [open, setOpen] = useState(false);
  // When its answer is lost, the server has noted a pass request that nobody has got: what stood before the press stays.
  const [before, setBefore] = useState<Pick<RequestDetail, "passIssuedAt"> | null>(null);
  // Spreading null adds nothing. When `before` is set it overrides `passIssuedAt` alone, and the
  // other fields stay current.
  const shown = { ...request, ...before };
  const notice = passNotice(shown, mayApply);
  // Has to stay below the hooks, which must run in the same order on each render.
  if (!notice) return null;
  const { urgent } = notice;
  const contact = request.site.pass?.contact;
  return (
    <Banner
      tinted
      tone={urgent ? "warn" : "plain"}
      title="Режимный объект — нужен пропуск"
      body={notice.text}
    >
      <Group gap="lg">
        {mayApply && contact && <Text style={text.body}>{`Кому: ${contact}`}</Text>}
        {mayApply && !open && (
          <PrimaryButton secondary={!urgent} title="Заявка на пропуск" onPress={() => setOpen(true)} />
        )}
        {mayApply && open && (
          <PassForm
            request={request}
            attempt={async (order) => {
              // Taken from `shown`, not from `request`. Say the time was null and the first answer
              // got lost: a refresh may bring the server's time into `request`, but a second press
              // still saves null, so the banner goes on asking for the pass.
              setBefore({ passIssuedAt: shown.passIssuedAt });
              // If the order rejects, the lines after this are skipped and the saved time stays in
              // force; an empty result keeps it too. The error passes on to the button.
              const made = await order;
              if (made) setBefore(null);
              return made;
            }}
          />
        )}
      </Group>
    </Banner>
  );
}

interface FormProps {
  request: RequestDetail;
  /** Follows an order until it has brought a text or a file, or nothing. */
  attempt<Made>(order: Promise<Made>): Promise<Made>;
}

function PassForm({ request: { id, number, assignedTo, plannedAt }, attempt }: FormProps) {
  const { text } = useTheme();
  const navigation = useNavigation();
  const people = useQuery(passPeople());
  // Whoever has the request starts out chosen. This is only the initial value, so a later
  // reassignment doesn't alter the choice while the form is mounted.
  const [userIds, setUserIds] = useState<string[]>(assignedTo ? [assignedTo.id] : []);
  const toggle = (person: string) =>
    setUserIds(
      userIds.includes(person) ? userIds.filter((chosen) => chosen !== person) : [...userIds, person],
    );
  // Called when a button is pressed, so "today" is the day of the press. The pass covers one day:
  // a visit planned for the 27th gives 27th to 27th, and one whose day has passed gives today
  // twice.
  const order = () => {
    const day = visitDay(plannedAt, new Date());
    return { userIds, from: day, to: day };
  };
  return (
    <>
      <Text style={text.label}>Кто едет</Text>
      <Loaded of={people} wait={<Spinner />} failed={({ message }) => message} retry="Повторить">
        {(all) => <People all={all} assignedId={assignedTo?.id} chosen={userIds} toggle={toggle} />}
      </Loaded>
      <SideBySide>
        <ChangeButton
          title="Текстом"
          disabled={userIds.length === 0}
          send={() =>
            attempt(
              api<{ text: string }>(at("requests", id, "pass-request"), {
                method: "POST",
                body: { ...order(), format: "text" },
              }),
            )
          }
          taken="onPhone"
          refresh={[["requests"]]}
          refused={NOT_MADE}
          done={(made) => {
            // The answer may come after the user has moved on, and the share sheet shouldn't open
            // over another screen. A failed share is ignored, as the order itself has already
            // succeeded.
            if (navigation.isFocused()) shareText(made.text).catch(() => {});
          }}
        />
        <ChangeButton
          secondary
          title="PDF"
          disabled={userIds.length === 0}
          send={() => attempt(sharePassPdf(id, number, { ...order(), vehicle: true }))}
          taken="onPhone"
          refresh={[["requests"]]}
          refused={NOT_MADE}
        />
      </SideBySide>
      <Text style={text.caption}>
        Дата визита — плановый срок заявки (или сегодня); другие даты — в веб-кабинете
      </Text>
    </>
  );
}

interface PeopleProps {
  all: readonly PassPerson[];
  /**
   * Undefined when nobody has the request; then no row gets the ref.
   */
  assignedId: string | undefined;
  chosen: readonly string[];
  toggle(person: string): void;
}

/** Of a large company they stand in a window, which opens at who has the request. */
function People({ all, assignedId, chosen, toggle }: PeopleProps) {
  // Operators are left out before counting, so they don't push the list over the window's
  // threshold.
  const people = all.filter(({ role }) => role !== "OPERATOR");
  const { list, chosenRow } = useChosenInSight(assignedId, people);
  const rows = (
    <Group gap="sm">
      {people.map((person) => (
        <OptionRow
          key={person.userId}
          ref={person.userId === assignedId ? chosenRow : undefined}
          many
          title={person.fullName}
          subtitle={personNote(person)}
          selected={chosen.includes(person.userId)}
          onPress={() => toggle(person.userId)}
        />
      ))}
    </Group>
  );
  // Exactly `MANY_OPTIONS` people still stand as plain rows; one more puts them in the window, the
  // only place where the `list` ref is attached.
  return people.length > MANY_OPTIONS ? <ScrollWindow ref={list}>{rows}</ScrollWindow> : rows;
}

/**
 * May stand below the components because they read it on rendering, after the module has been
 * evaluated.
 */
const NOT_MADE = ["Заявка на пропуск не сформирована", "Проверьте связь"] as const;

/*
 * Shows the form that starts a shift on the machine from useMachineParams. The site begins as the
 * one last used on that machine and the counter reading as the highest one the phone knows; the
 * user can change both. On submit the typed text is parsed into a NewShift, and startShift queues
 * it on the phone, so the start does not wait for the server. The helpers below judge the reading
 * and offer the sites.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { StyleSheet, Text } from "react-native";
import { activeSites } from "@/company/activeSites";
import { useSession } from "@/core/session";
import { PickedPhotos } from "@/media/PickedPhotos";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import { formatNumber } from "@/model/text/numbers";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { waitingHours } from "../shiftMarks";
import { shiftOutbox } from "../shiftOutbox";
import { readEngineHours, readingError, startHoursWarning } from "../shiftReadings";
import { useMachineParams } from "../useMachineParams";
import { lastSite } from "./lastSites";
import { type NewShift, startShift } from "./startShift";

/**
 * The name travels with the id because the phone itself shows it with the shift; only the id is
 * sent to the server.
 */
interface Site {
  id: string;
  name: string;
}

/** Starts a shift on a machine, also without a network. */
export function ShiftStartScreen() {
  const { text } = useTheme();
  const userId = useSession().user?.id;
  const { equipmentId, title, current = "", permit } = useMachineParams();
  const leave = useLeave();
  // The card does not know yet what waits to be sent.
  const [lastHours] = useState(() =>
    Math.max(Number(current), waitingHours(shiftOutbox.pending(), equipmentId)),
  );
  // With 1200 on the card and a waiting end mark of 1208 for this machine, the field begins with
  // "1208". When nothing above zero is known, it keeps the card's text as it came, which may be
  // empty.
  const form = useForm({ hours: lastHours ? String(lastHours) : current });
  const [photos, setPhotos] = useState<PickedPhoto[]>([]);
  const { site, remembered, choose } = useChosenSite(equipmentId);
  const start = useChange({
    send: async (shift: NewShift) => userId && startShift(userId, shift),
    taken: "onPhone",
    refused: ["Смена не начата", "Повторите"],
    // By now startShift has its own copy of the photo, so the temporary file is no longer needed.
    done: (_, { photo }) => {
      void removeTemporary(photo?.uri);
      leave();
    },
  });
  return (
    <FormScreen
      of={form}
      body={({ hours }) => {
        // A reading that can't be parsed gives null in place of a shift. A missing site or photo
        // does not hold the start back.
        const hoursStart = readEngineHours(hours);
        return hoursStart === null
          ? null
          : { equipmentId, machine: title, site, hoursStart, photo: photos[0] };
      }}
      change={start}
      save="Начать смену"
    >
      <Lines
        of={[
          { text: title, kind: "heading" },
          permit && {
            text: `${permit}. Смену начать можно — механик получит уведомление; на проверке спросят удостоверение.`,
            kind: "secondary",
            tone: "warn",
          },
        ]}
      />
      <Group gap="sm">
        <Text style={text.secondary}>Объект</Text>
        <SiteChoice chosen={site} remembered={remembered} choose={choose} />
      </Group>
      <FormField
        of={form}
        name="hours"
        label="Моточасы на начало смены"
        keyboardType="number-pad"
        selectTextOnFocus
        placeholder={current && `в карточке — ${current}`}
        error={({ hours }) => readingError(hours)}
        warning={({ hours }) => readingWarning(Number(current), lastHours, hours)}
        style={styles.reading}
      />
      <PickedPhotos photos={photos} onChange={setPhotos} limit={1} label="Фото счётчика" />
      <Text style={text.caption}>
        Нет связи — смена всё равно начнётся: отметки уйдут сами, когда появится сеть.
      </Text>
    </FormScreen>
  );
}

/**
 * Compares the typed reading with the card and with the last one known to the phone. With 1200 on
 * the card and 1208 waiting, 1190 gets the card's warning at once, while 1204 goes on to the two
 * comparisons below. There both must object before anything is shown, and the text is the one
 * about the card.
 */
function readingWarning(cardHours: number, lastHours: number, typed: string): string | undefined {
  const hours = readEngineHours(typed);
  // No warning for text that is no reading: the field's error comes from readingError.
  if (hours === null) return undefined;
  if (hours < cardHours) return `Меньше, чем в карточке (${formatNumber(cardHours)}) — проверьте счётчик`;
  // What a waiting shift has added is no riddle.
  return (startHoursWarning(lastHours, hours) && startHoursWarning(cardHours, hours)) ?? undefined;
}

/** The site of the last shift on this machine, until the user has chosen another one. */
function useChosenSite(equipmentId: string | undefined) {
  const [remembered, setRemembered] = useState<Site | null>(null);
  // Three states: undefined until the user has tapped a row, null for a shift without a site, else
  // the tapped site.
  const [chosen, choose] = useState<Site | null>();
  useEffect(() => {
    // The file is read after the first render, so the remembered site may arrive late. It can't
    // override a tap made meanwhile, as the two are kept apart. No catch is needed, since lastSite
    // turns a failed read into null.
    if (equipmentId) void lastSite(equipmentId).then(setRemembered);
  }, [equipmentId]);
  // Compared with undefined on purpose: with ?? a chosen "Без объекта" would fall back to the
  // remembered site.
  return { site: chosen === undefined ? remembered : chosen, remembered, choose };
}

interface ChoiceProps {
  chosen: Site | null;
  remembered: Site | null;
  choose(site: Site | null): void;
}

/**
 * The rows stand outside Loaded, which shows just the waiting and the failure. So a start without
 * a site, or on the remembered one, stays possible when the list can't be loaded.
 */
function SiteChoice({ chosen, remembered, choose }: ChoiceProps) {
  const query = useQuery(activeSites());
  const sites = query.data?.filter(({ isActive }) => isActive) ?? [];
  // Keeps the remembered site from appearing twice. It gets a row of its own while the list is
  // absent, and also when the site is no longer among the active ones.
  const isListed = sites.some(({ id }) => id === remembered?.id);
  return (
    <>
      <Loaded
        of={query}
        wait={<Spinner />}
        missing="Список объектов не загрузился — начните без объекта, диспетчер парка поправит в рапорте"
      >
        {() => null}
      </Loaded>
      <OptionRow title="Без объекта" selected={!chosen} onPress={() => choose(null)} />
      {remembered && !isListed && (
        <OptionRow
          title={remembered.name}
          subtitle="объект прошлой смены"
          selected={chosen?.id === remembered.id}
          onPress={() => choose(remembered)}
        />
      )}
      {sites.map(({ id, name }) => (
        <OptionRow key={id} title={name} selected={chosen?.id === id} onPress={() => choose({ id, name })} />
      ))}
    </>
  );
}

const styles = StyleSheet.create({ reading: { textAlign: "right" } });

/*
 * Three sections of the card about the work itself: photos of the machine on arrival, photos of
 * the works and the engineer's report. Each takes the card's view and settles from it what may be
 * edited or how it is titled; storing photos is left to the grids.
 */
import { Text } from "react-native";
import { useCan } from "@/core/session";
import { ARRIVAL_SIDES } from "@/model/requests/requestPhotos";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { PhotoGrid } from "../photos/PhotoGrid";
import { RequiredPhotos } from "../photos/RequiredPhotos";
import type { CardView } from "./cardView";

/** The machine as it was found. */
export function ArrivalSection({ request, isOnSite, missingSides }: CardView) {
  // The warning and the editing share isOnSite, so the user is asked for missing sides only while
  // he can add them here.
  const { colors, text } = useTheme();
  return (
    <Section title="До начала работ">
      {isOnSite && missingSides.length > 0 && (
        <Text style={[text.secondary, { color: colors.warn }]}>
          Снимите машину с четырёх сторон — без этих фото работы не сдать.
        </Text>
      )}
      <RequiredPhotos
        requestId={request.id}
        kinds={ARRIVAL_SIDES}
        photos={request.photos}
        arrivedAt={request.arrivedAt}
        editable={isOnSite}
      />
    </Section>
  );
}

/**
 * Without the permission, or in another status, the photos stay visible but cannot be edited.
 */
export function WorkPhotos({ request: { id, status }, workPhotos }: CardView) {
  const mayAdd = useCan()("request:photo");
  return (
    <Section title="Фотографии работ">
      <PhotoGrid
        requestId={id}
        photos={workPhotos}
        editable={mayAdd && (status === "IN_PROGRESS" || status === "ON_OBJECT")}
      />
    </Section>
  );
}

/**
 * Draws the report without testing for an empty one, so whoever shows this section has to make
 * sure that there is a report.
 */
export function ReportSection({ request, isAssignee }: CardView) {
  const { text } = useTheme();
  return (
    <Section title={isAssignee ? "Ваш отчёт" : "Отчёт инженера"}>
      <Text style={text.body}>{request.engineerReport}</Text>
    </Section>
  );
}

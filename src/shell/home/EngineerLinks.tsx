/*
 * Offers an engineer two buttons made from his list of requests: a map route through today's sites
 * and a calendar file of the week's visits. Each stays away when there is nothing to open or
 * share.
 */
import { useQueries } from "@tanstack/react-query";
import { tell } from "@/device/dialogs";
import type { RequestListItem } from "@/model/requests/requestList";
import { recentRequestDetail } from "@/requests/queries";
import { openRoute } from "@/staff/openRoute";
import { dayRouteUrl } from "@/staff/routeLinks";
import { shareWeekCalendar } from "@/staff/shareWeekCalendar";
import { weekVisits } from "@/staff/weekCalendar";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { todaysRequests } from "./homeRows";

interface Props {
  items: readonly RequestListItem[];
  openedAt: Date;
}

/** A route through the sites of the day; their addresses stand only in the requests' cards. */
export function DayRoute({ items, openedAt }: Props) {
  const today = todaysRequests(items, openedAt);
  const url = useQueries({
    queries: today.map(({ id }) => recentRequestDetail(id)),
    // All or nothing: with 3 requests today and 2 cards loaded, 2 is not 3 and the result is null,
    // so no route silently leaves out a site. With none today, 0 equals 0 and dayRouteUrl decides
    // on an empty list.
    combine: (answers) => {
      const sites = answers.flatMap(({ data }) => (data ? [data.site] : []));
      return sites.length === today.length ? dayRouteUrl(sites) : null;
    },
  });
  if (!url) return null;
  return (
    <PrimaryButton
      secondary
      title={`Маршрут на сегодня · ${today.length} · Яндекс Карты`}
      spoken="Маршрут по всем объектам на сегодня"
      onPress={() => openRoute(url)}
    />
  );
}

export function WeekCalendar({ items, openedAt }: Props) {
  const visits = weekVisits(items, openedAt);
  if (visits.length === 0) return null;
  return (
    <PrimaryButton
      secondary
      title={`В календарь · ${visits.length} на неделе`}
      onPress={() =>
        shareWeekCalendar(visits).catch(() => tell("Не получилось", "Файл календаря не сохранился"))
      }
    />
  );
}

/*
 * Draws a link button that opens the route to the site. When routeUrl gives nothing for the site
 * the button is left out, so it cannot be pressed without a target.
 */
import type { RequestDetail } from "@/model/requests/requestDetail";
import { openRoute } from "@/staff/openRoute";
import { routeUrl } from "@/staff/routeLinks";
import { PrimaryButton } from "@/ui/PrimaryButton";

export function RouteButton({ site }: { site: RequestDetail["site"] }) {
  const url = routeUrl(site);
  if (!url) return null;
  return (
    <PrimaryButton
      secondary
      role="link"
      title="Маршрут · Яндекс Карты"
      spoken={`Маршрут до объекта ${site.name}`}
      onPress={() => openRoute(url)}
    />
  );
}

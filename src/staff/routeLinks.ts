/** The most stops that a day's route takes. */
export const ROUTE_MAX_STOPS = 8;

const ROUTE_ADDRESS = "https://yandex.ru/maps/";

interface RouteSite {
  name: string;
  address?: string | null;
}

function stopText({ name, address }: RouteSite): string {
  return address?.trim() || name.trim();
}

/** A route by car from where the user is, which the empty first stop stands for. */
function routeThrough(stops: string[]): string {
  return `${ROUTE_ADDRESS}?rtext=~${stops.map(encodeURIComponent).join("~")}&rtt=auto`;
}

export function routeUrl(site: RouteSite): string | null {
  const stop = stopText(site);
  return stop ? routeThrough([stop]) : null;
}

/** The route through a day's sites; none when there are not two places to visit. */
export function dayRouteUrl(sites: readonly RouteSite[]): string | null {
  const stops = sites
    .map(stopText)
    .filter(Boolean)
    .filter((stop, index, all) => stop !== all[index - 1]);
  return new Set(stops).size < 2 ? null : routeThrough(stops.slice(0, ROUTE_MAX_STOPS));
}

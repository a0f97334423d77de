import type { WorkType } from "@/model/templates/templates";
import { workTypeFits } from "@/model/templates/workTypes";

const SHORTEST_SEARCH = 2;
const PARTS_SHOWN = 20;
const WORKS_SHOWN = 30;

export const isSearchable = (text: string): boolean => text.trim().length >= SHORTEST_SEARCH;

/** What the company no longer uses is not offered. */
export const isOffered = ({ isActive }: { isActive?: boolean }): boolean => isActive !== false;

/** The first parts whose name or article has the typed text in it. */
export function searchParts<P extends { name: string; article: string; isActive?: boolean }>(
  parts: readonly P[],
  query: string,
): P[] {
  if (!isSearchable(query)) return [];
  const text = query.trim().toLowerCase();
  const found: P[] = [];
  for (const part of parts.filter(isOffered)) {
    if (!part.name.toLowerCase().includes(text) && !part.article.toLowerCase().includes(text)) continue;
    if (found.push(part) === PARTS_SHOWN) break;
  }
  return found;
}

/** The works that can be picked for a machine, those made for its model first. */
export function searchWorks<W extends Pick<WorkType, "name" | "models" | "isActive">>(
  works: readonly W[],
  query: string,
  machine: string,
): W[] {
  const text = query.trim().toLowerCase();
  const fitting = works.filter(
    ({ name, models, isActive }) =>
      isActive && name.toLowerCase().includes(text) && workTypeFits(models, machine),
  );
  return [
    ...fitting.filter(({ models }) => models.length > 0),
    ...fitting.filter(({ models }) => models.length === 0),
  ].slice(0, WORKS_SHOWN);
}

/** What works of this type take on average, when it is not what their norm says. */
export function usualHours({ hours, factHours }: Pick<WorkType, "hours" | "factHours">): number | null {
  // Compared in hundredths: 2.1 - 2 is a little less than 0.1.
  const differs = factHours != null && Math.round(Math.abs(factHours - hours) * 100) >= 10;
  return differs ? factHours : null;
}

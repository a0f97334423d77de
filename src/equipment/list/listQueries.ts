import { infiniteQueryOptions } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { ShownUnit } from "@/requests/replaced/ReplacedUnitsView";
import type { EquipmentPage } from "../queries";

const EQUIPMENT_PAGE_SIZE = 50;

export interface EquipmentFilters {
  search: string;
  branchName: string;
  warranty: string;
}

export const equipmentBranches = () => read<string[]>(["equipment", "branches"], at("equipment", "branches"));

/** The number of the page after the last one, or nothing when that was the end. */
export const nextEquipmentPage = ({ total }: EquipmentPage, page: number) =>
  page * EQUIPMENT_PAGE_SIZE < total ? page + 1 : undefined;

/** The company's active machines, page by page. */
export const equipmentList = ({ search, branchName, warranty }: EquipmentFilters) =>
  infiniteQueryOptions({
    queryKey: ["equipment", "mobile-list", search, branchName, warranty],
    queryFn: ({ pageParam: page }) =>
      api<EquipmentPage>(at("equipment"), {
        query: { search, branchName, warranty, isActive: "true", page, pageSize: EQUIPMENT_PAGE_SIZE },
      }),
    initialPageParam: 1,
    getNextPageParam: (last, _pages, page) => nextEquipmentPage(last, page),
  });

/** A repair in which a unit was taken off a machine or put on it. */
export interface ReplacementMatch {
  equipmentId: string;
  equipmentLabel: string;
  requestNumber: string;
  repairedAt: string;
  units: ShownUnit[];
}

export const replacedUnits = (serial: string, kind: "ALL" | "REMOVED") =>
  read<ReplacementMatch[]>(["replaced-units", serial, kind], at("equipment", "replaced-units"), {
    query: { serial, kind: kind === "REMOVED" ? kind : undefined },
  });

/** The warranty on the work or on the parts of one repair. */
export interface RepairWarrantyEntry {
  requestId: string;
  number: string;
  title: string;
  kind: string;
  /** The last day, YYYY-MM-DD. */
  dueOn: string;
  machine: string;
  branchName: string | null;
  equipmentId: string;
  /** Set when the repair has an act. */
  act: unknown;
  canLink: boolean;
}

interface WarrantyFilters {
  search: string;
  branchName: string;
  days: string;
}

export const repairWarranties = ({ search, branchName, days }: WarrantyFilters, page: number) =>
  read<{ items: RepairWarrantyEntry[]; hasMore: boolean }>(
    ["equipment", "repair-warranties", search, branchName, days, page],
    at("equipment", "repair-warranties"),
    { query: { search, branchName, days, page } },
  );

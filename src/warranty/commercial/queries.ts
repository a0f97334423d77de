import { at } from "@/core/at";
import { read } from "@/core/read";
import type {
  CommercialAttentionItem,
  CommercialMatchData,
  CommercialWarrantyData,
  CommercialWarrantyFieldData,
  EquipmentCommercialClaim,
  FactoryMatchReviewItem,
} from "@/model/warranty/commercialRecords";
import { touchedByClaim } from "../queries";

/** What the engineers of a phone can mark on a request. */
export const commercialWarrantyFields = (requestId: string) => [
  "requests",
  "detail",
  requestId,
  "commercial-warranty-field",
];

/** What an engineer can mark. It is read with the card, so that the form opens without a network. */
export const commercialWarrantyField = (requestId: string, userId: string) =>
  read<CommercialWarrantyFieldData>(
    [...commercialWarrantyFields(requestId), userId],
    at("requests", requestId, "commercial-warranty", "field"),
  );

/** The warranty part of a commercial request, for the service. Once the claim is sent, the factory decides on it. */
export const commercialWarranty = (requestId: string) =>
  read<CommercialWarrantyData>(
    ["commercial-warranty", requestId],
    at("requests", requestId, "commercial-warranty"),
    { refetchInterval: ({ state }) => (state.data?.claim?.sentAt ? 30_000 : false) },
  );

/** What a change of a commercial request's claim touches. */
export const touchedByCommercialClaim = (requestId: string) => [
  commercialWarranty(requestId).queryKey,
  ...touchedByClaim(requestId),
];

/** Requests of the service whose machine can't be found at a factory. */
export const commercialAttention = () =>
  read<CommercialAttentionItem[]>(
    ["commercial-warranty", "attention"],
    at("commercial-warranty", "attention"),
  );

/** One of them, with all that finding its machine takes. */
export const commercialMatch = (requestId: string) =>
  read<CommercialMatchData>(
    ["commercial-warranty", "match", requestId],
    at("commercial-warranty", "attention", requestId),
  );

/** The machines that services ask a factory about. */
export const factoryMatchReviews = () =>
  read<FactoryMatchReviewItem[]>(
    ["commercial-warranty", "factory-reviews"],
    at("commercial-warranty", "factory-reviews"),
  );

/** What services have claimed of a factory's machine after commercial repairs. */
export const equipmentCommercialClaims = (equipmentId: string) =>
  read<EquipmentCommercialClaim[]>(
    ["equipment", equipmentId, "commercial-warranty"],
    at("equipment", equipmentId, "commercial-warranty-claims"),
    { refetchInterval: 30_000 },
  );

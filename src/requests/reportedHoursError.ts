import { engineHoursError } from "@/equipment/engineHoursError";

/** Of the engine hours that the customer names. */
export const reportedHoursError = ({ reportedEngineHours }: { reportedEngineHours: string }) =>
  engineHoursError({ engineHours: reportedEngineHours });

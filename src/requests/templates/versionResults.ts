interface NumberedRequest {
  id: string;
  number: string;
}

interface VersionResult {
  /** None for repairs that kept no copy of the template. */
  version: number | null;
  completed: number;
  averageHours: number | null;
  /** Control measurements taken. */
  measured: number;
  /** Works returned because of a step. */
  returns: { step: string; count: number; requests: NumberedRequest[] }[];
  requests: NumberedRequest[];
}

export interface TemplateVersionResults {
  /** The period that the figures cover. */
  days: number;
  /** Only the last 500 requests were counted. */
  truncated: boolean;
  versions: VersionResult[];
}

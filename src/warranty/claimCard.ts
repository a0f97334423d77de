/** The request's card, at its claim to the maker. */
export const claimCard = (requestId: string) =>
  ({ pathname: "/request/[id]", params: { id: requestId, approval: "CLAIM" } }) as const;

/** Machines and events without a branch. */
const NO_BRANCH = "Без филиала";

export const branchLabel = (branchName: string | null | undefined): string => branchName || NO_BRANCH;

/** What filters compare branches by: their names in whatever case. Without a key a filter lets all branches pass. */
export const branchKey = (branchName: string | null | undefined): string =>
  branchName ? `branch:${branchName.toLowerCase()}` : "none";

/** The branch to ask the server for: none leaves the choice to it, the empty text means machines without a branch. */
export type AskedBranch = string | null;

/** As a list of one also the empty text goes out. */
export const branchQuery = (branch: AskedBranch) => ({ branch: branch === null ? undefined : [branch] });

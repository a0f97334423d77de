/** Who covers which branch, as far as it concerns the user. */
export interface FleetDispatcherCoverList {
  /** He names and calls off the covers of others. */
  canManage: boolean;
  homeBranch: string | null;
  items: FleetDispatcherCover[];
  dispatchers: { id: string; fullName: string; fleetBranchName: string | null }[];
  /** Those that can be covered. */
  branches: string[];
}

export interface FleetDispatcherCover {
  id: string;
  branchName: string;
  dispatcher: string;
  startsAt: string;
  endsAt: string;
  /** In force now. */
  active: boolean;
  /** The dispatcher has switched to it. */
  selected: boolean;
}

// The labels that a visit to the marketing site may carry from the address it landed on.

export const SITE_SOURCE_RE = /^[a-z0-9_-]{1,40}$/;
export const SITE_CAMPAIGN_RE = /^[a-z0-9_.-]{1,60}$/;

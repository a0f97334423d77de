// Browsers bring their own `crypto.randomUUID`.
export {};

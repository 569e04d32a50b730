/** Kinds of on-board diagnostics; GRAPH is live data. */
export const diagnosticTypes = ['SNAPSHOT', 'FREEZE', 'DTC', 'SMOG_CHECK', 'GRAPH'] as const;
export type DiagnosticType = (typeof diagnosticTypes)[number];

/** A record not stored yet: the server gives it an id and fills in what is left out. */
export type Draft<T extends { id?: unknown }> = Partial<Omit<T, 'id'>> & { id?: null };

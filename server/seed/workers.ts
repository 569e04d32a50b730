import type { Worker } from '#model/worker';

type Person = Pick<Worker, 'nameFirst' | 'nameLast' | 'phone' | 'role'>;

export const workers: Person[] = [
  { nameFirst: 'Grace', nameLast: 'Holloway', phone: '19165550101', role: 'ADMIN' },
  { nameFirst: 'Marcus', nameLast: 'Bell', phone: '19165550102', role: 'MANAGER' },
  { nameFirst: 'Dan', nameLast: 'Wu', phone: '19165550103', role: 'TECHNICIAN' },
  { nameFirst: 'Ana', nameLast: 'Ruiz', phone: '19165550104', role: 'TECHNICIAN' },
  { nameFirst: 'Sam', nameLast: 'Okoye', phone: '19165550105', role: 'TECHNICIAN' },
  { nameFirst: 'Priya', nameLast: 'Nair', phone: '19165550106', role: 'TECHNICIAN' },
];

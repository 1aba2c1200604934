import type { Route } from '../http/route';

export const functionRoutes: readonly Route[] = [];

import type { Route } from '../http/route';

export const documentRoutes: readonly Route[] = [];

// The types of server functions come from files that import these modules. The app itself never loads them.
declare module 'node:buffer';
declare module 'node:crypto';

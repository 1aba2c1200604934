export declare const hostedHeaders: Readonly<Record<string, string>>;
export declare const localHeaders: Readonly<Record<string, string>>;

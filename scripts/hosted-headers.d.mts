type Headers = Readonly<Record<string, string>>;
export declare const hostedHeaders: (page?: string) => Headers;
export declare const localHeaders: (page?: string) => Headers;

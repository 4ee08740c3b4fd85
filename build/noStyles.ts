// Replaces the styles of Vant's components in unit tests, which neither need nor can load them.
export {}

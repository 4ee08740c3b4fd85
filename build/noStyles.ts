// Stands in for the styles of Vant's components, which unit tests neither need nor can load.
export {}

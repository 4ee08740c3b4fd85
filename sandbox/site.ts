/** Where this process is reached; set once the port is known. */
export const site = {
  host: '',
  get origin(): string {
    return `http://${site.host}`
  },
}

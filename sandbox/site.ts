/** Address of the local servers. `host` is set once the port is known. */
export const site = {
  host: '',
  get origin(): string {
    return `http://${site.host}`
  },
}

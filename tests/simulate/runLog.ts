import type { Clock } from './clock'
import type { Finding } from './rules'

/** The events of a run, and the faults that were found in it. */
export class RunLog {
  readonly findings: Finding[] = []
  private readonly events: string[] = []
  private readonly start: number

  constructor(
    private readonly clock: Clock,
    /** Called with each new entry. */
    private readonly print: (what: string) => void = () => {},
  ) {
    this.start = clock.now
  }

  readonly note = (what: string) => {
    const event = `${((this.clock.now - this.start) / 1000).toFixed(1)} ${what}`
    this.events.push(event)
    this.print(event)
  }

  /** Reports only the first violation of each rule: others are mostly consequences of it. */
  readonly report = (rule: string, detail: string) => {
    if (this.findings.some((finding) => finding.rule === rule)) return
    this.findings.push({ rule, detail, events: this.events.slice(-25) })
    this.print(`!!! ${rule}: ${detail}`)
  }

  readonly reportError = (text: string) =>
    this.report(`error: ${text.split('\n')[0].slice(0, 80)}`, text)
}

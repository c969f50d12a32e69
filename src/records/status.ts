/** The status of the network's servers, by name. */
export interface PlatformStatus {
  error: boolean
  warning: boolean
  info: Record<string, ServerStatus>
}

export interface ServerStatus {
  warning: boolean
  warningtext?: string
  error: boolean
  errortext?: string
}

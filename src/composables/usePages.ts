import { useRouter } from 'vue-router'

/** Whether the app has a page at an address. What leads to a page that is still to come is left out. */
export function usePages() {
  const router = useRouter()
  const exists = (address: string) =>
    !router.resolve(address).matched.some(({ path }) => path.includes('(.*)'))
  return { exists }
}

import { isVNode, type EffectScope, type VNode } from 'vue'

/** Stops or continues all that the components below a node watch and draw. */
export function pauseComponents(node: VNode, pause: boolean) {
  const { component, children } = node
  if (component) {
    const { scope } = component as typeof component & { scope: EffectScope }
    if (pause) scope.pause()
    else scope.resume()
    pauseComponents(component.subTree, pause)
  } else if (Array.isArray(children)) {
    for (const child of children) if (isVNode(child)) pauseComponents(child, pause)
  }
}

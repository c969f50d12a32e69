/** Lets a mouse drag a dialog by its title, to see what lies below: `<span v-on="movable">`. */
export function useMovable() {
  let [x, y] = [0, 0]

  return {
    pointerdown(event: PointerEvent) {
      const title = event.currentTarget as HTMLElement
      if (event.pointerType !== 'touch') title.setPointerCapture(event.pointerId)
    },
    pointermove(event: PointerEvent) {
      const title = event.currentTarget as HTMLElement
      if (!title.hasPointerCapture(event.pointerId)) return
      x += event.movementX
      y += event.movementY
      title.closest<HTMLElement>('.modal-content')!.style.translate = `${x}px ${y}px`
    },
  }
}

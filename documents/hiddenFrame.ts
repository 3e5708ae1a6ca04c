/** A page of its own within the page, for what nobody is to see. It has to be laid out, so it may not be `display: none`. */
export function hiddenFrame(address?: string): HTMLIFrameElement {
  const frame = document.createElement('iframe')
  frame.style.cssText = 'position:fixed;right:0;bottom:0;width:0;height:0;border:0;visibility:hidden'
  frame.tabIndex = -1
  if (address) frame.src = address
  return document.body.appendChild(frame)
}

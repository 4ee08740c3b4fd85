// Runs before the app, also in browsers that are too old for the app: use only ES5 here.

// All rooms need these CSS features.
if (
  !window.CSS ||
  !CSS.supports('width', '1cqh') ||
  !CSS.supports('color', 'color-mix(in srgb, red, red)')
) {
  document.write(
    '<body style="background: #1b1230; color: #f3c969">' +
      '<p style="margin: 40vh 32px; font: 18px/1.6 system-ui; text-align: center">' +
      '手机系统或浏览器版本过低，请升级后再打开（iPhone 需要 iOS 16.4 或更高版本）。</p>'
  )
  window.stop()
}

// A cached page refers to scripts that an update has replaced. If such a script doesn't load,
// reload the page past the cache, but only once for the same script.
addEventListener(
  'error',
  function (event) {
    var script = event.target
    if (script.type !== 'module' || sessionStorage.getItem('missing') === script.src) return
    fetch(location.pathname, { cache: 'reload' }).then(function () {
      sessionStorage.setItem('missing', script.src)
      location.reload()
    })
  },
  true
)

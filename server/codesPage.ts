import { html } from 'hono/html'
import encodeQR from 'qr'
import { codes } from './features/siteEntry/businessCodes'

/** The codes as pictures: for a phone's camera, or to save and choose from the album. */
export const codesPage = () => html`<!doctype html>
<html lang="zh-CN">
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width">
  <title>业务二维码</title>
  <style>
    body { max-width: 960px; margin: 24px auto; padding: 0 16px; font-family: sans-serif; color: #333 }
    main { display: grid; grid-template-columns: repeat(auto-fill, minmax(260px, 1fr)); grid-gap: 24px }
    figure { margin: 0; padding: 16px; border: 1px solid #ddd; border-radius: 8px; text-align: center }
    img { width: 200px }
    p { color: #666 }
  </style>
  <h1>业务二维码</h1>
  <p>工人签到码只在工地的签到范围内有效；在别处试用时，先让班长在旁边打开“工人签到二维码”页面。</p>
  <main>
    ${Object.values(codes).map(({ text, name, shows }) => html`<figure>
      <img src="${encodeQR(text, 'data-url', { scale: 8 })}" alt="${text}">
      <figcaption><strong>${name}</strong><p>${shows}</p></figcaption>
    </figure>`)}
  </main>
</html>`

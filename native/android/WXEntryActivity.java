package com.tandrel.app.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

/** The chat app looks for its answers' receiver under exactly this name. */
public class WXEntryActivity extends WechatResponseActivity {}

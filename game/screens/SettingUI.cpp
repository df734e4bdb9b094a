/*
 * Adds to the shared settings a button for the terms of use and one for gift codes. Whether the
 * code button shows is settled in SetCDK: at once on most platforms, on iOS when the server has
 * answered.
 */
#include "game/screens/SettingUI.h"

#include "framework/core/values/ExtendUtil.h"
#include "framework/data/Channel.h"
#include "framework/ui/UIController.h"
#include "game/data/HttpCache.h"
#include "game/data/ServerReply.h"

void SettingUI::OnChildStart() {
    SettingCommon::OnChildStart();
    OfferPage(yhBtn, "agreement_cn.html", Device::OpenAddress);
    cdkeyBtn->AddListener([] { UIController::Popup("CDKeyPopUI", UITweenType::None); });
    SetCDK();
}

// A server takes them. The App Store has them only at times.
void SettingUI::SetCDK() {
    auto& server = HttpCache::Instance();
    // On iOS this hides the button for now, and it stays hidden if no good answer comes.
    cdkeyBtn->OnActive(!Channel::isIOS() && server.hasServer());
    if (!Channel::isIOS()) return;
    const char* shop = Channel::channel() == ChannelType::AppStore ? "2" : "102";
    auto answered = [self = Ref<SettingUI>(this)](const std::string& text) {
        ServerReply reply(text);
        bool open = ExtendUtil::ToBool(ServerReply::Text(reply.Data(), "open"));
        // The answer comes later, so the screen is tested before use. Both the code "200" and a
        // true "open" are needed.
        if (self) self->cdkeyBtn->OnActive(reply.code == "200" && open);
    };
    server.Get("api/v1/activity/config", {{"channel", shop}, {"activity", "1"}}, answered, HttpFlag::None,
               30);
}

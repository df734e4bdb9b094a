/*
 * Joins the data code to the engine and the screens. AddGameDataClasses registers the classes and
 * the popup, fills the hooks through which HttpCache and AboveData reach dialogs, overlay and back
 * key, and adds actions that change settings by name. Both dialogs here wait until no other popup
 * is open.
 */
#include "game/data/GameDataClasses.h"

#include "engine/loop/Stage.h"
#include "engine/loop/State.h"
#include "engine/platform/Network.h"
#include "engine/time/Method.h"
#include "framework/core/waits/Async.h"
#include "framework/data/AboveData.h"
#include "framework/ui/Bindings.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"
#include "game/data/AnalyticsCustom.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/CDKeyPopUI.h"
#include "game/data/HttpCache.h"

using namespace Module;

static Method AskRetry(std::function<void()> retry) {
    static int waiting = 0;  // whoever waits for its turn to ask
    co_await Async::WaitUntil([] { return !CommonPopup::isPopup; }, &waiting);
    CommonPopup::Ask("1850", {{[] { Stage::Quit(); }, "712"}, {retry, "1851"}});
    // A dialog that gets lost is asked again with the same retry. HttpCache clears its asking flag
    // only in that callback, so without this its queued requests would wait for good.
    CommonPopup::onLost = [retry] { AskRetry(retry); };
}

// Once in a run: whoever plays on knows it then.
static bool isTold = false;
static Method TellNotSaved() {
    // Marked as told before the wait, so a second call during the wait ends here too.
    if (std::exchange(isTold, true)) co_return;
    co_await Async::WaitUntil([] { return !CommonPopup::isPopup; });
    CommonPopup::Ask("1852");
}

static void ShowNetError(bool shown) {
    static Ref<SceneObject> overlay;
    auto root = UICommpont::UIRoot();
    // Searched for only while there is no overlay, so the first find is kept and a destroyed one
    // is looked up again. Without a root or the object, the call does nothing.
    if (!overlay && root)
        if (auto found = root->transform().Find("Canvas/NetError")) overlay = found->sceneObject();
    if (overlay) overlay->SetActive(shown);
}

void AddGameDataClasses() {
    Classes::Add<AnalyticsAsset, AnalyticsCustom>();
    Bindings::Add<CDKeyPopUI>();

    AboveData::tellNotSaved = TellNotSaved;
    HttpCache::screens.askRetry = AskRetry;
    HttpCache::screens.showNetError = ShowNetError;
    HttpCache::screens.canPhysiceback = [] { return UIController::canPhysiceback(); };
    HttpCache::screens.setCanPhysiceback = [](bool value) { UIController::canPhysiceback(value); };

    // Counts the message as told beforehand, so TellNotSaved never opens its dialog.
    State::AddAction("PlayOnUnsaved", [](auto&) { isTold = true; });
    State::AddAction("Reports", [](auto&) { AnalyticsEvent::areLogged = true; });
    State::AddAction("GameServer", [](const std::string& address) {
        HttpCache::Instance().url = address;
        PretendNetwork(true);
    });
}

/*
 * Counts the open occasions of each loading screen style and tells the listening screen when to
 * show and hide. Each entry in occasions stands for one freezeUI call, so Open, Close and CloseAll
 * have to change both together.
 */
#include "framework/core/loading/Loading.h"

#include <algorithm>
#include <map>
#include <set>

#include "framework/core/run/Above.h"

namespace Module {

static std::map<std::string, std::multiset<std::string>> occasions;  // of each style

void Loading::Open(const std::string& style, const std::string& key, const Args& args) {
    occasions[style].insert(key);
    Above::freezeUI(style);
    openCallback(style, args);
}

// The multiset counts equal keys: after two Opens with "a", the first Close("a") leaves one and
// the screen stays. An unknown key unfreezes nothing.
void Loading::Close(const std::string& style, const std::string& key) {
    auto& open = occasions[style];
    if (auto found = open.find(key); found != open.end()) {
        open.erase(found);
        Above::unFreezeUI(style);
    }
    if (open.empty()) closeCallback(style);
}

void Loading::CloseAll(const std::string& style) {
    auto open = std::exchange(occasions[style], {});
    for (size_t i = 0; i < open.size(); i++) Above::unFreezeUI(style);
    closeCallback(style);
}

bool Loading::isOpen(const std::string& style) {
    return !occasions[style].empty();
}

bool Loading::isAnyOpen() {
    return std::any_of(occasions.begin(), occasions.end(), [](auto& style) { return !style.second.empty(); });
}

void Loading::Clear() {
    occasions.clear();
    openCallback.Clear();
    closeCallback.Clear();
}

}  // namespace Module

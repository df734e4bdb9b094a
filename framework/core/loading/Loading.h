#pragma once

#include "engine/object/Callback.h"
#include "framework/core/values/Value.h"

namespace Module {

// Shows and hides the loading screen of a style without knowing it. While one is shown, the screens take no
// touches. The key names the occasion: the screen stays until the last one is over.
class Loading {
public:
    static void Open(const std::string& style, const std::string& key, const Args& args = {});
    static void Close(const std::string& style, const std::string& key);
    // Whatever it was shown for: nobody who opened it may be left to close it.
    static void CloseAll(const std::string& style);
    static bool isOpen(const std::string& style);
    static bool isAnyOpen();

    static void Clear();

    // The loading screen listens here.
    static inline Event<const std::string&, const Args&> openCallback;
    static inline Event<const std::string&> closeCallback;
};

// One that is shown as long as this lives: a wait that is broken off takes it along.
class LoadingScreen {
public:
    LoadingScreen(std::string style, std::string key) : style(std::move(style)), key(std::move(key)) {
        Loading::Open(this->style, this->key);
    }
    ~LoadingScreen() { Loading::Close(style, key); }
    LoadingScreen(const LoadingScreen&) = delete;

private:
    const std::string style, key;
};

}  // namespace Module

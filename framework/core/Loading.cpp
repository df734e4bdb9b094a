/*
 * Freezes or unfreezes the UI for a style and only then tells the listeners, who thus find the
 * change already made.
 */
#include "framework/core/Loading.h"

#include "framework/core/Above.h"

namespace Module {

void Loading::Open(const std::string& style, const std::string&, const Args& args) {
    Above::freezeUI(style);
    openCallback(style, args);
}

void Loading::Close(const std::string& style, const std::string&) {
    Above::unFreezeUI(style);
    closeCallback(style);
}

void Loading::Clear() {
    openCallback.Clear();
    closeCallback.Clear();
}

}  // namespace Module

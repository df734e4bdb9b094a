#include "framework/ui/BtnClickEvent.h"

namespace Module {

void BtnClickEvent::OnEnabled() {
    if (uiBtn) AboveUI::registerKey(key, type == EventType::KeyDown, {this, &BtnClickEvent::OnKey});
}

void BtnClickEvent::OnDisabled() {
    if (uiBtn) AboveUI::unRegisterKey(key, type == EventType::KeyDown, {this, &BtnClickEvent::OnKey});
}

void BtnClickEvent::OnKey() {
    if (uiBtn) uiBtn->Click();
}

}  // namespace Module

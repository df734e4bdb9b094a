#pragma once

#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIViewBase.h"

// How a level went. Whoever opens it hands it what goes on once the player has read it.
class ResultUI : public Module::UIViewBase {
    LAMPLIT_OBJECT(ResultUI, (UIViewBase), doneBtn, title, difficulty, timeText, killText, deatthText)

public:
    Engine::Ref<Module::UIBtnBase> doneBtn;
    Engine::Ref<Engine::Text> title;  // what the player has brought about
    Engine::Ref<Engine::Text> difficulty, timeText, killText, deatthText;
    const std::vector<std::string> diffuculte;  // names by GameDifficulte
    Engine::Callback<> callBack;

    void OnClickDoneBtn();

    void OnChildStart() override { doneBtn->AddListener({this, &ResultUI::OnClickDoneBtn}); }
    void Refresh(const Module::Args& args) override;
    void OnExit(const Module::Args&) override { OnClickDoneBtn(); }  // else the level would never end

protected:
    ResultUI(std::vector<std::string> difficulties, std::string time, std::string shortTime)
        : diffuculte(std::move(difficulties)), time(std::move(time)), shortTime(std::move(shortTime)) {}

private:
    const std::string time, shortTime;  // the second below an hour
};

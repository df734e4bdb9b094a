#include "game/growth/alchemy/AlchemyUI.h"

#include "engine/math/Random.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/Pictures.h"
#include "framework/ui/UIController.h"
#include "game/data/AnalyticsEvent.h"
#include "game/flow/BattleController.h"
#include "game/flow/Palette.h"
#include "game/progression/Commercialize.h"
#include "game/progression/Offer.h"

void FormulaItem::SetItem(AlchemyEntity& pill) {
    bool enough = pill.GetFormulaCanCreat();
    NameText->text = pill.GetText("Title");
    count->text = pill.bagCount() ? "×" + std::to_string(pill.bagCount()) : "";
    NameText->color = icon->color = enough ? Palette::text : Palette::dim;
    lit->color = enough ? Palette::gold : Palette::dim;
    pill.GetIcon("Normal", Pictures::Reveal(icon));
    pill.GetIcon("Normal.lit", Pictures::Reveal(lit));
}

void AlchemyMakings::SetItem(const AlchemyEntity::Material& material) {
    int have = material.have();
    nameText->text = material.item->GetText("Title");
    Count->text = std::to_string(have) + "/" + std::to_string(material.need);
    Count->color = have >= material.need ? Palette::text : Palette::danger;
    effect->SetActive(false);
    for (auto& image : {Icon, effectIcon}) material.item->GetIcon("Normal", Pictures::Reveal(image));
    material.item->GetIcon("Normal.lit", Pictures::Reveal(lit));
}

void AlchemyUI::OnChildStart() {
    makeButton->AddListener({this, &AlchemyUI::MakeButtonOnClick});
    closeAnimator->AddListener({this, &AlchemyUI::CloseAnimatorButtonOnClick});
    cancelBtn->AddListener({this, &AlchemyUI::CancelBtnOnClick});
    okBtn->AddListener({this, &AlchemyUI::OkBtnOnClick});
    EventCenter::Register(Events::MultipleAlchemySuccess, {this, &AlchemyUI::EndOffer});
    EventCenter::Register(Events::AlchemySuccessOpenReward, {this, &AlchemyUI::OpenReward});
    UI3DShow::TurnBy(*pad, winName);
    StopEffects();
    multipleAlchemyUI->SetActive(false);
}

// Whoever comes back from another screen goes on where he was.
void AlchemyUI::OnOpenStart() {
    if (model.direction != UIOpenDirection::Backward) selected = nullptr;
    alaphCanvas->alpha = 0;
    alaphCanvas->FadeTo(1, 1).Unscaled();
}

void AlchemyUI::Refresh(const Args&) {
    ShowFormulas();
    auto furnace = BattleController::GetCtrl<AlchemyCtrl>();
    if (!furnace || making) return;
    for (auto& pill : furnace->alchemyList)
        if (!selected && pill->isKnown()) selected = pill;
    if (selected) Select(selected);
}

void AlchemyUI::ShowFormulas() {
    std::vector<Ref<AlchemyEntity>> known;
    if (auto furnace = BattleController::GetCtrl<AlchemyCtrl>())
        for (auto& pill : furnace->alchemyList)
            if (pill->isKnown()) known.push_back(pill);
    formulaList.Fill(formulas->content, known, [this](FormulaItem& item, const Ref<AlchemyEntity>& pill) {
        item.SetItem(*pill);
        item.sceneObject().name = "FormulaItem" + std::to_string(pill->dbData.ID);  // scripts tap it
        auto button = item.sceneObject().GetComponent<UIBtnBase>();
        button->isSelected(pill == selected);
        button->AddListener([this, pill] {
            AudioManager::PlayUI("tongyong2");
            Select(pill);
        });
    });
}

// The first ingredient that there isn't enough of, and where to look for it.
static std::string Lacking(const std::vector<AlchemyEntity::Material>& materials) {
    for (auto& one : materials)
        if (one.have() < one.need)
            return ExtendUtil::Format(Language::GetContent("1505"),
                                      {one.item->GetText("Title"), Language::GetContent(one.from)});
    return "";
}

void AlchemyUI::Select(const Ref<AlchemyEntity>& pill) {
    if (making) return;
    selected = pill;
    nameText->text = pill->GetText("Title");
    desText->text = Language::GetContent(pill->alchemyData.Des);
    bool works = pill->alchemyData.Times > 0;
    effectText->text =
        works ? ExtendUtil::Format(Language::GetContent(pill->alchemyData.RewardDes), {pill->minutes()}) : "";
    desText->sceneObject().SetActive(!works);
    figures->text = pill->Figures();
    carried->text = ExtendUtil::Format(Language::GetContent("3418"), {pill->bagCount(), pill->maxCount()});
    auto materials = pill->Materials();
    for (size_t i = 0; i < alchemyMakings.size(); i++) {
        alchemyMakings[i]->sceneObject().SetActive(i < materials.size());
        if (i < materials.size()) alchemyMakings[i]->SetItem(materials[i]);
    }
    bool enough = pill->GetFormulaCanCreat(), hasRoom = pill->bagCount() < pill->maxCount();
    makeButton->sceneObject().SetActive(enough && hasRoom);
    lack->sceneObject().SetActive(!enough || !hasRoom);
    lack->text = enough ? Language::GetContent("1534") : Lacking(materials);
    UI3DShow::OnShow(winName, Ref<IModelObject>(pill.Get()), UI3DShowSourceType::Prop);
    ShowFormulas();
}

void AlchemyUI::MakeButtonOnClick() {
    if (making || !selected || !selected->GetFormulaCanCreat() || selected->stationCode() != 0) return;
    making = selected;
    makeEffects->SetActive(true);
    closeAnimator->sceneObject().SetActive(true);
    makeButton->interactable = false;
    for (auto& one : alchemyMakings) one->effect->SetActive(one->sceneObject().activeSelf());
    AudioManager::PlayUI("UI_liandan");
    Burn();
}

Method AlchemyUI::Burn() {
    co_await Async::WaitforSecondsRealTime(makeEffectsTime, this);
    EndMaking();
}

void AlchemyUI::CloseAnimatorButtonOnClick() {
    Async::StopAsync(this);
    EndMaking();
}

void AlchemyUI::StopEffects() {
    makeEffects->SetActive(false);
    closeAnimator->sceneObject().SetActive(false);
    makeButton->interactable = true;
    for (auto& one : alchemyMakings) one->effect->SetActive(false);
}

void AlchemyUI::EndMaking() {
    StopEffects();
    if (!making) return;
    auto& row = making->alchemyData;
    bool mayDouble = row.IfDouble > float(making->bagCount()) && Random::Range(0.0f, 1.0f) > row.Pdouble;
    if (!mayDouble) return MakeOne(std::exchange(making, {}));
    multipleAlchemyUI->SetActive(true);
    Offer::Show(AlchemyEntity::twinFurnace());
}

static void TellMade(const Ref<AlchemyEntity>& pill, int count) {
    if (count <= 0) return;
    auto reward = Commercialize::GetRewardContent(pill->dbData.ID, float(count));
    EventCenter::Dispatch(Events::AlchemySuccessOpenReward, Ref<IRewardObject>(reward.Get()));
}

void AlchemyUI::MakeOne(const Ref<AlchemyEntity>& pill) {
    auto furnace = BattleController::GetCtrl<AlchemyCtrl>();
    if (!furnace || !pill) return;
    int made = furnace->Make(pill, AlchemyCreatType::Single);
    Select(pill);
    TellMade(pill, made);
}

void AlchemyUI::OpenReward(const Ref<IRewardObject>& reward) {
    UIController::Popup("RewardUI", UITweenType::None, {Pin<IRewardObject>(reward)});
}

void AlchemyUI::CancelBtnOnClick() {
    multipleAlchemyUI->SetActive(false);
    MakeOne(std::exchange(making, {}));
}

// The furnace itself takes the ingredients and gives the pills, when the advertisement has been watched.
void AlchemyUI::OkBtnOnClick() {
    auto furnace = BattleController::GetCtrl<AlchemyCtrl>();
    if (!furnace || !making) return;
    furnace->offered = making;
    Offer::Ask({AlchemyEntity::twinFurnace()}, [self = Ref<AlchemyUI>(this), furnace](auto&) {
        if (!self || !furnace || !self->making) return;
        auto pill = self->making;
        EventCenter::Dispatch(Events::MultipleAlchemySuccess);
        TellMade(pill, furnace->lastMade);
    });
}

void AlchemyUI::EndOffer() {
    multipleAlchemyUI->SetActive(false);
    if (auto pill = std::exchange(making, {})) Select(pill);
}

// The way back first ends what is under way, with one pill.
void AlchemyUI::OnExit(const Args& args) {
    if (!making) return UIViewBase::OnExit(args);
    Async::StopAsync(this);
    StopEffects();
    CancelBtnOnClick();
}

void AlchemyUI::OnCloseStart() {
    Async::StopAsync(this);
    StopEffects();
    multipleAlchemyUI->SetActive(false);
    making = nullptr;
}

void AlchemyUI::OnCloseComplete() {
    UI3DShow::OnClose(winName);
}

void AlchemyUI::OnDestroyed() {
    Async::StopAsync(this);
}

void GetFormulaUI::Refresh(const Args& args) {
    auto prop = args.empty() ? Ref<PropsBase>() : args[0].As<Ref<PropsBase>>();
    if (!prop || !prop->entity) return;
    auto& scroll = prop->entity;
    title->text = scroll->GetText("Title");
    propDes->text = scroll->GetText("BagDes");
    Pictures::RevealIcon(scroll->dbData.icon, icon, lit);
    describe->text = effectText->text = "";
    if (auto pill = AlchemyEntity::TaughtBy(scroll)) {
        describe->text =
            pill->minutes() > 0
                ? ExtendUtil::Format(Language::GetContent(pill->alchemyData.RewardDes), {pill->minutes()})
                : pill->GetText("BagDes");
        effectText->text = Language::GetContent("3416");
    }
    AnalyticsEvent::SendEvent(AnalyticsType::GetRecipe, std::to_string(scroll->dbData.ID), false);
    AudioManager::PlayUI("UI_reward2");
}

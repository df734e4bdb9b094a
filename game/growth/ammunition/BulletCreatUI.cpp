#include "game/growth/ammunition/BulletCreatUI.h"

#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/UI3DShow.h"
#include "game/data/DataMgr.h"
#include "game/progression/MoneyInfo.h"
#include "game/progression/UnfinishedGrant.h"

void BulletCreatUI::OnChildStart() {
    make->AddListener({this, &BulletCreatUI::OnMake});
    groupMake->AddListener({this, &BulletCreatUI::GroupMake});
    for (int i = 0; i < int(SelectBullet.size()); i++)
        SelectBullet[size_t(i)]->AddListener({this, &BulletCreatUI::OnSelect}, i);
    UI3DShow::TurnBy(*pad, winName);
}

void BulletCreatUI::Refresh(const Args&) {
    if (model.direction != UIOpenDirection::Backward) index = 0;
    SelectBullet.at(size_t(index))->isOn(true);
    Select(index);
}

void BulletCreatUI::OnSelect(bool on, int chosen) {
    if (on && chosen != index) Select(chosen);
}

void BulletCreatUI::Select(int chosen) {
    index = chosen;
    auto row = DataMgr::Instance().GetSqlService<Project::Data::BulletData>().WhereID(dataIDs[size_t(index)]);
    bullet = row ? PropEntity::GetEntity(row->propId).As<BulletEntity>() : Ref<BulletEntity>();
    if (!bullet) return;
    int price = ExtendUtil::ToInt(row->costCount);
    bulletName->text = bullet->GetText("Title");
    bulletDes->text = bullet->GetText("BagDes");
    element->text = std::to_string(price);
    elementGroup->text = std::to_string(price * row->createCount);
    createOneText->text = ExtendUtil::Format(Language::GetContent("1001"), {1});
    createCountText->text = ExtendUtil::Format(Language::GetContent("1001"), {row->createCount});
    makeEffect->SetActive(false);
    ShowCounts();
    UI3DShow::OnShow(winName, Ref<IModelObject>(bullet.Get()), UI3DShowSourceType::Prop);
}

void BulletCreatUI::ShowCounts() {
    ownCount->text =
        "<size=65>" + std::to_string(bullet->bagCount()) + "</size> / " + std::to_string(bullet->maxCount());
}

void BulletCreatUI::Make(BulletCreatType type) {
    if (!bullet) return;
    int made = type == BulletCreatType::Group ? bullet->bulletData.createCount : 1;
    if (bullet->bagCount() >= bullet->maxCount()) return CommonPopup::Ask("1009");
    if (bullet->bagCount() + made <= bullet->maxCount()) return Pay(type);
    CommonPopup::Confirm("1008", [self = Ref<BulletCreatUI>(this), type] {
        if (self) self->Pay(type);
    });
}

void BulletCreatUI::Pay(BulletCreatType type) {
    auto& row = bullet->bulletData;
    int price = ExtendUtil::ToInt(row.costCount) * (type == BulletCreatType::Group ? row.createCount : 1);
    bool isPaid = false;
    DataMgr::Instance().Together([&] {
        isPaid = MoneyInfo::Spend(MoneySpendFlag::None,
                                  {{MoneyInfo::ConvertType(ExtendUtil::ToInt(row.costType)), price}});
        if (!isPaid) return;
        bullet->OwnBullet(type, 1);
        UnfinishedGrant::Note({bullet});
    });
    if (!isPaid) return;
    makeEffect->SetActive(false);
    makeEffect->SetActive(true);
    ShowCounts();
}

void BulletCreatUI::OnExit(const Args& args) {
    makeEffect->SetActive(false);
    UIViewBase::OnExit(args);
}

void BulletCreatUI::OnCloseComplete() {
    UI3DShow::OnClose(winName);
}

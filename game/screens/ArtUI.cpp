#include "game/screens/ArtUI.h"

#include "framework/data/LocalFileMgr.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/TouchScale.h"
#include "game/flow/Mission.h"

constexpr const char* opened = "isOpenArt";

static bool IsOpen() {
    auto first = Mission::Find(Mission::firstNight);
    return first && first->isComplete();
}

void ArtUI::OnChildStart() {
    back->AddListener({this, &ArtUI::Back});
    artBtn->AddListener({this, &ArtUI::OpenArtPanel});
    artClose->AddListener({this, &ArtUI::Back});
    namesClose->AddListener({this, &ArtUI::Back});
    nameBtn->AddListener({this, &ArtUI::OpenNameList});
    for (int i = 0; i < int(items.size()); i++)
        items[size_t(i)]->btn->AddListener({this, &ArtUI::ViewItem}, i);
    artBtn->Show(IsOpen(), isNew());
    nameBtn->Show(true, false);
}

bool ArtUI::isNew() {
    return IsOpen() && !LocalFileMgr::GetInt(opened);
}

void ArtUI::OpenArtPanel() {
    if (!IsOpen()) return CommonPopup::Ask("1822");
    CloseViewItem();
    artPanel->SetActive(true);
    LocalFileMgr::SetInt(opened, 1);
    artBtn->Show(true, isNew());
}

void ArtUI::ViewItem(int index) {
    viewImage->sprite = items.at(size_t(index))->bigSprite;
    viewImage->sceneObject().GetComponent<TouchScale>()->ResetScale();
    viewText->text = Language::GetContent(items.at(size_t(index))->nameID);
    itemsGroup->SetActive(false);
    itemView->SetActive(true);
}

void ArtUI::CloseViewItem() {
    itemsGroup->SetActive(true);
    itemView->SetActive(false);
}

void ArtUI::OpenNameList() {
    nameList->SetActive(true);
    auto place = [names = namesRoot] { return names->anchoredPosition(); };
    auto move = [names = namesRoot](const Vector2& to) { names->anchoredPosition(to); };
    Tweens::To<Vector2>(place, move, endPos, speed)
        .Delay(0.5f)
        .SetEase(Ease::Linear)
        .Id(*this)
        .With(*this)
        .OnComplete([this] { CloseNameList(); });
}

void ArtUI::CloseNameList() {
    Tweens::Kill(*this);
    nameList->SetActive(false);
    namesRoot->anchoredPosition(startPos);
}

void ArtUI::OnExit(const Args& args) {
    if (itemView->activeInHierarchy()) return CloseViewItem();
    if (artPanel->activeSelf()) return CloseArtPanel();
    if (nameList->activeSelf()) return CloseNameList();
    UIViewBase::OnExit(args);
}

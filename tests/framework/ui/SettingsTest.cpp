/*
 * Checks what lies around the screens: texts and languages, settings and their storage, the
 * freezing of touches, controls that the player has moved, the dialog, the loading screen and the
 * model preview. The tests write the files they need, start the language or the settings through
 * the fixture, and compare the live state with what was asked for or with the strings in
 * LocalFileMgr. A second start in the same test stands for a restart of the game.
 */
#include "ScreensTest.h"

#include "BuildSettings.h"
#include "engine/audio/AudioMixer.h"
#include "engine/render/Renderer.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/ui/AttributeLanguage.h"
#include "framework/ui/FontSetting.h"
#include "framework/ui/UI3DShow.h"
#include "framework/ui/UILoading.h"
#include "framework/ui/WordsCheck.h"

namespace {

struct SettingsTest : ScreensTest {
    // Two texts in two languages, one of them under the other number for Chinese.
    void WriteTexts() {
        // Text 1802 has its Chinese under 40 and text 3 has it under 6, so both can be read in
        // Chinese only if one number serves for the other. Text 3 has no English.
        Write("Config/googlePlay/lang.txt",
              EncryptionHelper::Xor(R"({"1802": [{"l": 40, "c": "好"}, {"l": 10, "c": "All right"}],
            "3": [{"l": 6, "c": "灯 Lamp"}]})",
                                    BuildSettings::textKey));
    }
    void StartLanguage() {
        auto process = New<AsyncLoadProcess>();
        Language::Init(process);
        Frames(2);
        // The process has to finish without texts as well: one test calls this with no file
        // written.
        EXPECT_TRUE(process->IsDone());
    }
    // No frame is run here, so Init must have finished by the time it returns.
    static void StartSettings() { EXPECT_TRUE(Setting::Init(New<AsyncLoadProcess>())->IsDone()); }
    float Level(const char* parameter) {
        return Assets::Get<AudioMixer>("AudioData/Mixer/Mixer.mixer")->parameter(parameter);
    }

    void SetUp() override {
        ScreensTest::SetUp();
        Write("AudioData/Mixer/Mixer.mixer",
              R"({"parameters": {"MusicVolume": 0, "SoundVolume": 0}, "groups": {}})");
    }
};

struct Model : Object, IModelObject {
    std::function<void(const Ref<SceneObject>&)> arrived;
    std::string modelName() const override { return "model"; }
    // Keeps the callback instead of answering, so the test decides when and in which order the
    // models arrive.
    void GetModel(std::function<void(const Ref<SceneObject>&)> callback) override { arrived = callback; }
};

}  // namespace

TEST_F(SettingsTest, TextsFollowTheLanguageAtOnceAndAfterARestart) {
    WriteTexts();
    StartLanguage();
    EXPECT_EQ(LocalFileMgr::GetInt("LanguageSetting"), Language::Chinese);
    auto& object = SceneObject::Create<RectTransform>("Text", canvas);
    object.AddComponent<Text>().size = 38;
    auto& label = object.AddComponent<Label>();
    label.englishSize = 34;
    label.SetKey("1802");
    EXPECT_EQ(label.text->text, "好");
    auto& hidden = SceneObject::Create<RectTransform>("Hidden", canvas, false);
    hidden.AddComponent<Text>();
    hidden.AddComponent<Label>().SetKey("1802");  // before its page was ever shown
    hidden.SetActive(true);
    EXPECT_EQ(hidden.GetComponent<Text>()->text, "好");
    // The label is inactive during the change, so it has to catch up when it is shown again. Its
    // size then goes from 38 to the englishSize of 34.
    object.SetActive(false);
    Language::ChangeLanguage(Language::English);
    object.SetActive(true);
    EXPECT_EQ(label.text->text, "All right");
    EXPECT_EQ(label.text->size, 34);
    EXPECT_EQ(Language::GetContent("1802", LabelFlag::AllUper), "ALL RIGHT");
    // The id exists but has no English, so the answer names the id; the empty key below has no id
    // to name.
    EXPECT_EQ(Language::GetContent("3"), "文本缺失 ID:3");
    EXPECT_EQ(Language::GetContent(""), "文本缺失");

    // Clear drops the loaded texts but not the choice of language: after the new start text 1802
    // is English again.
    Language::Clear();
    EXPECT_EQ(Language::GetContent("1802"), "文本缺失 ID:1802");  // and begins to load them
    StartLanguage();
    EXPECT_EQ(Language::GetContent("1802"), "All right");
    Language::ChangeLanguage(Language::ChineseSimplified);
    EXPECT_EQ(Language::GetContent("3", LabelFlag::AllLower), "灯 lamp");
}

TEST_F(SettingsTest, TheGameStartsWithoutItsTexts) {
    StartLanguage();
    // The missing file is reported in faults, yet the start ends, and a word check without a
    // dictionary lets the word through.
    EXPECT_FALSE(faults.empty());
    WordsCheck::CheckWord("anything", [](bool allowed) { Note(allowed ? "allowed" : "banned"); });
    Frames(1);
    EXPECT_EQ(Told(), "allowed");
}

TEST_F(SettingsTest, BannedWordsAreFoundAnywhereInAName) {
    // The list has Windows line ends and an empty line. A "\r" left on the word would keep "ghost"
    // from matching, and an empty word would be found in any name.
    Write("Config/googlePlay/chinese_dictionary.txt", "ghost\r\n\n鬼\n");
    // The answer may come after the loop has moved on, so the callback holds its own copy of name.
    // Case counts: "Ghostly" passes while "my ghost" does not.
    for (std::string name : {"Ghostly", "my ghost", "小鬼头", "lamp"})
        WordsCheck::CheckWord(name, [name](bool allowed) { Note(name + (allowed ? "+" : "-")); });
    Frames(1);
    EXPECT_EQ(Told(), "Ghostly+ my ghost- 小鬼头- lamp+");
}

TEST_F(SettingsTest, MuteHoldsWhateverTheVolumes) {
    StartSettings();
    EXPECT_EQ(Level("MusicVolume"), 0);
    Setting::audioSetting.SetMute(true);
    // A volume set during the mute is remembered but not heard: the mixer stays at -80 until the
    // mute ends and then shows -15 for this 0.5. The sound volume was not touched and goes back to
    // 0.
    Setting::audioSetting.SetMusicVolume(0.5f);
    EXPECT_EQ(Level("MusicVolume"), -80);
    EXPECT_EQ(Level("SoundVolume"), -80);
    // The second start has to find the stored mute and still hold it after some frames.
    StartSettings();
    Frames(3);
    EXPECT_EQ(Level("MusicVolume"), -80);
    Setting::audioSetting.SetMute(false);
    EXPECT_EQ(Level("MusicVolume"), -15);
    EXPECT_EQ(Level("SoundVolume"), 0);
    EXPECT_EQ(LocalFileMgr::GetString("MuteSetting"), "False");
    // Volume 0 gives the same -80 as the mute, though the mute is off by now.
    Setting::audioSetting.SetAudioVolume(0);
    EXPECT_EQ(Level("SoundVolume"), -80);
}

TEST_F(SettingsTest, SettingsAreKeptAsTheyWereWritten) {
    StartSettings();
    EXPECT_EQ(Setting::graphicSetting.quality.value(), GraphicSetting::graphicSetting);
    // Reading the default must not store it, so HasSetting still tells whether the player chose
    // something.
    EXPECT_FALSE(Setting::graphicSetting.quality.HasSetting());
    Setting::graphicSetting.quality.WriteData(QualityType::High);
    EXPECT_EQ(Renderer::quality(), 2);
    auto& controls = Setting::controllerSetting;
    controls.SetGyroSensitivity(0.8f);
    // The switch comes first, then the value, which is kept although the gyro is off.
    EXPECT_EQ(LocalFileMgr::GetString("GyroSetting"), "0_0.8");
    controls.SetGyroOpen(true);
    EXPECT_EQ(LocalFileMgr::GetString("GyroSetting"), "1_0.8");
    controls.vibrate.WriteData(false);
    controls.SetSensitivity(1.5f);

    // The live values are moved away from the stored ones, so what the next start shows here has
    // to come from storage.
    Renderer::quality(0);
    controls.gyro.isOpen = false;
    StartSettings();
    EXPECT_EQ(Renderer::quality(), 2);
    EXPECT_TRUE(controls.gyro.isOpen);
    EXPECT_FLOAT_EQ(controls.gyro.value(), 0.8f);
    EXPECT_FALSE(controls.vibrate.value());
    EXPECT_EQ(controls.sensitivity.value(), 1.5f);
    // Two parts are wanted, and the second must be a number. Otherwise the whole setting falls
    // back to off and 1: "1_fast" does not switch the gyro on, although its first part alone
    // would.
    for (std::string broken : {"", "1", "1_fast", "1_0.5_2"}) {
        LocalFileMgr::SetString("GyroSetting", broken);
        controls.gyro.Init();
        EXPECT_FALSE(controls.gyro.isOpen) << broken;
        EXPECT_EQ(controls.gyro.value(), 1);
    }
}

TEST_F(SettingsTest, TheSizeThatThePlayerGivesTheWindowIsKept) {
    StartSettings();
    Frames(2);
    // Frames with an unchanged size store nothing, so the key's presence means that the size was
    // changed.
    EXPECT_FALSE(LocalFileMgr::ContainKey("ResolutionSetting"));
    Screen::SetSize(2000, 1000);
    Frames(1);
    EXPECT_EQ(LocalFileMgr::GetString("ResolutionSetting"), "2000_1000");
    EXPECT_TRUE(LocalFileMgr::ContainKey("WindowSetting")) << "else its size would say what it was";
}

TEST_F(SettingsTest, TouchesStayAwayUntilEveryKeyIsReleased) {
    auto frozen = [] { return UICommpont::Mask()->sceneObject().activeSelf(); };
    // Freezes are counted by key: A is held twice, so after one release of A and one of B a hold
    // is left.
    for (auto key : {"A", "A", "B"}) UICommpont::FreezeUI(key);
    UICommpont::UnFreezeUI("A");
    UICommpont::UnFreezeUI("B");
    EXPECT_TRUE(frozen());
    UICommpont::UnFreezeUI("A");
    EXPECT_FALSE(frozen());

    // With the game paused, the freeze of 0.5 seconds still runs out, while the delayed release of
    // "game" waits for game time. So "game" is the one key left, and it goes once the game
    // continues.
    TimeHelper::Pause();
    UICommpont::FreezeUITime("real", 0.5f);
    UICommpont::FreezeUI("game");
    UICommpont::UnFreezeUI("game", 0.5f);
    Frames(6);
    EXPECT_EQ(UICommpont::GetFreezeList(), std::vector<Value>{"game"});
    TimeHelper::Continue();
    Frames(6);
    EXPECT_FALSE(frozen());
}

TEST_F(SettingsTest, MovedControlsStayWhereTheyWerePut) {
    struct Editor : Component, ILocationSettingUI {
        std::string uiName() const override { return "GameUI"; }
        Rect uiRect() const override { return {-960, -540, 1920, 1080}; }
    };
    auto& screen = SceneObject::Create<RectTransform>("Editor", canvas);
    screen.AddComponent<Editor>();
    auto make = [&](const char* name) -> SceneObject& {
        // Made inactive, so that place, alpha and further components are set before the object
        // first becomes active.
        auto& object = SceneObject::Create<RectTransform>(name, &screen, false);
        static_cast<RectTransform&>(object.transform()).anchoredPosition({100, 50});
        object.AddComponent<Image>();
        object.AddComponent<CanvasGroup>().alpha = 0.8f;
        return object;
    };
    auto& object = make("attack");
    auto& control = object.AddComponent<UILocationWrite>();
    object.SetActive(true);
    Frames(1);
    // Being active for a frame is enough to store the default: x and y first, alpha last.
    EXPECT_EQ(LocalFileMgr::GetString("GameUI_attack"), "100_50_1_0.8");

    // The width is odd on purpose for the sums below. The middle is 1170, half of 2341 rounded
    // down, and a pixel is worth 1920 / 2341 = 0.82016 units. The finger at 0 gives -1170 *
    // 0.82016 = -959.59. The finger at 2341 gives 1171 * 0.82016 = 960.41, which is held at 960,
    // the edge of uiRect.
    Screen::SetSize(2341, 1080);
    struct {
        Vector2 finger;
        Vector3 place;
    } cases[] = {{{1170, 540}, {}}, {{2341, 1080}, {960, 540, 0}}, {{0, 0}, {-959.590f, -540, 0}}};
    for (auto& one : cases) {
        Input::SetFinger(0, one.finger, true);
        Frames(1);
        // With false the place comes from the finger; with true, further down, it is the one
        // passed in.
        control.OnDraggItem({}, false);
        EXPECT_NEAR(control.transform().localPosition().x, one.place.x, 0.01f);
        EXPECT_NEAR(control.transform().localPosition().y, one.place.y, 0.01f);
    }
    Input::SetFinger(0, {0, 0}, false);
    control.OnDraggItem({12.5f, -30}, true);
    EXPECT_TRUE(control.isChanged);
    control.Save();

    // The stored entry is found by the screen's uiName and the object's name, so the name has to
    // be the same. The flag asks for the position alone, which is why the stored alpha must leave
    // the 1 set here as it is.
    auto& live = make("attack");
    live.AddComponent<UILocationRead>().flag = UILocationFlag::Position;
    live.GetComponent<CanvasGroup>()->alpha = 1;
    live.SetActive(true);
    EXPECT_EQ(live.transform().localPosition(), Vector3(12.5f, -30, 0));
    EXPECT_EQ(live.GetComponent<CanvasGroup>()->alpha, 1);

    // The default is still the place from the beginning, 100 and 50, even though Save has stored
    // another since.
    control.ResetDefault();
    control.ResetValue();
    EXPECT_EQ(control.transform().localPosition(), Vector3(100, 50, 0));
    LocalFileMgr::SetString("GameUI_attack", "1_2");  // not whole
    EXPECT_FALSE(Setting::uiLocationSetting.GetPositon("GameUI", "attack").hasKey);
}

TEST_F(SettingsTest, MovedControlsStayInTheirCornerInAWindowOfAnotherShape) {
    struct Editor : Component, ILocationSettingUI {
        std::string uiName() const override { return "GameUI"; }
        Rect uiRect() const override { return {-1260, -540, 2520, 1080}; }
    };
    canvas->AddComponent<Editor>();
    auto make = [&](const char* name, Vector2 place) -> SceneObject& {
        auto& object = SceneObject::Create<RectTransform>(name, canvas, false);
        static_cast<RectTransform&>(object.transform()).anchoredPosition(place);
        return object;
    };
    Screen::SetSize(2520, 1080);
    Frames(1);
    // The distance to the nearer side edge is what stays. attack lies 1260 - 1060 = 200 from the
    // right edge, and in the narrow window 960 - 200 = 760. map lies 160 from the left edge, so it
    // goes to -960 + 160 = -800. sight is in the middle and stays there.
    struct {
        const char* name;
        Vector2 wide, narrow;
    } cases[] = {
        {"attack", {1060, -370}, {760, -370}}, {"map", {-1100, 400}, {-800, 400}}, {"sight", {}, {}}};
    for (auto& one : cases) {
        auto& object = make(one.name, one.wide);
        object.AddComponent<UILocationWrite>();
        object.SetActive(true);
    }
    Frames(1);
    Screen::SetSize(1920, 1080);
    Frames(1);
    for (auto& one : cases) {
        // It starts in the middle, so the places of attack and map can come only from what was
        // stored in the wide window.
        auto& live = make(one.name, {});
        live.AddComponent<UILocationRead>();
        live.SetActive(true);
        EXPECT_NEAR(live.transform().localPosition().x, one.narrow.x, 0.1f) << one.name;
        EXPECT_NEAR(live.transform().localPosition().y, one.narrow.y, 0.1f) << one.name;
    }
}

TEST_F(SettingsTest, TheDialogRunsWhatItsButtonsSay) {
    WriteTexts();
    StartLanguage();
    Write(
        "UI/Dialog.prefab",
        R"({"rect": {}, "CommonPopup": {"title": "Title", "titleUnder": "Under", "icon": "Icon", "content": "Text",
        "buttons": [{"button": "0", "noIconContent": "0/Plain", "content": "0/WithIcon/Text"}, {"button": "1", "noIconContent": "1/Plain", "content": "1/WithIcon/Text"}]},
        "children": [{"name": "Title", "rect": {}, "Text": {}}, {"name": "Under", "rect": {}}, {"name": "Icon", "rect": {}, "Image": {}}, {"name": "Text", "rect": {}, "Text": {}},
        {"name": "0", "rect": {}, "Image": {}, "Button": {}, "children": [{"name": "Plain", "rect": {}, "Text": {}}, {"name": "WithIcon", "rect": {}, "children": [{"name": "Text", "rect": {}, "Text": {}}]}]},
        {"name": "1", "rect": {}, "Image": {}, "Button": {}, "children": [{"name": "Plain", "rect": {}, "Text": {}}, {"name": "WithIcon", "rect": {}, "children": [{"name": "Text", "rect": {}, "Text": {}}]}]}]})");
    auto& object = Assets::Get<Template>("UI/Dialog.prefab")->Instantiate(canvas);
    object.name = "CommonPopup";
    auto& dialog = *object.GetComponent<CommonPopup>();
    object.SetActive(false);
    CommonPopup::onPopup = [](bool shown) { Note(shown ? "shown" : "hidden"); };

    // No dialog is open yet, so this has to pass without effect; it adds nothing to the notes
    // checked below.
    CommonPopup::UpdateContent("too early");
    // The empty title hides titleUnder. No buttons are given, so the first shows "好", the Chinese
    // of text 1802, and the second is hidden.
    CommonPopup::Popup("", "Hello");
    EXPECT_FALSE(dialog.titleUnder->activeSelf());
    EXPECT_EQ(dialog.buttons[0].noIconContent->text, "好");
    EXPECT_FALSE(dialog.buttons[1].button->sceneObject().activeSelf());
    // Asked again over itself, it forgets what the first buttons would have done.
    CommonPopup::Popup("Sure?", "Text", {},
                       {{[] { Note("no"); }, "No"}, {[] { Note("yes"); }, "Yes"}, {nullptr, "too many"}});
    // The back key acts as the first button. The notes show that the dialog is hidden before the
    // action runs, and that replacing the first popup reported no "hidden" in between. The third
    // button asked for has no place in a template with two.
    CommonPopup::PhysicsBtnBack();
    EXPECT_EQ(Told(), "shown shown hidden no");
    EXPECT_FALSE(CommonPopup::isPopup);

    CommonPopup::PopupNoClose("Sure?", "Text", {}, {{[] { Note("again"); }, "Again"}});
    // PopupNoClose leaves the dialog up after a click, so the same action can run again; Close
    // ends it.
    for (int i = 0; i < 2; i++) dialog.buttons[0].button->Click();
    EXPECT_EQ(Told(), "shown again again");
    EXPECT_TRUE(object.activeSelf());
    CommonPopup::Close();
}

TEST_F(SettingsTest, TheLoadingScreenHasATipFromItsSecondTimeOn) {
    Write(
        "UI/Loading.prefab",
        R"({"rect": {}, "UILoading": {"tipsText": "Tip", "tipsBgImage": "Back"}, "children": [{"name": "Tip", "rect": {}, "Text": {}}, {"name": "Back", "rect": {}}]})");
    auto& object = Assets::Get<Template>("UI/Loading.prefab")->Instantiate(canvas);
    auto& screen = *object.GetComponent<UILoading>();
    // The template does not make the object inactive, so it has been hidden in the course of its
    // creation.
    EXPECT_FALSE(object.activeSelf());
    // The first opening has no tip, and the second and third have one. Touches are frozen exactly
    // as long as the screen is up.
    for (bool tip : {false, true, true}) {
        Loading::Open(UILoading::uiLoading, "AppStart");
        EXPECT_TRUE(object.activeInHierarchy() && UICommpont::isFreezed());
        EXPECT_EQ(screen.tipsBgImage->activeSelf(), tip);
        EXPECT_EQ(screen.tipsText->text.empty(), !tip);
        Loading::Close(UILoading::uiLoading, "AppStart");
        EXPECT_FALSE(object.activeSelf() || UICommpont::isFreezed());
    }
    // An empty text from the caller counts as a choice: no tip is picked in its place, although
    // this is not the first opening.
    Loading::Open(UILoading::uiLoading, "End", {std::string()});
    EXPECT_FALSE(screen.tipsBgImage->activeSelf());
    Loading::Close(UILoading::uiLoading, "End");
    // The player is brought elsewhere while a level is being saved.
    Loading::Open(UILoading::uiLoading, "Save", {"Writing", "Please wait"});
    EXPECT_EQ(screen.tipsText->text, "Writing\nPlease wait");
    // Another loading with its own name opens and closes in between and must not end the one
    // called "Save".
    Loading::Open("PlayerFlash", "PlayerFlash");
    Loading::Close("PlayerFlash", "PlayerFlash");
    EXPECT_TRUE(object.activeSelf());
    Loading::Close(UILoading::uiLoading, "Save");
    EXPECT_FALSE(object.activeSelf() || UICommpont::isFreezed());
}

TEST_F(SettingsTest, OnlyTheModelThatIsWantedLastIsShown) {
    // Inactive until the camera and the lights are assigned, so UI3DShow has its fields when it
    // first becomes active.
    auto& preview = SceneObject::Create("Preview", nullptr, false);
    auto& show = preview.AddComponent<UI3DShow>();
    auto part = [&] { return Ref<SceneObject>(SceneObject::Create("Part", &preview, false)); };
    show.camera = part()->AddComponent<Camera>();
    show.ShowLightCamera = part(), show.propLight = part(), show.monsterAtlasLight = part();
    preview.SetActive(true);
    auto first = New<Model>(), second = New<Model>();
    auto object = [] { return Ref<SceneObject>(SceneObject::Create("Model")); };
    auto sword = object(), bell = object();
    // The second request replaces the first before either model has come. When the first model
    // arrives late, it has to be hidden and not shown beside the second.
    UI3DShow::OnShow("BagUI", Ref<IModelObject>(first.Get()), UI3DShowSourceType::Prop);
    UI3DShow::OnShow("BagUI", Ref<IModelObject>(second.Get()), UI3DShowSourceType::Prop);
    EXPECT_TRUE(UICommpont::isFreezed() && show.propLight->activeSelf() &&
                show.camera->sceneObject().activeSelf());
    second->arrived(bell);
    first->arrived(sword);
    EXPECT_TRUE(bell->activeSelf());
    EXPECT_FALSE(sword->activeSelf() || UICommpont::isFreezed());
    UI3DShow::OnRotateModel("BagUI", {-10, 0});
    EXPECT_GT(bell->transform().eulerAngles().y, 0);

    // Another screen takes the preview over, so the later OnClose from "BagUI" no longer concerns
    // it and must leave model, light and camera on.
    UI3DShow::OnShow("WeaponUpgradeUI", Ref<IModelObject>(second.Get()), UI3DShowSourceType::Prop);
    second->arrived(bell);
    UI3DShow::OnClose("BagUI");  // it makes way for the other
    EXPECT_TRUE(bell->activeSelf() && show.propLight->activeSelf() &&
                show.camera->sceneObject().activeSelf());
    UI3DShow::OnClose("WeaponUpgradeUI");

    // Closed before its model has come: the late arrival must neither show itself nor turn the
    // camera on again.
    UI3DShow::OnShow("BagUI", Ref<IModelObject>(first.Get()), UI3DShowSourceType::Monster);
    UI3DShow::OnClose("BagUI");
    first->arrived(sword);
    EXPECT_FALSE(sword->activeSelf() || bell->activeSelf() || show.camera->sceneObject().activeSelf());
}

TEST_F(SettingsTest, AnAttributeHasTheNameOfTheLastRowThatFits) {
    AttributeLanguage names;
    // Order matters, as the later of two fitting rows wins: 2 finds "3" and not "2". For 4 just
    // the row with 15 fits; as bits, 15 contains 4 and 2 does not.
    names.configs = {{"hp", 15, "1"}, {"gunAtt", 15, "2"}, {"gunAtt", 2, "3"}};
    EXPECT_EQ(names.GetAttKey("gunAtt", 2), "3");
    EXPECT_EQ(names.GetAttKey("gunAtt", 4), "2");
    EXPECT_EQ(names.GetAttKey("luck", 2), "");
}

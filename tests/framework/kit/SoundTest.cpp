/*
 * Plays silent recordings through AudioManager and checks what becomes of the voices, the pooled
 * AudioSourceProxy objects that play them: when they end, pause, resume, return to the pool and
 * are muffled by rooms. The fixture writes the prefab, mixer, table of sounds and wave files
 * before AudioManager::Init(), then waits until loading is done and the pool has filled. A test
 * starts a sound, lets Heard() wait for its recording, steps frames of a tenth of a second and
 * reads status and source. Lengths of 1 and 2 s serve both as clocks and to tell recordings apart.
 */
#include <set>

#include "../core/CoreTest.h"
#include "engine/audio/Audio.h"
#include "engine/physics/CharacterController.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/kit/AudioEnvironment.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/AudioRoom.h"
#include "framework/kit/KitClasses.h"
#include "framework/kit/PlayerEar.h"

namespace {

struct SoundTest : CoreTest {
    void SetUp() override {
        CoreTest::SetUp();
        AddKitClasses();
        // The 30 is what a voice has by itself; tests look for it to see that a pooled or added
        // voice carries the prefab's values.
        Write("AudioCompont/AudioPrefab.prefab",
              R"({"AudioSource": {"maxDistance": 30}, "AudioSourceProxy": {}})");
        // Only Environment has an inPause value; wind, in that group, plays on through PauseAll(),
        // while bell, in Sound, is held.
        Write("AudioData/Mixer/Mixer.mixer", R"({"groups": {"Sound": {}, "Environment": {"inPause": -8}}})");
        // Several entries stand for a case: steps takes its recordings in turn, lost names a file
        // that isn't written, drum has no paths but files that match its name, and empty has
        // neither paths nor files.
        Write("AudioData/AudioData.asset", R"({"class": "AudioDataSO", "units": [
            {"name": "bell", "mixerName": "Sound", "paths": [{"path": "One.wav"}]},
            {"name": "wind", "mixerName": "Environment", "paths": [{"path": "Two.wav"}]},
            {"name": "steps", "rule": "Sequence", "paths": [{"path": "One.wav"}, {"path": "Two.wav"}]},
            {"name": "song", "paths": [{"path": "Two.wav"}]},
            {"name": "lost", "paths": [{"path": "Lost.wav"}]},
            {"name": "drum"}, {"name": "empty"}]})");
        WriteSilence("One.wav", 1);
        WriteSilence("Two.wav", 2);
        for (int i : {1, 2}) WriteSilence("Sounds/drum" + std::to_string(i) + ".ogg", i);
        auto process = New<AsyncLoadProcess>();
        AudioManager::Init(process);
        for (int i = 0; i < 20 && !process->IsDone(); i++) Frames(1);
        ASSERT_TRUE(process->IsDone());
        Frames(60);  // the pool fills
    }

    // Builds a WAV of 16-bit mono samples, all zero: one second at 8000 Hz is 16000 bytes of data,
    // and the RIFF size is 36 more for the header that follows it.
    void WriteSilence(const std::string& name, int seconds) {
        constexpr uint32_t rate = 8000;
        uint32_t size = rate * 2 * uint32_t(seconds);
        auto number = [](uint32_t value, int bytes) { return std::string((char*)&value, size_t(bytes)); };
        Write(name, "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
                        number(rate, 4) + number(rate * 2, 4) + number(2, 2) + number(16, 2) + "data" +
                        number(size, 4) + std::string(size, 0));
    }
    // Until its sound has been loaded.
    Ref<AudioSourceProxy> Heard(const Ref<AudioSourceProxy>& voice) {
        for (int i = 0; i < 20 && voice->status() == AudioSourceStatus::Loading; i++) Frames(1, 0);
        EXPECT_EQ(voice->status(), AudioSourceStatus::Playing);
        return voice;
    }
    // A room of 4 m around this place, with one opening at each end.
    AudioRoom& Room(const Vector3& center) {
        // Created inactive, so that the collider, preset and portals are all in place when
        // SetActive(true) starts the room.
        auto& object = SceneObject::Create("Room", nullptr, false);
        object.layer = 2;
        object.transform().position(center);
        auto& box = object.AddComponent<BoxCollider>();
        box.size = {4, 4, 4};
        box.isTrigger = true;
        auto& room = object.AddComponent<AudioRoom>();
        room.reverbPreset = ReverbPreset::WoodenRoom;
        for (int id : {1, 2}) {
            auto& portal = SceneObject::Create("Door", &object).AddComponent<AudioRoomPortal>();
            // Portal 1 lies on the lower z side and 2 on the higher: in a room at z 10 they stand
            // at 8 and 12, so 1 is nearer to a player at 0.
            portal.transform().localPosition({0, 0, id == 1 ? -2.0f : 2.0f});
            portal.portalId = id;
            room.portals.push_back(portal);
        }
        object.SetActive(true);
        return room;
    }
    PlayerEar& Player(const Vector3& place) {
        auto& player = SceneObject::Create("Player");
        player.layer = MaskLayer::Playerlayer;
        player.transform().position(place);
        player.AddComponent<CharacterController>();
        // The ear sits on a child of the body with the collider, so tests move its parent to walk
        // the player.
        return SceneObject::Create("Eyes", &player).AddComponent<PlayerEar>();
    }
    static bool IsMuffled(AudioSourceProxy& voice) {
        bool quiet = voice.GetVolume() < 1, dull = voice.source->lowPassCutoff < 22000;
        EXPECT_EQ(quiet, dull);
        return quiet;
    }
    void ListenTo(AudioSourceProxy& voice) {
        voice.OnComplete([] { Note("complete"); }).OnStop([] { Note("stop"); }).OnStepComplete([] {
            Note("again");
        });
    }
};

}  // namespace

TEST_F(SoundTest, AVoiceEndsWithItsClipAndGoesBack) {
    auto bell = Heard(AudioManager::Play("bell", Vector3{1, 2, 3}));
    ListenTo(*bell);
    EXPECT_EQ(bell->transform().position(), Vector3(1, 2, 3));
    EXPECT_EQ(bell->source->mixerGroup->name, "Sound");
    TimeHelper::SetTimeScale(0.1f, 0);  // slow motion doesn't hold sounds
    Frames(9);
    EXPECT_EQ(Told(), "");
    Frames(2);
    EXPECT_EQ(Told(), "stop complete");
    EXPECT_EQ(bell->status(), AudioSourceStatus::Pool);

    auto kept = Heard(AudioManager::Play("bell", Vector3(), AudioFlag::ManualRecycle));
    // Kept by its caller, an ended voice goes to None and not to Pool, and can be handed to Play()
    // again as its last argument.
    Frames(11);
    EXPECT_EQ(kept->status(), AudioSourceStatus::None);
    auto& walker = SceneObject::Create("walker");
    EXPECT_EQ(AudioManager::Play("bell", walker.transform(), AudioFlag::None, "", kept), kept);

    auto loop = Heard(AudioManager::PlayUI("bell", true));
    ListenTo(*loop);
    // 2.1 s hold two full rounds of a clip of 1 s; a loop tells neither stop nor complete.
    Frames(21);
    EXPECT_EQ(Told(), "again again");
    EXPECT_EQ(faults, std::vector<std::string>());
}

TEST_F(SoundTest, APauseHoldsTheWorldButNotTheScreens) {
    auto world = Heard(AudioManager::Play("bell", Vector3())), screen = Heard(AudioManager::PlayUI("bell"));
    auto silenced = Heard(AudioManager::Play("bell", Vector3()));
    silenced->Pause();
    auto ended = Heard(AudioManager::Play("bell", Vector3()));
    auto wind = Heard(AudioManager::Play("wind", Vector3(), AudioFlag::Loop));
    auto lock = Heard(AudioManager::Play("bell", Vector3(), AudioFlag::InPause));
    AudioManager::PauseAll();
    EXPECT_EQ(wind->status(), AudioSourceStatus::Playing) << "the surroundings go on";
    EXPECT_EQ(lock->status(), AudioSourceStatus::Playing);
    // Gives a voice that PauseAll() had held back to the pool, and the next Play() hands out the
    // same one. ResumeAll() mustn't take the new owner's pause for its own, so it can't go by the
    // voice alone.
    ended->Stop(true);
    auto next = Heard(AudioManager::Play("bell", Vector3()));
    EXPECT_EQ(next, ended) << "the same voice has a new owner";
    next->Pause();
    EXPECT_EQ(world->status(), AudioSourceStatus::Pause);
    EXPECT_EQ(screen->status(), AudioSourceStatus::Playing);
    Frames(11);
    EXPECT_EQ(screen->status(), AudioSourceStatus::Pool);
    auto late = Heard(AudioManager::Play("bell", Vector3()));
    Frames(11);
    // A voice begun during the pause reports Playing, but 1.1 s don't use up its clip of 1 s; it
    // ends only after ResumeAll().
    EXPECT_EQ(late->status(), AudioSourceStatus::Playing);
    AudioManager::ResumeAll();
    EXPECT_EQ(world->status(), AudioSourceStatus::Playing);
    for (auto& voice : {silenced, next})
        EXPECT_EQ(voice->status(), AudioSourceStatus::Pause) << "by its owner";
    Frames(11);
    EXPECT_EQ(world->status(), AudioSourceStatus::Pool);
    EXPECT_EQ(late->status(), AudioSourceStatus::Pool);
}

TEST_F(SoundTest, AListenerMayPlayItsVoiceAgainOrEndIt) {
    auto& walker = SceneObject::Create("walker");
    auto bell = Heard(AudioManager::Play("bell", Vector3()));
    bell->OnComplete([&, again = true]() mutable {
        // std::exchange yields true the first time and false after that, so the voice is replayed
        // once. The replay comes from inside its own completion, which mustn't return the voice to
        // the pool afterwards.
        if (std::exchange(again, false))
            AudioManager::Play("bell", walker.transform(), AudioFlag::None, "", bell);
    });
    Frames(11);
    EXPECT_EQ(bell->status(), AudioSourceStatus::Playing);
    Frames(11);
    EXPECT_EQ(bell->status(), AudioSourceStatus::Pool);

    auto lost = Heard(AudioManager::Play("bell", Vector3()));
    // The listener destroys the voice that is calling it; nothing after the callback may touch it,
    // and the reference then reads as empty.
    lost->OnComplete([&] { AssetLoad::DestroyImmediate(lost->sceneObject()); });
    Frames(11);
    EXPECT_FALSE(lost);
}

TEST_F(SoundTest, AVoiceForgetsTheModelOfItsLastOwner) {
    auto& model = SceneObject::Create("model").AddComponent<AudioSource>();
    model.maxDistance = 7;
    model.pitch = 2;
    auto bell = Heard(AudioManager::Play("bell", model));
    bell->SetLowPass(0);
    EXPECT_EQ(bell->source->maxDistance, 7);
    // Pitch 2 halves the clip of 1 s, so 0.6 s are enough for it to end.
    Frames(6);
    EXPECT_EQ(bell->status(), AudioSourceStatus::Pool);
    EXPECT_EQ(bell->source->maxDistance, 30);
    EXPECT_EQ(bell->source->pitch, 1);
    EXPECT_EQ(bell->source->lowPassCutoff, 22000);
    EXPECT_FALSE(bell->source->clip);
}

TEST_F(SoundTest, WhatWasStoppedOrReplacedWhileLoadingStaysSilent) {
    auto bell = AudioManager::Play("bell", Vector3());
    // The recording arrives after the stop and mustn't start. With false the voice stays out of
    // the pool, in None.
    bell->Stop(false);
    Frames(5);
    EXPECT_EQ(bell->status(), AudioSourceStatus::None);

    AudioManager::PlayMusic("song");  // still loads while the bell, known already, begins
    AudioManager::PlayMusic("bell");
    Frames(5);
    EXPECT_EQ(AudioManager::BGMProxy()->GetCurPlayName(), "bell");
    AudioManager::StopMusic();
    EXPECT_EQ(AudioManager::BGMProxy()->status(), AudioSourceStatus::None);
    AudioManager::PlayMusicFIFO("bell", 0.3f);
    AudioManager::StopMusic();
    Frames(5);
    EXPECT_EQ(AudioManager::BGMProxy()->status(), AudioSourceStatus::None);
}

TEST_F(SoundTest, MusicGoesOnWhereItWasLeft) {
    AudioManager::PlayMusic("song");
    Frames(12);
    AudioManager::PlayMusic("bell");
    Frames(3);
    AudioManager::PlayMusic("song");
    Frames(2);
    // 1.2 s were played before the change; from the beginning again the song would stand near 0.2
    // s, so 0.9 tells the two apart with room for loading.
    EXPECT_GT(AudioManager::BGMProxy()->source->time(), 0.9f);
}

TEST_F(SoundTest, RecordingsFollowTheirRule) {
    float lengths[] = {1, 2, 1};
    for (float length : lengths)
        EXPECT_EQ(Heard(AudioManager::Play("steps", Vector3()))->source->clip->length(), length);
    std::set<float> drums;  // found by their name, and never the same one twice
    for (int i = 0; i < 2; i++)
        drums.insert(Heard(AudioManager::Play("drum", Vector3()))->source->clip->length());
    EXPECT_EQ(drums, (std::set<float>{1, 2}));
    AudioManager::PlayMusic("steps");  // from its beginning
    Frames(3);
    EXPECT_EQ(AudioManager::BGMProxy()->source->clip->length(), 1);
}

TEST_F(SoundTest, GroupsStopTogether) {
    auto one = Heard(AudioManager::Play("bell", Vector3(), AudioFlag::Loop, "rain"));
    auto two = Heard(AudioManager::Play("bell", Vector3(), AudioFlag::Loop, "rain"));
    auto other = Heard(AudioManager::Play("bell", Vector3(), AudioFlag::Loop));
    AudioManager::StopGroup("rain", true);
    EXPECT_EQ(one->status(), AudioSourceStatus::Pool);
    EXPECT_EQ(two->status(), AudioSourceStatus::Pool);
    EXPECT_EQ(other->status(), AudioSourceStatus::Playing);
}

TEST_F(SoundTest, OneVoiceMoreIsLikeTheOthers) {
    Ref<AudioSourceProxy> voice;
    for (int i = 0; i < 60; i++) voice = AudioManager::Play("bell", Vector3(), AudioFlag::Loop);
    EXPECT_EQ(voice->source->maxDistance, 30);
}

TEST_F(SoundTest, WhatCannotBeHeardGivesItsVoiceBack) {
    int before = ObjectPool::GetPool("AudioCompont/AudioPrefab.prefab", nullptr)->GetActivePoolCount();
    EXPECT_FALSE(AudioManager::Play("unknown", Vector3()));
    EXPECT_FALSE(AudioManager::Play("empty", Vector3()));
    AudioManager::Play("lost", Vector3());
    // Play() itself refuses unknown and empty, but lost fails only when its file is loaded, so it
    // needs frames before the counts are compared.
    Frames(5);
    EXPECT_GE(faults.size(), 3u);
    EXPECT_EQ(ObjectPool::GetPool("AudioCompont/AudioPrefab.prefab", nullptr)->GetActivePoolCount(), before);

    auto kept = Heard(AudioManager::Play("bell", Vector3(), AudioFlag::ManualRecycle));
    Frames(11);
    auto& walker = SceneObject::Create("walker");
    for (auto name : {"unknown", "lost"}) {
        EXPECT_EQ(AudioManager::Play(name, walker.transform(), AudioFlag::None, "", kept), kept);
        Frames(5);
        EXPECT_EQ(kept->status(), AudioSourceStatus::None) << "who keeps a voice doesn't lose it";
    }
}

TEST_F(SoundTest, ARoomMufflesUntilItsNearestDoorOpensOrOneIsInside) {
    auto& room = Room({0, 0, 10});
    auto& ear = Player({0, 0, 0});
    auto bell = Heard(AudioManager::Play("bell", Vector3(0, 0, 10), AudioFlag::Loop));
    auto outside = Heard(AudioManager::Play("bell", Vector3(0, 0, 5), AudioFlag::Loop));
    Frames(1);
    EXPECT_TRUE(IsMuffled(*bell));
    EXPECT_FLOAT_EQ(bell->GetVolume(), 0.3f);
    // Open sound has a cutoff of 22000; muffled, it keeps 0.2 of the range above 500: 500 + 4300 =
    // 4800.
    EXPECT_FLOAT_EQ(bell->source->lowPassCutoff, 500 + 0.2f * 21500);
    EXPECT_FALSE(IsMuffled(*outside));

    struct Case {
        int door;
        bool opens, muffled;
    };
    // The steps build on each other: door 2 at z 12 is the farther one and changes nothing, 7
    // belongs to no portal, 1 at z 8 decides, and closing 2 leaves it open.
    for (auto [door, opens, muffled] :
         {Case{2, true, true}, {7, true, true}, {1, true, false}, {2, false, false}, {1, false, true}}) {
        EventCenter::Dispatch(Events::OnOpenCloseRoomPortal, door, opens);
        Frames(1);
        EXPECT_EQ(IsMuffled(*bell), muffled) << door << opens;
    }

    auto& player = ear.transform().parent()->sceneObject();
    player.transform().position({0, 0, 10});
    Frames(2);
    EXPECT_FALSE(IsMuffled(*bell));
    EXPECT_EQ(ear.reverbZone->reverbPreset, ReverbPreset::WoodenRoom);
    player.transform().position({0, 0, 0});
    Frames(2);
    EXPECT_TRUE(IsMuffled(*bell));
    EXPECT_EQ(ear.reverbZone->reverbPreset, ReverbPreset::Off);

    bell->transform().position({0, 0, 5});  // carried out
    Frames(1);
    EXPECT_FALSE(IsMuffled(*bell));
    EXPECT_FALSE(bell->belongRoom);
    bell->transform().position({0, 0, 10});
    Frames(1);
    EXPECT_TRUE(IsMuffled(*bell));
    room.sceneObject().SetActive(false);
    // No frame passes after the room is switched off, so it has to release its voices at once.
    EXPECT_FALSE(IsMuffled(*bell)) << "nothing stays muffled by a room that is no more";
}

TEST_F(SoundTest, TheEchoIsThatOfTheRoomOneCameIntoLast) {
    Room({0, 0, 10});
    auto& next = Room({0, 0, 13.5f});  // alike, and they overlap
    auto& ear = Player({0, 0, 0});
    auto& player = *ear.transform().parent();
    // The rooms reach from 8 to 12 and from 11.5 to 15.5. At 11.8 the player is in both; at 14.5
    // the first is left, and that mustn't switch off the echo of the second, though the presets
    // are equal.
    for (auto [z, echo] : {std::pair(10.0f, ReverbPreset::WoodenRoom),
                           {11.8f, ReverbPreset::WoodenRoom},
                           {14.5f, ReverbPreset::WoodenRoom},
                           {20.0f, ReverbPreset::Off}}) {
        player.position({0, 0, z});
        Frames(2);
        EXPECT_EQ(ear.reverbZone->reverbPreset, echo) << z;
    }
    player.position({0, 0, 14.5f});
    Frames(2);
    next.sceneObject().SetActive(false);
    EXPECT_EQ(ear.reverbZone->reverbPreset, ReverbPreset::Off) << "its scene is gone";
}

TEST_F(SoundTest, MusicAndButtonsAreInNoRoom) {
    Room({0, 0, 0});
    Player({0, 0, 20});
    AudioManager::PlayMusic("song");
    auto button = Heard(AudioManager::PlayUI("bell", true));
    Frames(2);
    // A world voice in this closed room would be muffled for a player outside it; these two count
    // as belonging to no room.
    EXPECT_FALSE(IsMuffled(*button));
    EXPECT_FALSE(IsMuffled(*AudioManager::BGMProxy()));
}

TEST_F(SoundTest, AnEnvironmentIsHeardOnlyInside) {
    auto& object = SceneObject::Create("Brook", nullptr, false);
    object.AddComponent<BoxCollider>().isTrigger = true;
    auto& brook = object.AddComponent<AudioEnvironment>();
    brook.envAudioName = "bell";
    object.SetActive(true);
    auto& player = *Player({0, 0, 10}).transform().parent();
    Frames(5);
    EXPECT_TRUE(brook.modelSource->isPlaying());
    // Outside it plays on at volume 0 and isn't stopped, so entering only has to raise the volume.
    EXPECT_EQ(brook.modelSource->volume, 0);
    player.position({0, 0, 0});
    Frames(2);
    EXPECT_EQ(brook.modelSource->volume, 1);
    player.position({0, 0, 10});
    Frames(2);
    EXPECT_EQ(brook.modelSource->volume, 0);
}

#pragma once

// Texts by which rooms of the game agree on something. Stored ones never change.

// Who holds the game's pause (BattleController::Pause). Screens hold it under their own name, lessons under
// theirs, requests to the server under those of HttpCache.
namespace PauseKey {
inline constexpr const char* Application = "ApplicationPause";
inline constexpr const char* CommonPopup = "CommonPopup";
inline constexpr const char* GameUIExit = "GameUIExit";
inline constexpr const char* HitPause = "HitPause";
inline constexpr const char* PlayerDeath = "PlayerDeath";
}  // namespace PauseKey

// Entries of the level's save file, and their groups.
namespace SaveKey {
inline constexpr const char* BattleMission = "BattleMission";  // ID of the mission that can be continued
inline constexpr const char* GameTime = "GameTime";            // its play time, in seconds
inline constexpr const char* MissionGroup = "MissionGroup";
inline constexpr const char* Node = "node_";  // and the node's id: its NodeStation
inline constexpr const char* NodeGroup = "Task";
inline constexpr const char* SceneLoad = "SceneLoad";  // names of the added scenes, between "|"
inline constexpr const char* SceneGroup = "currentScene";
}  // namespace SaveKey

// Why the loading screen shows (Loading::Open(UILoading::uiLoading, …)).
namespace LoadingKey {
inline constexpr const char* AppStart = "AppStart";
inline constexpr const char* EnterBattle = "EnterBattle";
inline constexpr const char* ExitBattle = "ExitBattle";
inline constexpr const char* Save = "Save";
}  // namespace LoadingKey

// Scenes of the story that the code itself plays (Player::PlayStoryTimeline), and the preferences that keep
// which of them were seen.
namespace StoryKey {
inline constexpr const char* StandUp = "StandUp";
inline constexpr const char* StandUpSeen = "AnimStandUpComplete";
inline constexpr const char* JumpDownSeen = "JumpDownAnimComplete";
inline constexpr const char* PoPoStory = "PoPoStory";  // also its preference
inline constexpr const char* FirstMonster = "FirstMonster";
}  // namespace StoryKey

namespace ScreenName {
inline constexpr const char* OpenAppUI = "OpenAppUI";
inline constexpr const char* MainUI = "MainUI";
inline constexpr const char* GameUI = "GameUI";
inline constexpr const char* BlackGameUI = "BlackGameUI";
inline constexpr const char* DeadPopUI = "DeadPopUI";
}  // namespace ScreenName

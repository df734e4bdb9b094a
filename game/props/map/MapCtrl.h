#pragma once

#include <array>

#include "framework/core/events/EventTools.h"
#include "framework/core/waits/Voter.h"
#include "framework/data/ISaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/TeachingName.h"
#include "game/props/map/MapSheet.h"
#include "game/props/map/MapSigns.h"

// What the story wants next, in its order: Config/MapMainLineConfig.asset.
class MapMainLineConfig : public Asset {
    LAMPLIT_OBJECT(MapMainLineConfig, (Asset), normalMainLine, hardMainLine)

public:
    struct MapMianLineNode {
        LAMPLIT_DESCRIBE(MapMianLineNode, (), isShowByNode, isLiuSon, wayBack, eventID, until, boosNameKey,
                         effectName, effectPosition, boxColliderCenter, boxColliderSize)
        bool isShowByNode = true;  // its sign is seen
        bool isLiuSon = false;
        int eventID = 0;          // of the level, by which it is done
        std::string until;        // the stretch that nobody needs it in any more
        std::string boosNameKey;  // preference: 1 once it is done
        std::string effectName;   // SceneSignEffect/NAME.prefab
        Vector3 wayBack;          // where who has to pass there for it or a later one is led first
        Vector3 effectPosition, boxColliderCenter{0, 1.5f, 0}, boxColliderSize{3, 3, 3};

        bool isThrough() const;
    };
    std::vector<MapMianLineNode> normalMainLine;  // of the first night
    std::vector<MapMianLineNode> hardMainLine;    // of all others
    const std::vector<MapMianLineNode>& MapMainLineData(int missionId) const {
        return missionId == Mission::firstNight ? normalMainLine : hardMainLine;
    }
};

// The map of a level: what is drawn on it, the five signs that the player can set, and the story's own. A
// sign is one thing, its marker in the world; the map's screen shows where these are.
class MapCtrl : public BattleSystem, public ISaveStore {
    LAMPLIT_OBJECT(MapCtrl, (BattleSystem), loadMainSignEvent)

public:
    using Node = MapMainLineConfig::MapMianLineNode;
    static constexpr int signCount = 5;
    static constexpr const char *MapUiFirstEnterMuxueKey = "MapUiFirstEnterMuxue",
                                *MapUiFirstEnterDongxueKey = "MapUiFirstEnterDongxue";
    static Ref<MapCtrl> Instance() { return BattleController::GetCtrl<MapCtrl>(); }

    Pin<RunTimeAction> loadMainSignEvent;
    MapSheet sheet;
    std::array<Ref<MapSceneSignTriggerHide>, signCount> Obj_SignEffectGroup;  // hidden while not set
    Ref<MapSceneSignTriggerHide> Obj_MainLineSign;
    bool mainLineSignIsAffirm = true;  // the player wants to see it

    // Of the player's signs. Absent while it is not set.
    std::optional<Vector3> SignPlace(int index) const;
    void SetSign(int index, Vector3 place);  // on the ground there
    void CancelCurrentTriggerSignEffect(int index);
    int FiltrateSpaceSign() const;  // the first that is free; -1: none

    const std::vector<Node>& Errands() const;
    const Node* currentShowMainSignNode() const;   // the first that is not done; null when all are
    std::optional<Vector3> MainSignPlace() const;  // where the story's sign hangs, also while it isn't seen
    std::optional<Vector3> WayOn();                // where it will hang, also before the level has begun
    Vector3 HangingPlace(const Node& node, const Vector3& from) const;  // for who stands there
    void ShowMainLineSignEffect();
    void ControlMainSignEffectShow(bool isShow);
    void RefreshMainLineSignIsAffirm(bool isAffirm);
    static bool isInSpecialArea();  // by day no sign is needed

    void BattlePrepare(EnterNodeType enterType) override;
    void OnRestart(EnterNodeType enterType) override;
    void OnNodeEnter(NodeBase& node, EnterNodeType enterType) override;
    void ExitBattle(OutGameStation station) override;
    void OnUpdate() override;
    void Save() override;

    std::string localFileName() const override;
    OptionalText localGroup() const override { return "MapCtrl"; }
    OptionalText localUid() const override { return "MapCtrlSaveData"; }
    std::string GetWriteDate() override;

private:
    void Draw(const MapPiece& piece) { sheet.Draw(piece); }
    void LoadMainSignEvent();
    void LoadObjectives();
    void KnowErrands();
    void RecallErrands();
    void EndErrandsBehind();
    void PlaceMainSign();
    void CreateMainLineSignEffect(const Node& node);
    void CreateSceneSignEffect();
    void ReadData();
    void Listen(int eventId, std::function<void()> answer);
    void OnTeachComplete(TeachingName) { ShowMainLineSignEffect(); }

    EnterNodeType enterType{};
    Pin<MapMainLineConfig> config;
    std::vector<std::pair<int, EventTools::Handler>> listening;
    int latestSign = 0;   // of the main line, that was asked for
    double nextLook = 0;  // for the way to it
    bool isRead = false, knowsErrands = false;
};

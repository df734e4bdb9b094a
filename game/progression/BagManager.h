#pragma once

#include "game/progression/BagItem.h"

enum class PutBagFlag { None = 0, NotAnalystic = 1, NotAudio = 2, NotPizoZi = 4 };  // the last: no notice
LAMPLIT_FLAGS(PutBagFlag)

// The bag. Items come in through PropEntity::GetReward only. It is kept with the level's save; what comes
// outside a level is kept at once.
class BagManager {
public:
    static inline std::vector<Pin<BagItem>> bagList;
    // What came while there was no run to go on with: it waits for the next one, beside what is permanent.
    static inline bool isForNextRun = false;

    static void Init(Pin<AsyncLoadProcess> process);  // start-up step, after the items and the save files
    static void NewGame();                            // only what is permanent stays
    static void InitBagMatch();                       // a level begins
    static void Save();                               // with the level
    static std::vector<std::string> Records();        // of all that is in it
    static void Become(const std::vector<std::string>& records);

    static int PutToBag(const Ref<PropEntity>& entity, int count, int editorid,
                        const std::vector<std::string>& matchStr, PutBagFlag flag);
    static void Use(Ref<BagItem> item);  // as its button in the bag does
    // They give how many were there to take.
    static int ConsumeItem(const Ref<PropEntity>& entity, int count);
    static int ConsumeItem(const Ref<BagItem>& item, int count) { return ConsumeItem(item->entity, count); }
    static int ConsumeItem(int id, int count);

    static int GetBagItemNum(int id);  // of its first entry, which for a stacking item is all there is
    static int GetBagItemNum(const Ref<PropEntity>& entity) { return GetBagItemNum(entity->dbData.ID); }
    static Ref<BagItem> FindItem(int id);
    static Ref<BagItem> FindItem(const Ref<PropEntity>& entity) { return FindItem(entity->dbData.ID); }
    static Ref<BagItem> Match(const Ref<IMatch>& target);  // the first entry that fits it
    static bool HaveBullet();

    static void SetRedPoint(const Ref<RedPoint>& point);
    static void BagSort();
    static void FillIntoByCollectionType(std::vector<std::vector<Ref<BagItem>>>& lists);
};

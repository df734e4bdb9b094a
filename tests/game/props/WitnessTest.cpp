/*
 * Checks that Witness names a thing that has vanished and a shown text without an entry in the
 * language, and is silent before.
 */
#include "game/autoplay/Witness.h"

#include "PropsTest.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Text.h"
#include "framework/ui/Language.h"

TEST_F(PropsTest, SomebodySeesWhatIsMissingAndWhatNobodyHasWritten) {
    Witness witness;
    // The closure keeps its own time, 20 further after each call; only the second look's answer
    // counts.
    auto saidLater = [&, time = 0.0]() mutable {
        witness.Look(time += 10);
        return witness.Look(time += 10);
    };
    auto& creator = Place(31, "TaoGang");
    Enter(creator);
    EXPECT_EQ(saidLater(), "");
    creator.ManualLoadUnloadProps(true);
    World::DestroyNow(creator.props->sceneObject());
    EXPECT_EQ(saidLater(), "thing 31 is missing");
    World::DestroyNow(creator.sceneObject());

    for (auto& one : Canvases::AllSeen())
        if (auto text = one.graphic.As<Text>(); text && one.alpha > 0.5f) {
            text->text = Language::GetContent("no such text");
            break;
        }
    Frames(1);
    EXPECT_NE(saidLater().find("no such text"), std::string::npos);
}

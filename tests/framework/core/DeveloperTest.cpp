/*
 * Checks two aids for developers: the console's two panels, of which ShowDetail shows one at a
 * time, and materials made from a shader's name, which stay empty for an unknown one.
 */
#include "CoreTest.h"
#include "engine/render/Material.h"
#include "framework/core/objects/Tools.h"
#include "framework/core/run/DeveloperAids.h"

TEST_F(CoreTest, TheConsolesPanelsTakeTurns) {
    auto& view = SceneObject::Create("View", &SceneObject::Create("Console"));
    auto &tree = SceneObject::Create("RuntimeHierarchy", &view, false),
         &fields = SceneObject::Create("RuntimeInspector", &view);
    GMHelper::ShowDetail();
    EXPECT_TRUE(tree.activeSelf() && !fields.activeSelf());
    GMHelper::ShowDetail();
    EXPECT_TRUE(!tree.activeSelf() && fields.activeSelf());
}

TEST_F(CoreTest, MaterialsAreMadeForKnownShadersOnly) {
    EXPECT_EQ(Tools::GenerateMaterial("Sheet")->surface, Surface::Sheet);
    EXPECT_FALSE(Tools::GenerateMaterial("Nothing"));
}

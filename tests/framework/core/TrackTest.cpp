/*
 * Checks movement along a track, line and box geometry, scene object helpers, red dots and debug
 * arcs against results worked out by hand. A track keeps its elapsed time from call to call, so
 * the order of the UpdatePosition calls matters. The tests on CoreTest create scene objects and
 * let frames pass before they look at what was destroyed.
 */
#include "CoreTest.h"
#include "engine/object/Layers.h"
#include "engine/render/DebugLines.h"
#include "framework/core/events/RedPoint.h"
#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/objects/Tools.h"
#include "framework/core/space/DrawTools.h"
#include "framework/core/space/ExtendGeometry.h"
#include "framework/core/space/LineTrack.h"

TEST(Track, RunsFromStartToEndAndTellsItOnce) {
    // A negative third argument is the duration: 1 of 2 seconds is half of the way, z 5. Taken as
    // a speed of 2 it would give z 2.
    auto track = New<LineTrack>(Vector3(), Vector3{0, 0, 10}, -2.0f);
    int ends = 0;
    // Adds one only if the track is already inactive when it tells its end.
    track->onComplete.Add([&] { ends += !track->isActive(); });
    EXPECT_EQ(track->UpdatePosition(1), (Vector3{0, 0, 5}));
    EXPECT_EQ(track->direction(), Vector3::forward);
    for (int i = 0; i < 2; i++) EXPECT_EQ(track->UpdatePosition(1), (Vector3{0, 0, 10}));
    EXPECT_EQ(ends, 1);
}

TEST(Track, BendsAndFollowsItsTarget) {
    auto track = New<LineTrack>(Vector3{1, 0, 0}, Vector3{5, 0, 0}, 2);
    track->offset = XYZOffset{{}, XYZOffset::GetMountine(3, 0.5f, 1), {}};
    EXPECT_EQ(track->UpdatePosition(1), (Vector3{3, 3, 0}));
    track->ChangeEndValue({1, 0, 0});  // its start: nothing changes
    EXPECT_EQ(track->endPoint(), (Vector3{5, 0, 0}));
    // A new end keeps the progress: half of the way from z 0 to -8 is -4, and y stays at the peak.
    EXPECT_EQ(track->UpdatePosition(0, {1, 0, -8}), (Vector3{1, 3, -4}));
    // The next step makes it 1.5 of 2 seconds. Two loops turn 0.75 into 1.5, whose fraction 0.5 is
    // the peak again. With the equation z is -1.5, where the straight way would give -6.
    track->equation = UnivariateEquation{1, 0};
    track->loop = 2;  // the hump twice on the way
    EXPECT_EQ(track->UpdatePosition(0.5f), (Vector3{1, 3, -1.5f}));
    track->noEnd = true;
    track->UpdatePosition(10);
    EXPECT_TRUE(track->isActive());
}

TEST(Track, OnTheSpotStaysThere) {
    auto jump = New<LineTrack>(Vector3{4, 1, 4}, Vector3{4, 1, 4}, 1);
    jump->offset = XYZOffset{{}, XYZOffset::GetMountine(2, 0.5f, 1), {}};
    // Without any distance the time still counts: half a second reaches the peak, 1 + 2 = 3, and
    // the second half lands.
    EXPECT_EQ(jump->UpdatePosition(0.5f), (Vector3{4, 3, 4}));
    EXPECT_EQ(jump->UpdatePosition(0.5f), (Vector3{4, 1, 4}));
}

TEST(Geometry, LinesCrossOnlyWithinTheirLength) {
    // Only the first pair crosses. The others share just an end point, would meet at (2, 2) beyond
    // the end of a, lie at different z, or run parallel.
    struct {
        Line a, b;
        bool cross;
        Vector2 at;
    } cases[] = {
        {{{0, 0, 0}, {2, 2, 0}}, {{0, 2, 0}, {2, 0, 0}}, true, {1, 1}},
        {{{0, 0, 0}, {1, 0, 0}}, {{1, 0, 0}, {1, 1, 0}}, false, {}},
        {{{0, 0, 0}, {1, 1, 0}}, {{0, 4, 0}, {4, 0, 0}}, false, {}},
        {{{0, 0, 0}, {2, 2, 0}}, {{0, 2, 1}, {2, 0, 1}}, false, {}},
        {{{0, 0, 0}, {2, 0, 0}}, {{0, 1, 0}, {2, 1, 0}}, false, {}},
    };
    for (auto& one : cases) {
        Vector2 at;
        EXPECT_EQ(Line::IsForcus(one.a, one.b, at), one.cross);
        EXPECT_EQ(ExtendUtil::ToVector3(at), ExtendUtil::ToVector3(one.at));
    }
    EXPECT_TRUE(Line::IsParallel({{}, {1, 0, 0}}, {{0, 1, 0}, {-3, 1, 0}}));
    // A line without length has no direction, so it does not count as parallel.
    EXPECT_FALSE(Line::IsParallel({{1, 1, 1}, {1, 1, 1}}, {{}, {1, 0, 0}}));
    Trangle corner{{0, 0, 0}, {3, 0, 0}, {0, 4, 0}}, flat{{0.1f, 0, 0}, {0.2f, 0, 0}, {0.3f, 0, 0}};
    EXPECT_DOUBLE_EQ(corner.area(), 6);
    // Three points in a row must give a tiny number; NaN would fail here too.
    EXPECT_NEAR(flat.area(), 0, 1e-6);
    Vector2 at;
    EXPECT_TRUE(
        ExtendUtil::Intersect({0, 0, 2, 1}, {1, 0.5f}, {3, 0.5f}, ExtendUtil::Direction2D::Right, at));
    EXPECT_EQ(at.x, 2);
}

TEST(Geometry, BoxesTurnAndMatricesReadBack) {
    Bounds box{{1, 0, 0}, {4, 2, 2}};
    // The quarter turn swaps the half sizes 2 and 1 of x and z: the box then covers x 0 to 2 and z
    // -2 to 2.
    auto quarter = Quaternion::Euler(0, 90, 0);
    EXPECT_TRUE(ExtendUtil::ContainPoint(box, {1, 0, 1.99f}, quarter));
    EXPECT_FALSE(ExtendUtil::ContainPoint(box, {2.5f, 0, 0}, quarter));
    EXPECT_TRUE(ExtendUtil::ContainPoint(box, {3, 1, 1}, {}));  // on an edge
    EXPECT_TRUE(Tools::ContainRotateBounds(box, Vector3{10, 0, 0}, {}, {13, 0, 0}));
    // The centre turns along, from x 1 to z -1, so the box reaches down to z -3.
    EXPECT_TRUE(
        Tools::ContainRotateBounds(box, Vector3{10, 0, 0}, quarter, {10, 0, -2.9f}));  // it turns as a whole
    // A half turn has a w of zero, where a conversion dividing by w would fail. The scale of 2
    // must not leak into the rotation.
    for (auto turn : {Quaternion(), quarter, Quaternion::Euler(0, 180, 0), Quaternion::Euler(30, 200, 70)})
        EXPECT_EQ(ExtendUtil::GetRotation(Matrix::Compose({1, 2, 3}, turn, {2, 2, 2})), turn);
    EXPECT_EQ(ExtendUtil::HorizonDistance({}, {3, 10, 4}), 5);
    auto both = Tools::PlusBounds({{{0, 0, 0}, {2, 2, 2}}, {{5, 0, 0}, {2, 4, 2}}});
    EXPECT_EQ(both.size, (Vector3{7, 4, 2}));
}

TEST_F(CoreTest, ObjectsAreFoundPlacedAndMarked) {
    auto& root = SceneObject::Create("A").transform();
    root.position({5, 0, 0});
    auto& child = ExtendUtil::FindOrNew(root, "B");
    EXPECT_EQ(&ExtendUtil::FindOrNew(root, "B"), &child);
    // FindOrNew leaves a new child at the world's origin, NewChild puts it where its parent is.
    EXPECT_EQ(child.position(), Vector3());
    EXPECT_EQ(ExtendUtil::NewChild(root, "C").position(), root.position());
    EXPECT_EQ(ExtendUtil::GetPathInScene(child), "A/B");
    EXPECT_EQ(ExtendUtil::GetPathInScene(child, &root), "B");
    // With B inactive the helpers differ: SetLayer still reaches it, SetTag passes it over.
    child.sceneObject().SetActive(false);
    ExtendUtil::SetLayer(root, "Monster", true);
    ExtendUtil::SetTag(root, "Door", true);
    EXPECT_EQ(child.sceneObject().layer, Layers::Find("Monster"));
    EXPECT_EQ(child.sceneObject().tag, "");
    EXPECT_EQ(root.Child(1).sceneObject().tag, "Door");
    EXPECT_TRUE(ExtendUtil::GetNameChild(root, "B", true));
    EXPECT_FALSE(ExtendUtil::GetNameChild(root, "B", false));
    // The operands are swapped, which sorts by descending name and brings C before B.
    auto byName = [](auto& a, auto& b) { return b->sceneObject().name.compare(a->sceneObject().name); };
    ExtendUtil::Sort(root, byName, std::vector<Ref<Transform>>{child, root.Child(1)});
    EXPECT_EQ(root.Child(0).sceneObject().name, "C");

    // A destroyed parent is ignored without a report, so the one fault below comes from OnActive.
    Ref<Transform> gone = ExtendUtil::AddEmptyChild(root, "gone");
    World::Destroy(gone->sceneObject());
    ExtendUtil::SetParentZero(child, gone);
    EXPECT_EQ(child.parent(), &root);
    ExtendUtil::OnActive(gone, true);
    EXPECT_EQ(faults, std::vector<std::string>{"还没找到对象呢,你到底有过对象吗?"});
    ExtendUtil::ClearChild(root);
    Frames(1);
    EXPECT_EQ(root.childCount(), 0);
}

TEST_F(CoreTest, ADotFollowsItsTargetsAndDotsFollowDots) {
    struct Reward : Object, IRedPoint {
        bool waiting = false;
        bool redPointIsOn() const override { return waiting; }
        // The value changes before the event fires, so that listeners asking redPointIsOn get the
        // new one.
        void Set(bool value) { waiting = value, onSwitchStation(); }
    };
    auto daily = New<Reward>(), mission = New<Reward>();
    daily->waiting = true;
    auto& tab = SceneObject::Create("tab", nullptr, false).AddComponent<RedPoint>();
    auto& button = SceneObject::Create("button").AddComponent<RedPoint>();
    tab.SetTarget({Ref<IRedPoint>(daily.Get()), Ref<IRedPoint>(mission.Get())});  // before it was ever shown
    button.SetTarget({Ref<IRedPoint>(&tab)});
    // Although daily is waiting, the tab does not count as on before it is activated.
    EXPECT_FALSE(button.sceneObject().activeSelf());
    tab.sceneObject().SetActive(true);
    EXPECT_TRUE(button.sceneObject().activeSelf());
    daily->Set(false);
    EXPECT_FALSE(tab.sceneObject().activeSelf() || button.sceneObject().activeSelf());
    mission->Set(true);
    EXPECT_TRUE(tab.sceneObject().activeSelf() && button.sceneObject().activeSelf());
    tab.SetTarget({Ref<IRedPoint>(daily.Get())});
    mission->Set(true);
    EXPECT_FALSE(tab.sceneObject().activeSelf());
    // With daily off, only the predicate can light the tab; the event from daily makes it look
    // again.
    tab.SetPredicate([] { return true; });
    daily->Set(false);
    EXPECT_TRUE(button.sceneObject().activeSelf());
    World::Destroy(tab.sceneObject());
    Frames(1);
    EXPECT_FALSE(button.redPointIsOn());
    // The destroyed tab must have left the event of its target, or daily would go on calling it.
    EXPECT_TRUE(daily->onSwitchStation.Empty());
}

TEST(DrawTools, DrawsArcsInStepsOfFiveDegrees) {
    // A quarter is 90 / 5 = 18 lines, and a sector adds its two radii. Given as degrees, 360 draws
    // nothing; the full circle of 72 lines comes from the overload without degrees.
    struct {
        float degrees;
        size_t arc, sector;
    } cases[] = {{0, 0, 0}, {90, 18, 20}, {360, 0, 0}};
    for (auto [degrees, arc, sector] : cases) {
        DebugLines::Clear();
        DrawTools::DrawCircle({}, {}, 1, degrees, {});
        EXPECT_EQ(DebugLines::all().size(), arc);
        DebugLines::Clear();
        DrawTools::DrawSector({}, {}, 1, degrees, {});
        EXPECT_EQ(DebugLines::all().size(), sector);
    }
    DebugLines::Clear();
    DrawTools::DrawCircle({}, {}, 1, {});
    EXPECT_EQ(DebugLines::all().size(), 72u);
    DebugLines::Clear();
}

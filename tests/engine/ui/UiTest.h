/*
 * Gives the tests a fresh canvas, short ways to fill it and a frame loop driven by hand. SetUp
 * makes the canvas and TearDown empties the engine's shared state, so tests do not see each
 * other's objects. Make and Add build elements, Finger and Tap play touches through Frame, and
 * Hits asks what lies at a point.
 */
#pragma once

#include <gtest/gtest.h>

#include "Checkout.h"
#include "engine/asset/Assets.h"
#include "engine/input/Input.h"
#include "engine/object/World.h"
#include "engine/platform/Screen.h"
#include "engine/time/Time.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Image.h"

// A canvas of the reference size on a screen of the same size: one unit is one pixel.
struct UiTest : testing::Test {
    void SetUp() override {
        // A static is initialised once in a process, so classes and the asset root are added for
        // the first test and have to outlast every TearDown.
        static bool known = [] {
            Engine::Classes::Add<Engine::Transform>();
            Engine::AddAssetClasses();
            Engine::AddUiClasses();
            Engine::Assets::AddRoot(InCheckout("content/bundles"));
            return true;
        }();
        (void)known;
        // Set anew each time, since tests change the size and TearDown does not restore it.
        Engine::Screen::SetSize(1920, 1080);
        canvas = &Engine::SceneObject::Create<Engine::RectTransform>("Canvas");
        canvas->AddComponent<Engine::Canvas>();
    }
    void TearDown() override {
        Engine::Tweens::Clear();
        Engine::World::Clear();
        Engine::Canvases::Clear();
        Engine::Assets::Clear();
        Engine::Input::Clear();
        Engine::Time::Reset();
    }

    // Held by the lower left corner of its parent.
    Engine::RectTransform& Make(const std::string& name, Engine::Rect where,
                                Engine::SceneObject* parent = nullptr) {
        auto& object = Engine::SceneObject::Create<Engine::RectTransform>(name, parent ? parent : canvas);
        auto& rect = static_cast<Engine::RectTransform&>(object.transform());
        rect.Fasten(Engine::Hold::BottomLeft);
        rect.anchoredPosition({where.x, where.y});
        rect.sizeDelta({where.width, where.height});
        return rect;
    }
    template <class T>
    T& Add(const std::string& name, Engine::Rect where, Engine::SceneObject* parent = nullptr) {
        auto& object = Make(name, where, parent).sceneObject();
        // Controls draw nothing themselves, so they get an Image to be seen and touched. It comes
        // first, so it is there when T is added.
        if (!std::is_base_of_v<Engine::Graphic, T>) object.AddComponent<Engine::Image>();
        return object.AddComponent<T>();
    }

    // The order matters: touches meet the layout of the frame before, while the layout at the end
    // takes in what steps and tweens have changed.
    static void Frame(float seconds = 0.02f) {
        Engine::Time::Advance(seconds);
        Engine::Input::Update();
        Engine::Canvases::DispatchTouches();
        Engine::World::RunFrameSteps();
        Engine::Tweens::Update();
        Engine::World::RunAfterFrameSteps();
        Engine::Canvases::LayOut();
        Engine::World::EndFrame(seconds);
    }
    // The finger stays down through later frames until a call with down set to false.
    static void Finger(float x, float y, bool down = true, int finger = 0) {
        Engine::Input::SetFinger(finger, {x, y}, down);
        Frame();
    }
    static void Tap(float x, float y) {
        Finger(x, y);
        Finger(x, y, false);
    }
    static std::string Hits(float x, float y) {
        Engine::Canvases::LayOut();
        std::string all;
        for (auto& hit : Engine::Canvases::HitTest({x, y})) all += hit->name + " ";
        return all;
    }

    Engine::SceneObject* canvas = nullptr;
};

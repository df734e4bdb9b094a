/*
 * Tests calls by event at two levels: EventCenter with plain listeners, and the senders and
 * receivers that a level wires together by key. Listener and Lever note what reaches them, and a
 * Lever plays both sides at once, so Told shows who was called, in which order and with which
 * arguments. A last test covers GlobleTrigger, which keeps a message until someone asks for it.
 */
#include "CoreTest.h"
#include "framework/core/events/EventReceiver.h"
#include "framework/core/events/EventSender.h"
#include "framework/core/events/GlobleTrigger.h"

namespace {

struct Listener : Object {
    explicit Listener(std::string name) : name(std::move(name)) {}
    std::string name;
    // Runs after the note, so a test can change the listeners, dispatch again or throw in the
    // middle of a dispatch.
    std::function<void()> act;
    void On(const std::string& text) {
        Note(name + ":" + text);
        if (act) act();
    }
};

// Sends and receives; written as level designers wire it.
struct Lever : Component, IEventSender, IEventReceiver {
    std::vector<EventSender> senders;
    std::vector<Pin<EventReceiver>> receivers;

    std::vector<EventSender>& sender() override { return senders; }
    bool TryPredicate(SendEventCondition, const std::vector<std::string>& now,
                      const std::vector<std::string>& wanted) override {
        return now == wanted;
    }
    int key() const override { return 7; }
    const std::vector<Pin<EventReceiver>>& receiver() const override { return receivers; }
    void RunLogical(const LevelAction& action) override {
        Note(EnumName(action.logical) + std::to_string(int(action.flag)) + action.senderArg +
             (action.args.empty() ? "" : action.args[0]));
        if (action.logical == RunLogicalName::Destroy) World::Destroy(sceneObject());
    }
    void EventCallback(int id, Ref<IEventCallback>) override { Note("told" + std::to_string(id)); }
};

}  // namespace

TEST_F(CoreTest, AnEventCallsThoseWhoListenedWhenItBegan) {
    auto a = New<Listener>("a"), b = New<Listener>("b"), c = New<Listener>("c");
    auto listen = [](Pin<Listener> who) { EventCenter::Register(Events::piao, {who.Get(), &Listener::On}); };
    for (auto& who : {a, b, a}) listen(who);  // again: moves to the end
    b->act = [&] {
        EventCenter::UnRegister(Events::piao, {a.Get(), &Listener::On});
        listen(c);
        if (std::exchange(b->act, nullptr)) EventCenter::Dispatch(Events::piao, "inner");
    };
    EventCenter::Dispatch(Events::piao, "1");
    // The outer call keeps its list of b and a: a still hears 1 although b has removed it, and c
    // does not. The inner call takes a new list and reaches b and c.
    EXPECT_EQ(Told(), "b:1 b:inner c:inner a:1");

    c->act = [] { throw std::runtime_error("c fell"); };
    listen(a);
    // The exception reaches the caller, and a, who comes after c, misses the event; the next
    // dispatch reaches all three again.
    EXPECT_THROW(EventCenter::Dispatch(Events::piao, "2"), std::runtime_error);
    EXPECT_EQ(Told(), "b:2 c:2");
    c->act = nullptr;
    EventCenter::Dispatch<std::string>("piao", "3");  // the same event by its name
    EXPECT_EQ(Told(), "b:3 c:3 a:3");
}

// It leaves at the end of the frame, but its parts are gone already.
TEST_F(CoreTest, WhoIsDestroyedHearsNoEvent) {
    struct Bar : Component {
        void On(const std::string& text) { Note(text); }
    };
    auto& bar = SceneObject::Create("bar").AddComponent<Bar>();
    EventCenter::Register(Events::piao, {&bar, &Bar::On});
    EventCenter::Dispatch(Events::piao, "here");
    World::Destroy(bar.sceneObject());
    // No frame has passed since Destroy, so this shows that the listener is dropped without
    // UnRegister or a frame's end.
    EventCenter::Dispatch(Events::piao, "gone");
    EXPECT_EQ(Told(), "here");
    EXPECT_EQ(EventCenter::listeners(), 0u);
}

TEST_F(CoreTest, AKeyMadeAtRunTimeKeepsTheTypesOfItsFirstUse) {
    // It takes numbers of whatever type and count, so the errors below come from the key and not
    // from the call.
    auto note = [](auto... values) { ((Note(std::to_string(values))), ...); };
    // The same lambda in two callbacks: they count as two, so removing one leaves the other to
    // hear 6.
    Callback<int> one = note, two = note;
    EventCenter::UnRegister<int>("fresh", one);
    EventCenter::Register<int>("fresh", one);
    EventCenter::Register<int>("fresh", two);
    EXPECT_THROW((EventCenter::Register<int, int>("fresh", note)), std::logic_error);
    EXPECT_THROW(EventCenter::Dispatch<float>("fresh", 1.0f), std::logic_error);
    EXPECT_THROW(EventCenter::Dispatch("fresh"), std::logic_error);
    EventCenter::Dispatch<int>("fresh", 5);
    EventCenter::UnRegister<int>("fresh", one);
    EventCenter::Dispatch<int>("fresh", 6);
    EXPECT_EQ(Told(), "5 5 6");
}

TEST_F(CoreTest, WiredObjectsAnswerAsOftenAsTheyShould) {
    struct {
        // Of five sends, -1 answers all, and a count from 0 up answers once more than it says: 0
        // gives 1, and 1 gives 2.
        int count, answers;
    } cases[] = {{-1, 5}, {0, 1}, {1, 2}};
    auto& lever = SceneObject::Create("lever").AddComponent<Lever>();
    for (auto [count, answers] : cases) {
        auto receiver = New<EventReceiver>();
        receiver->eventKey = 7;
        receiver->receiveCount = count;
        receiver->logical = {{false, RunLogicalName::On, {"x"}}};
        receiver->InitReceiver(Ref<IEventReceiver>(&lever));
        receiver->ResetValue();  // listens once all the same
        for (int round = 1; round <= 2; round++) {
            for (int i = 0; i < 5; i++) EventTools::SendEvent(7, "", nullptr);
            auto told = Told();
            // An answer is noted as On1x, so counting the letter O counts answers.
            EXPECT_EQ(std::count(told.begin(), told.end(), 'O'), answers) << count;
            receiver->ResetValue();
        }
        receiver->Dispose();
    }
    EventTools::SendEvent(7, "", nullptr);
    EXPECT_EQ(Told(), "");
}

TEST_F(CoreTest, AWiredObjectThatEndsHoldsUpNobody) {
    std::vector<Pin<EventReceiver>> receivers;
    for (auto logical : {RunLogicalName::Destroy, RunLogicalName::On}) {
        auto& lever = SceneObject::Create("lever").AddComponent<Lever>();
        auto receiver = receivers.emplace_back(New<EventReceiver>());
        receiver->eventKey = 7;
        receiver->logical = {{false, logical, {}}, {false, RunLogicalName::Lock, {}}};
        receiver->InitReceiver(Ref<IEventReceiver>(&lever));
    }
    for (int i = 0; i < 2; i++) EventTools::SendEvent(7, "", nullptr);
    // The first lever destroys itself, so its Lock is skipped and the second send finds just the
    // other one, which answers both times.
    EXPECT_EQ(Told(), "Destroy1 On1 Lock1 On1 Lock1");
    for (auto& receiver : receivers) receiver->Dispose();
}

TEST_F(CoreTest, ASenderSendsInOrderAndHearsOfEachAction) {
    auto& lever = SceneObject::Create("lever").AddComponent<Lever>();
    for (int key : {7, 8}) {
        auto receiver = New<EventReceiver>();
        receiver->eventKey = key;
        // The leading bool shows in the flag: false notes 1, true notes 3, as in the Lock of key
        // 7.
        receiver->logical = {{false, RunLogicalName::Show, {"x"}}, {key == 7, RunLogicalName::Lock, {}}};
        receiver->InitReceiver(Ref<IEventReceiver>(&lever));
        lever.receivers.push_back(receiver);
    }
    EventSender sender;
    sender.predicateArgs = {"red"};
    // Sent in this order, 8 before 7, although the receiver of 7 was set up first.
    sender.eventKey = {{8, "!"}, {7, ""}};
    sender.TrySendEvent({"red"});  // nobody's yet
    sender.InitSender(Ref<IEventSender>(&lever));
    sender.TrySendEvent({"blue"});
    EXPECT_EQ(Told(), "");
    sender.TrySendEvent({"red"});
    EXPECT_EQ(Told(), "Show1!x told8 Lock1! told8 Show1x told7 Lock3 told7");
}

TEST_F(CoreTest, AMessageLeftForLaterIsDeliveredOnceAndTheFirstStays) {
    GlobleTrigger::AddTrigger("MissionComplete", {1});
    GlobleTrigger::AddTrigger(std::string("MissionComplete"), {2});
    for (int i = 0; i < 2; i++)
        GlobleTrigger::Trigger("MissionComplete", [](const Args& args) { Note(args[0].ToString()); });
    EXPECT_EQ(Told(), "1");
}

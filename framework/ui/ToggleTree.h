#pragma once

#include "engine/ui/Selectable.h"
#include "framework/core/loading/IPoolObject.h"

namespace Module {

LAMPLIT_DEFINE_ENUM(ToggleTreeStation, Off, On, Unactive)

// Tabs with tabs below them. One of the children of a node is on; while the node is not, its children are out
// of use and remember their states.
class ToggleTree : public Selectable, public IPoolObject {
    LAMPLIT_OBJECT(ToggleTree, (Selectable), mark, otherwise, _parent)

public:
    Ref<SceneObject> mark, otherwise;  // seen while it is on, and while it is not

    using Listener = std::function<void(ToggleTreeStation from, ToggleTreeStation to)>;

    virtual void OnAwake() {}
    virtual void OnToggleChanged(ToggleTreeStation from, ToggleTreeStation to) {}  // shows the state
    // There is one listener; another takes its place.
    virtual void AddListener(Listener callback) { onToggleChanged = std::move(callback); }
    template <class... Bound>
    requires(sizeof...(Bound) > 0) void AddListener(
        Callback<ToggleTreeStation, ToggleTreeStation, std::type_identity_t<Bound>...> callback,
        Bound... bound) {
        AddListener(
            Listener([=](ToggleTreeStation from, ToggleTreeStation to) { callback(from, to, bound...); }));
    }

    const Ref<ToggleTree>& parent() const { return m_parent; }
    void parent(const Ref<ToggleTree>& value);
    void AddChild(const Ref<ToggleTree>& child);
    void RemoveChild(const Ref<ToggleTree>& child);
    const std::vector<Ref<ToggleTree>>& children() const { return _children; }
    int layer() const;  // ancestors
    Ref<ToggleTree> root();
    int index() const;

    ToggleTreeStation station() const { return _station; }
    void station(ToggleTreeStation value) { SetStation(false, value); }
    void SetStation(bool forceRefresh, ToggleTreeStation value);
    void NotifyToggleOn(int index, bool forceRefersh = false);
    void NotifyToggleOn(const Ref<ToggleTree>& toggle, bool forceRefersh = false);

    void ReturnToPool() override { onToggleChanged = nullptr; }
    void OnCreated() override;
    void OnPointerUp(PointerEvent& event) override;

private:
    void ShowMarks() const;

    Ref<ToggleTree> _parent;  // as the template says, or the one that it stands directly in
    Ref<ToggleTree> m_parent;
    std::vector<Ref<ToggleTree>> _children;
    ToggleTreeStation _station = ToggleTreeStation::Off, _lastActiveStation = ToggleTreeStation::Off;
    Listener onToggleChanged;
};

}  // namespace Module

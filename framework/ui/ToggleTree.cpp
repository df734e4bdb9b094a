/*
 * Keeps tabs in a tree and passes each change of state through it. Nodes join their parent at
 * creation, and every change ends up in SetStation, whether it comes from a tap, the setter or
 * NotifyToggleOn. SetStation changes the children first, then siblings that are on, and last this
 * node's own marks and listener.
 */
#include "framework/ui/ToggleTree.h"

#include "framework/core/values/ExtendLists.h"

namespace Module {

void ToggleTree::OnCreated() {
    ShowMarks();
    SceneObject* row = sceneObject().parent();
    if (!_parent && row) _parent = row->GetComponent<ToggleTree>();
    if (_parent) parent(_parent);
    // Runs after the node has joined its parent, so an override can already use index(), layer()
    // and root().
    OnAwake();
}

void ToggleTree::ShowMarks() const {
    if (mark) mark->SetActive(_station == ToggleTreeStation::On);
    if (otherwise) otherwise->SetActive(_station != ToggleTreeStation::On);
}

void ToggleTree::parent(const Ref<ToggleTree>& value) {
    // The old parent lets go before the new one takes over, so a node is listed once. Passing the
    // present parent again moves the node to the end: index 0 of 3 becomes 2. An empty value makes
    // it a root.
    if (m_parent) m_parent->RemoveChild(Ref<ToggleTree>(this));
    m_parent = value;
    if (m_parent) m_parent->AddChild(Ref<ToggleTree>(this));
}

void ToggleTree::AddChild(const Ref<ToggleTree>& child) {
    if (!ExtendUtil::Contains(_children, child)) _children.push_back(child);
}

void ToggleTree::RemoveChild(const Ref<ToggleTree>& child) {
    std::erase(_children, child);
}

int ToggleTree::layer() const {
    return m_parent ? m_parent->layer() + 1 : 0;
}

Ref<ToggleTree> ToggleTree::root() {
    return m_parent ? m_parent->root() : Ref<ToggleTree>(this);
}

int ToggleTree::index() const {
    if (!m_parent) return 0;
    auto& list = m_parent->_children;
    auto found = std::find_if(list.begin(), list.end(), [this](auto& node) { return node.Get() == this; });
    // A root also answers 0, so 0 alone does not mean that there is a parent.
    return found == list.end() ? 0 : int(found - list.begin());
}

void ToggleTree::SetStation(bool forceRefresh, ToggleTreeStation value) {
    ToggleTreeStation from = _station;
    // Setting the same state again calls no listener unless forceRefresh is given.
    if (value == from && !forceRefresh) return;
    _station = value;
    // A copy, since the calls below reach listeners that may add or remove children.
    auto children = _children;
    std::erase_if(children, [](auto& child) { return !child; });
    if (value == ToggleTreeStation::On) {
        for (auto& child : children) child->SetStation(forceRefresh, child->_lastActiveStation);
        // A sibling goes Off through the other branch, which leaves its own siblings alone, so the
        // calls do not come back here.
        if (m_parent)
            for (auto& other : std::vector(m_parent->_children))
                if (other && other.Get() != this && other->_station == ToggleTreeStation::On)
                    other->SetStation(forceRefresh, ToggleTreeStation::Off);
    } else {
        for (auto& child : children) {
            // Saved before SetStation overwrites it. When this node goes from On to Off, a child
            // that is On remembers On and becomes Unactive; when this node turns On again, the
            // child gets On back.
            child->_lastActiveStation = child->_station;
            child->SetStation(forceRefresh, ToggleTreeStation::Unactive);
        }
    }
    ShowMarks();
    OnToggleChanged(from, value);
    // The copy keeps the function alive if it replaces or clears onToggleChanged while it runs. It
    // is given _station, not value, because OnToggleChanged may have changed the state once more.
    if (auto listener = onToggleChanged) listener(from, _station);
}

void ToggleTree::NotifyToggleOn(int index, bool forceRefersh) {
    if (index >= 0 && index < int(_children.size())) NotifyToggleOn(_children[index], forceRefersh);
}

void ToggleTree::NotifyToggleOn(const Ref<ToggleTree>& toggle, bool forceRefersh) {
    toggle->SetStation(forceRefersh, ToggleTreeStation::On);
}

void ToggleTree::OnPointerUp(PointerEvent& event) {
    Selectable::OnPointerUp(event);
    if (interactable && m_parent) SetStation(false, ToggleTreeStation::On);
}

}  // namespace Module

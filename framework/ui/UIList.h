#pragma once

#include <algorithm>

#include "framework/core/loading/AssetLoad.h"

namespace Module {

// A list on a screen: one item of a template for each thing, below a parent, in their order.
//     UIList<BagCell> cells{"BagUI/BagCell"};  // UI/BagUI/BagCell.prefab
//     cells.Fill(list->content, things, [](BagCell& cell, const Ref<BagItem>& thing) { cell.Show(thing); });
// Filled again, it shows the same items. An IPoolObject on one, mostly its button, drops in ReturnToPool the
// listeners that showing it has added.
template <class Item>
class UIList {
public:
    explicit UIList(const std::string& item)
        : path(AssetLoad::GetFolderFilePath(item + ".prefab", AssetFolderType::UI)) {}

    // Stands when the call returns. `show` may take the index, too, and may itself fill the list anew.
    template <class Things, class Show>
    void Fill(const Ref<Transform>& parent, Things things, Show show) {
        auto former = shown;
        Clear();
        content = parent;
        int filling = latest, index = 0;
        for (size_t i = 0; i < std::size(things); i++) {
            auto object = ObjectPool::GetPool(path, parent)->GetObjectNow(parent);
            auto item = object ? object->template GetComponent<Item>() : Ref<Item>();
            if (!item) return Log::Error(path, ": there is no such item");
            shown.push_back(item);
        }
        KeepPlaces(former);
        auto items = shown;
        for (auto& thing : things) {
            auto& item = items[size_t(index)];
            Guarded(path.c_str(), [&] {
                if constexpr (std::is_invocable_v<Show&, Item&, decltype(thing), int>)
                    show(*item, thing, index);
                else
                    show(*item, thing);
            });
            if (filling != latest) return;
            index++;
        }
    }

    void Clear() {
        latest++;
        for (auto& item : std::exchange(shown, {})) {
            if (!item || item->transform().parent() != content.Get()) continue;  // it went by itself
            if (auto pooled = item->sceneObject().template GetComponent<IPoolObject>())
                ObjectPool::ReturnToPool(pooled.Get());
            else
                ObjectPool::ReturnToPool(Ref(item->sceneObject()));
        }
    }

    const std::vector<Ref<Item>>& items() const { return shown; }

private:
    // Whoever has chosen one by a key still has it under his mark.
    void KeepPlaces(const std::vector<Ref<Item>>& former) {
        auto place = [&](auto& item) { return std::find(former.begin(), former.end(), item); };
        std::stable_sort(shown.begin(), shown.end(), [&](auto& a, auto& b) { return place(a) < place(b); });
        for (auto& item : shown) item->transform().siblingIndex(content->childCount());
    }

    const std::string path;
    Ref<Transform> content;
    std::vector<Ref<Item>> shown;
    int latest = 0;  // filling
};

}  // namespace Module

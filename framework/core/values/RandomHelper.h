#pragma once

#include <functional>
#include <vector>

#include "engine/math/Random.h"
#include "engine/math/Vector.h"
#include "engine/object/Object.h"

namespace Module {
using namespace Engine;

// Something that chance picks more often the more it weighs.
class IRandomWeight {
public:
    virtual ~IRandomWeight() = default;
    virtual float randomWeight() const = 0;
};

// Chance, from the stage's one source.
namespace RandomHelper {

template <class T>
T Random(const std::vector<T>& list) {
    return list.empty() ? T() : list[Engine::Random::Range(0, int(list.size()))];
}

template <class T, class Predicate>
std::vector<T> Chosen(const std::vector<T>& list, const Predicate& predicate) {
    std::vector<T> chosen;
    for (auto& item : list)
        if (predicate(item)) chosen.push_back(item);
    return chosen;
}

template <class T, class Predicate>
requires std::is_invocable_r_v<bool, Predicate, const T&> T Random(const std::vector<T>& list,
                                                                   const Predicate& predicate) {
    return Random(Chosen(list, predicate));
}

// So many different elements; the whole list, in its order, when it has no more.
template <class T>
std::vector<T> Random(std::vector<T> list, int count) {
    if (count >= int(list.size())) return list;
    for (int i = int(list.size()) - 1; i >= 0; i--) std::swap(list[i], list[Engine::Random::Range(0, i + 1)]);
    list.resize(std::max(count, 0));
    return list;
}

template <class T, class Predicate>
std::vector<T> Random(const std::vector<T>& list, int count, const Predicate& predicate) {
    return Random(Chosen(list, predicate), count);
}

// Nothing stays in its place.
template <class T>
void Shuffle(std::vector<T>& list) {
    for (int i = int(list.size()) - 1; i >= 1; i--) std::swap(list[i], list[Engine::Random::Range(0, i)]);
}

bool RandomBool();
int RandomSymbol();  // 1 or -1
bool RandomValue(float chance);
Vector3 RandomVector3(const Vector3& min, const Vector3& max);

// The index that chance picks by weight; -1 when nothing weighs anything.
int RandomWeight(const std::vector<float>& weights);
// Of an object, a pointer to one, or a row of a table.
template <class T>
float WeightOf(const T& item) {
    if constexpr (requires { item->randomWeight(); })
        return item->randomWeight();
    else if constexpr (requires { item.randomWeight(); })
        return item.randomWeight();
    else
        return item.randomWeight;
}
// The same for such items, of which only those that pass the predicate count.
template <class T, class Predicate>
int RandomWeight(const std::vector<T>& items, const Predicate& predicate) {
    std::vector<float> weights;
    for (auto& item : items) weights.push_back(predicate(item) ? WeightOf(item) : 0);
    return RandomWeight(weights);
}
template <class T>
int RandomWeight(const std::vector<T>& items) {
    return RandomWeight(items, [](auto&) { return true; });
}
// Different indices in the order in which they were drawn, as long as any weight is left; all, in their
// order, when there are no more than asked for.
std::vector<int> RandomSeveralWeight(std::vector<float> weights, int count);

}  // namespace RandomHelper
}  // namespace Module

/*
 * Small templates over vectors that search, pick, compare and edit. The searches return copies,
 * and a default value when nothing fits, which can't be told from a found element that equals it.
 * The many forms of Max and Min all end in the one loop that takes a length. Edits work on the
 * caller's list in place, except Add, which returns a new one.
 */
#pragma once

#include <algorithm>
#include <array>
#include <vector>

// Searches and edits on lists. What is not found is a default value.
namespace Module::ExtendUtil {

template <class T>
bool IsNullOrEmpty(const std::vector<T>& list) {
    return list.empty();
}

// The constraint sends anything that can be called with an element here, and plain values to the
// overload below.
template <class T, class Predicate>
requires std::is_invocable_v<Predicate, const T&>
bool Contains(const std::vector<T>& list, const Predicate& predicate) {
    return std::any_of(list.begin(), list.end(), predicate);
}
// The type is taken from the list alone, so a list of std::string can be asked for a literal.
template <class T>
bool Contains(const std::vector<T>& list, const std::type_identity_t<T>& value) {
    return std::find(list.begin(), list.end(), value) != list.end();
}

// -1 when there is none.
template <class T>
int Index(const std::vector<T>& list, const std::type_identity_t<T>& value) {
    auto found = std::find(list.begin(), list.end(), value);
    return found == list.end() ? -1 : int(found - list.begin());
}
// The element is the first argument of test and the sought value the second, which may be of
// another type.
template <class T, class U, class Test>
int Index(const std::vector<T>& list, const U& value, const Test& test) {
    auto found = std::find_if(list.begin(), list.end(), [&](auto& item) { return test(item, value); });
    return found == list.end() ? -1 : int(found - list.begin());
}

// Takes whatever std::begin accepts, arrays too. The result is a copy, so changing it leaves the
// list as it is.
template <class List, class Predicate>
auto First(const List& list, const Predicate& predicate) {
    auto found = std::find_if(std::begin(list), std::end(list), predicate);
    return found == std::end(list) ? std::decay_t<decltype(*found)>() : *found;
}
template <class T, class Predicate>
T Find(const std::vector<T>& list, const Predicate& predicate) {
    return First(list, predicate);
}
template <class T, class Predicate>
std::vector<T> FindAll(const std::vector<T>& list, const Predicate& predicate) {
    std::vector<T> found;
    std::copy_if(list.begin(), list.end(), std::back_inserter(found), predicate);
    return found;
}
template <class T, class Predicate>
int GetCount(const std::vector<T>& list, const Predicate& predicate) {
    return int(std::count_if(list.begin(), list.end(), predicate));
}
template <class T>
T Last(const std::vector<T>& list) {
    return list.empty() ? T() : list.back();
}

// The greatest of the first so many elements, of equal ones the earliest. comparison(a, b) is above 0 when a
// is greater.
template <class T, class Comparison>
T Max(const std::vector<T>& list, int length, const Comparison& comparison) {
    // length must not exceed the size of the list. A length of 0 still gives the first element.
    if (list.empty()) return T();
    auto best = list.begin();
    // Only a strictly greater element replaces the best, which keeps the earliest of equals.
    for (auto item = best; item < list.begin() + length; ++item)
        if (comparison(*item, *best) > 0) best = item;
    return *best;
}
template <class T, class Comparison>
requires std::is_invocable_v<Comparison, const T&, const T&> T Max(const std::vector<T>& list,
                                                                   const Comparison& comparison) {
    return Max(list, int(list.size()), comparison);
}
template <class T>
T Max(const std::vector<T>& list) {
    // Written as b < a, so that the elements need no other operator than <.
    return Max(list, [](const T& a, const T& b) { return b < a ? 1 : 0; });
}
// The constraint tells this form from the one with a length, as an int can't be called. When
// nothing passes the predicate, the filtered list is empty and the result is a default value.
template <class T, class Predicate, class Comparison>
requires std::is_invocable_v<Predicate, const T&> T Max(const std::vector<T>& list,
                                                        const Predicate& predicate,
                                                        const Comparison& comparison) {
    return Max(FindAll(list, predicate), comparison);
}

// The same for the smallest.
template <class T, class Comparison>
T Min(const std::vector<T>& list, int length, const Comparison& comparison) {
    // Turns the comparison round and lets Max do the work. For {4, 2, 2} the first 2 counts as
    // greater than 4, the second not as greater than the first, so the earliest smallest wins.
    return Max(list, length, [&](const T& a, const T& b) { return comparison(a, b) < 0 ? 1 : 0; });
}
template <class T, class Comparison>
requires std::is_invocable_v<Comparison, const T&, const T&> T Min(const std::vector<T>& list,
                                                                   const Comparison& comparison) {
    return Min(list, int(list.size()), comparison);
}
template <class T>
T Min(const std::vector<T>& list) {
    return Max(list, [](const T& a, const T& b) { return a < b ? 1 : 0; });
}
template <class T, class Predicate, class Comparison>
requires std::is_invocable_v<Predicate, const T&> T Min(const std::vector<T>& list,
                                                        const Predicate& predicate,
                                                        const Comparison& comparison) {
    return Min(FindAll(list, predicate), comparison);
}

template <class T>
bool IsSame(const std::vector<T>& a, const std::vector<T>& b) {
    return a == b;
}

// What is only in resource, in both, and only in target.
template <class T>
std::array<std::vector<T>, 3> Comparision(const std::vector<T>& resource, const std::vector<T>& target) {
    // Both outer lists start complete and lose what is found in the other: {1, 2, 3} and {2, 3, 4}
    // end as {1}, {2, 3} and {4}. What remains keeps its order.
    std::array<std::vector<T>, 3> result{resource, {}, target};
    auto drop = [](std::vector<T>& list, const T& value) {
        auto found = std::find(list.begin(), list.end(), value);
        if (found != list.end()) list.erase(found);
    };
    for (auto& mine : resource)
        for (auto& theirs : target) {
            if (!(mine == theirs)) continue;
            result[1].push_back(mine);
            drop(result[0], mine);
            drop(result[2], theirs);
        }
    return result;
}

template <class T>
std::vector<T> Copy(const std::vector<T>& list) {
    return list;
}
// The first list is taken by value and serves as the result, so the caller's own stays unchanged;
// moving it in saves the copy.
template <class T>
std::vector<T> Add(std::vector<T> a, const std::vector<T>& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}
template <class T, class Action>
void ForEach(const std::vector<T>& list, const Action& action) {
    std::for_each(list.begin(), list.end(), action);
}
// To default values; the count stays.
template <class T>
void Clear(std::vector<T>& list) {
    std::fill(list.begin(), list.end(), T());
}
template <class T>
void ClearNull(std::vector<T>& list) {
    std::erase(list, nullptr);
}
// The first of equal elements stays.
template <class T>
void ClearSame(std::vector<T>& list) {
    // Everything before end is kept and free of repeats; item runs ahead of it. With {1, 2, 1, 3}
    // the second 1 is passed over, 3 moves to index 2, and the tail is cut off. Each element is
    // searched among those kept, so long lists get slow.
    auto end = list.begin();
    for (auto item = list.begin(); item != list.end(); ++item) {
        if (std::find(list.begin(), end, *item) != end) continue;
        // Before the first repeat both stand on the same element, which must not be moved onto
        // itself.
        if (end != item) *end = std::move(*item);
        ++end;
    }
    list.erase(end, list.end());
}
// The value comes as a copy because a reference into the list would point to another element after
// the erase. {1, 2, 3} with 1 becomes {2, 3, 1}.
template <class T>
void MoveLastOrAdd(std::vector<T>& list, std::type_identity_t<T> value) {
    if (!list.empty() && list.back() == value) return;
    auto found = std::find(list.begin(), list.end(), value);
    if (found != list.end()) list.erase(found);
    list.push_back(std::move(value));
}
template <class T>
void RemoveBack(std::vector<T>& list, const std::type_identity_t<T>& value) {
    auto found = std::find(list.rbegin(), list.rend(), value);
    // A reverse iterator's base lies one behind its element, so the next one's base is the element
    // itself. {5, 6, 5} without its last 5 is {5, 6}.
    if (found != list.rend()) list.erase(std::next(found).base());
}
template <class Map>
void SetOrAdd(Map& map, const typename Map::key_type& key, typename Map::mapped_type value) {
    // Unlike operator[], this needs no default value of the mapped type.
    map.insert_or_assign(key, std::move(value));
}

// The element after this one; after the last comes the first, or the last again. A default value for a
// stranger.
template <class T>
T Next(const std::vector<T>& list, const std::type_identity_t<T>& value, bool loop) {
    // Where equal elements exist, the place of the first counts. In {1, 2, 3} the one after 3 is 1
    // with loop and 3 without.
    int index = Index(list, value), count = int(list.size());
    if (index < 0) return T();
    return index + 1 < count ? list[index + 1] : loop ? list.front() : list.back();
}
template <class T>
T Previous(const std::vector<T>& list, const std::type_identity_t<T>& value, bool loop) {
    int index = Index(list, value);
    if (index < 0) return T();
    // The mirror of Next: before 1 in {1, 2, 3} comes 3 with loop, and 1 itself without.
    return index > 0 ? list[index - 1] : loop ? list.back() : list.front();
}

}  // namespace Module::ExtendUtil

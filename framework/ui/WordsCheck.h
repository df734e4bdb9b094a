#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Module {

// Keeps banned words out of names.
class WordsCheck {
public:
    static void CheckWord(const std::string& words, std::function<void(bool allowed)> callback);
    static void Init(std::function<void(const std::vector<std::string>& content)> callback);
    static void Clear();
};

}  // namespace Module

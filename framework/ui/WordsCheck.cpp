/*
 * Tells whether a text contains a banned word, by plain substring search over a list that
 * ConfigText supplies and Words cuts into lines.
 */
#include "framework/ui/WordsCheck.h"

#include <algorithm>

#include "framework/core/loading/ConfigText.h"
#include "framework/core/values/ExtendUtil.h"

namespace Module {

static std::vector<std::string> Words(const std::string& text) {
    auto words = ExtendUtil::Split(text, '\n');
    for (auto& word : words)
        if (word.ends_with('\r')) word.pop_back();
    std::erase(words, "");  // it would be in every text
    return words;
}

static ConfigText<std::vector<std::string>> banned("chinese_dictionary.txt", Words);

void WordsCheck::Init(std::function<void(const std::vector<std::string>&)> callback) {
    banned.Get(std::move(callback));
}

void WordsCheck::CheckWord(const std::string& words, std::function<void(bool)> callback) {
    // Copies words and callback, so that they still exist if the list arrives after CheckWord has
    // returned.
    Init([=](const std::vector<std::string>& content) {
        // With "bad" on the list "badge" is refused too; an empty list allows everything.
        callback(std::none_of(content.begin(), content.end(),
                              [&](auto& word) { return words.find(word) != words.npos; }));
    });
}

void WordsCheck::Clear() {
    banned.Clear();
}

}  // namespace Module

#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <regex>
#include <string>
#include <vector>

#include "Checkout.h"

// A word for the shell, whatever the folders of this checkout are called.
inline std::string Word(const std::string& text) {
    return " '" + std::regex_replace(text, std::regex("'"), "'\\''") + "'";
}

// What a command of the shell says, and how it ends.
inline std::pair<std::string, int> Said(const std::string& command) {
    FILE* said = popen((command + " 2>&1").c_str(), "r");
    std::string text;
    for (int c; (c = std::fgetc(said)) != EOF;) text += char(c);
    return {text, pclose(said)};
}

// What a tool of the build says that has something to complain about.
inline std::string SaidBy(const std::string& tool, const std::vector<std::string>& words) {
    std::string command = Word(InBuild("tools/" + tool));
    for (auto& word : words) command += Word(word);
    auto [text, end] = Said(command);
    EXPECT_TRUE(WIFEXITED(end) && WEXITSTATUS(end) > 0 && WEXITSTATUS(end) < 128) << "it crashed:\n" << text;
    return text;
}

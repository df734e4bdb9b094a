#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <string>

#include "Checkout.h"

// What a tool of the build says that has something to complain about.
inline std::string SaidBy(const std::string& tool, const std::string& words) {
    FILE* said = popen((InBuild("tools/" + tool) + " " + words + " 2>&1").c_str(), "r");
    std::string text;
    for (int c; (c = std::fgetc(said)) != EOF;) text += char(c);
    int end = pclose(said);
    EXPECT_TRUE(WIFEXITED(end) && WEXITSTATUS(end) > 0 && WEXITSTATUS(end) < 128) << "it crashed:\n" << text;
    return text;
}

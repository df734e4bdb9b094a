#pragma once

#include <string>

// Where this checkout and its build lie. Only one small file is compiled with these paths, so that all others
// come out alike in every checkout and a compiler cache serves them all.
std::string InCheckout(const std::string& path);
std::string InBuild(const std::string& path);

#pragma once

#include <string>
#include <vector>

namespace Module {

// For those who make screens: what is wrong with a template, and a first one for a new class.
class ScreenTemplates {
public:
    // Fields without an element, elements without a field, texts without a key, everything that the loader
    // has to say.
    static std::vector<std::string> Check(const std::string& address);
    static std::vector<std::string> CheckAll();

    // The template of a screen, "BagUI", or of an item in its folder, "BagUI/BagItem", with an element for
    // every field. Raises std::runtime_error when there is no such class.
    static std::string Write(const std::string& name);
};

}  // namespace Module

#pragma once

#include <string>
#include <vector>

#include "framework/core/values/Value.h"

namespace Module {

// Named arguments of a request, in the order in which they were added. The first value of a name stays.
class HttpArgs {
public:
    HttpArgs() = default;
    HttpArgs(std::initializer_list<std::pair<std::string, Value>> list) {
        for (auto& [name, value] : list) AddArgs(name, value);
    }

    int Length() const { return int(args.size()); }
    const std::vector<std::pair<std::string, Value>>& Paramaters() const { return args; }
    void AddArgs(const std::string& name, const Value& value) {
        for (auto& [known, _] : args)
            if (known == name) return;
        args.emplace_back(name, value);
    }
    void RemoveArgs(const std::string& name) {
        std::erase_if(args, [&](auto& entry) { return entry.first == name; });
    }

private:
    std::vector<std::pair<std::string, Value>> args;
};

}  // namespace Module

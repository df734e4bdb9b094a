#pragma once

#include <string>
#include <vector>

#include "engine/object/Describe.h"

namespace Module {

// Replies of the form {"code": 200, "msg": "", "data": …}.
struct ReturnValueBase {
    int code = 0;
    std::string msg;
    bool GetState() const { return code == 200; }
    LAMPLIT_DESCRIBE(ReturnValueBase, (), code, msg)
};

template <class T>
struct ReturnValue : ReturnValueBase {
    T data{};
    LAMPLIT_DESCRIBE(ReturnValue, (ReturnValueBase), data)
};

template <class T>
using ReturnValueArray = ReturnValue<std::vector<T>>;

}  // namespace Module

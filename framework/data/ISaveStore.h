#pragma once

#include "framework/data/SaveFileInfo.h"

namespace Module {

// Something of the game that makes its own saved text and knows where it belongs.
class ISaveStore {
public:
    virtual ~ISaveStore() = default;
    virtual std::string localFileName() const = 0;
    virtual OptionalText localGroup() const = 0;
    virtual OptionalText localUid() const = 0;  // the entry's key
    virtual std::string GetWriteDate() = 0;
};

}  // namespace Module

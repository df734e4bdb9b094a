#pragma once

#include "engine/asset/Asset.h"

namespace Module {
using namespace Engine;

struct AttributeLangueConfig {
    LAMPLIT_DESCRIBE(AttributeLangueConfig, (), attName, weaponType, key)
    std::string attName;
    int weaponType = 0;  // flags of the weapons that it holds for
    std::string key;
};

// Under which text an attribute of a weapon is shown.
class AttributeLanguage : public Asset {
    LAMPLIT_OBJECT(AttributeLanguage, (Asset), configs)

public:
    std::vector<AttributeLangueConfig> configs;
    // The last row that fits holds. Empty when none does.
    std::string GetAttKey(const std::string& attName, int weaponType) const;
};

}  // namespace Module

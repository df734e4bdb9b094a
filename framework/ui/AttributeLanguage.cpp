#include "framework/ui/AttributeLanguage.h"

namespace Module {

std::string AttributeLanguage::GetAttKey(const std::string& attName, int weaponType) const {
    std::string key;
    for (auto& row : configs)
        if (row.attName == attName && (row.weaponType & weaponType) == weaponType) key = row.key;
    return key;
}

}  // namespace Module

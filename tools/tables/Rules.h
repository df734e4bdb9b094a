#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "TableFile.h"

using Tables = std::map<std::string, TableFile>;

// What must hold between rows, beyond the kinds of their values: most such faults would show only in play,
// and late.
void CheckRules(Tables& tables, const TableFile& texts, const std::filesystem::path& content);

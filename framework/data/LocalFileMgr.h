#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "framework/core/time/DateTime.h"

namespace Module {
using namespace Engine;

// Small values of this device that are no progress: settings, first-time marks, counters, times. They are
// kept on the disk from the moment they are set. A value that is absent, or of another kind, reads as the
// empty one.
class LocalFileMgr {
public:
    static bool ContainKey(const std::string& id);

    static void SetInt(const std::string& key, int value);
    static int GetInt(const std::string& key, int defaultValue = 0);
    static void SetFloat(const std::string& key, float value);
    static float GetFloat(const std::string& key);
    static void SetString(const std::string& key, const std::string& value);
    static std::string GetString(const std::string& key);
    static void SetBool(const std::string& key, bool value);
    static bool GetBool(const std::string& key);
    static void SetDateTime(const std::string& key, const DateTime& value);
    static DateTime GetDateTime(const std::string& key);
    static void Record(const std::string& key);  // that it exists is all it says

    // Elements must not hold a ",". Nothing for an absent key.
    static std::optional<std::vector<std::string>> GetStringArray(const std::string& key);
    static void AddStringArray(const std::string& key, const std::string& value);
    static void RemoveStringArrayAtIndex(const std::string& key, int index);

    // As a text of both numbers with a separator between them.
    static void SetVector2(const std::string& key, Vector2 value, char separator);
    static Vector2 GetVector2(const std::string& key, char separator);
    static void SetVector2Int(const std::string& key, Vector2Int value, char separator);
    static Vector2Int GetVector2Int(const std::string& key, char separator);

    static bool RemoveKey(const std::string& key);
    static void RemoveAllKey();
};

}  // namespace Module

/*
 * Keeps named preferences in memory and mirrors them in one JSON file in the data folder. Getters
 * look straight into the map; setters go through Alter, which changes the map under a lock and
 * queues a write of the whole map on the saving thread. A write that the disk refuses is repeated
 * by a waiting coroutine, and once more at the end of the run. When the data folder changes, the
 * next access finishes the old writes and loads the file found there.
 */
#include "framework/data/LocalFileMgr.h"

#include <atomic>
#include <map>
#include <mutex>
#include <variant>

#include "engine/object/Describe.h"
#include "engine/object/Json.h"
#include "engine/object/Log.h"
#include "engine/platform/Storage.h"
#include "framework/core/run/EndOfRun.h"
#include "framework/core/settings/ConstKey.h"
#include "framework/core/values/Culture.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/data/SafeFiles.h"
#include "framework/data/SaveThread.h"
#include "framework/data/SqlData.h"

namespace Module {

namespace {
using Stored = std::variant<int, float, std::string>;

// The values of one data folder, and the file that follows them.
struct Store {
    std::filesystem::path file;
    std::map<std::string, Stored> values;
    std::mutex mutex;  // the saving thread takes copies
    // True from the first change until Write takes its copy; guarded by the mutex.
    bool writing = false;
    bool isLocked = false;                // the disk doesn't show the file: it stays as it is
    std::atomic<bool> isRefused = false;  // what was written last, by the disk
    bool isKeeping = false;               // KeepWriting is at it
    bool endsWell = false;                // the end of the run sees to it

    void Open(const std::filesystem::path& folder) {
        file = folder / "Preferences.json";
        // Emptied first, so that a failed read leaves no values of the previous folder. Changes
        // then still work in memory, but Write doesn't touch the file.
        values.clear();
        isLocked = !Engine::Guarded("preferences", [this] { Read(); });
    }

    void Read() {
        SafeFiles::Read(file, [this](const std::string& content) {
            // The last line tells whether the rest is as it was written: one altered character could make
            // another player of this one. Who edits the file by hand leaves it out.
            size_t end = std::min(content.rfind("}\n"), content.size() - 1) + 1;
            // The text ends with the closing brace, and the digest begins after the line break.
            // Without any "}\n" the whole content is text and the digest is empty, which skips the
            // check. An empty file gives an empty text and fails at the parsing.
            std::string text = content.substr(0, end),
                        digest = content.substr(std::min(end + 1, content.size()));
            if (!digest.empty() && digest != EncryptionHelper::MD5Encrypt(text))
                throw std::runtime_error("it was altered");
            // Collected apart and moved over at the end: a fault halfway leaves the values as they
            // were.
            std::map<std::string, Stored> read;
            Json json = Json::parse(text, nullptr, false);  // its own faults quote what stands in the file
            if (!json.is_object()) throw std::runtime_error("it is not written as it should be");
            for (auto& [key, value] : json.get_ref<const Json::object_t&>()) {
                if (value.is_null()) continue;  // was no number
                // Integers are asked for first because they count as numbers too. A float of 2 is
                // written as 2.0 and so comes back as a float. What is neither number nor text
                // makes get throw, and the whole content is refused.
                if (value.is_number_integer())
                    read[key] = value.get<int>();
                else if (value.is_number())
                    read[key] = value.get<float>();
                else
                    read[key] = value.get<std::string>();
            }
            values = std::move(read);
        });
    }

    void Write() {
        std::unique_lock lock(mutex);
        // Reset under the same lock as the copy: a change is either in this copy or queues a write
        // of its own. The slow work on the disk happens after the unlocking, so that setters
        // needn't wait for it.
        writing = false;
        auto target = file;
        auto copy = values;
        lock.unlock();
        isRefused = false;
        if (isLocked) return;
        if (copy.empty()) return SafeFiles::Delete(target);
        Json json = Json::object();
        for (auto& [key, value] : copy) std::visit([&](auto& held) { json[key] = held; }, value);
        // Bytes that are no valid UTF-8 are replaced; by default dump would throw.
        std::string text = json.dump(1, ' ', false, Json::error_handler_t::replace);
        SqlData::SyncJournal(target.parent_path() / ConstKey::Player_data);
        // Set beforehand, so that it stays true when the write throws; KeepWriting and
        // WriteAtTheEnd look at it.
        isRefused = true;
        SafeFiles::Write({{target, text + "\n" + EncryptionHelper::MD5Encrypt(text)}});
        isRefused = false;
    }
};
}  // namespace

static Store& TheStore() {
    static Store& store = *new Store;  // stays while the last write runs at the program's end
    // Also true at the first call, when the path is still empty. Queued writes use the file and
    // the values, so they must be done before Open replaces both.
    if (store.file.parent_path() != Storage::folder()) {
        SaveThread::Finish();
        store.Open(Storage::folder());
    }
    return store;
}

// What the disk refuses is written when it has room, at the latest at the end.
static void WriteRefused(Store& store) {
    if (store.isRefused) SaveThread::Run([&store] { store.Write(); });
}

static Method KeepWriting(Store& store) {
    constexpr float patience = 5;  // before it is tried again
    store.isKeeping = true;
    // The deleter runs even for a null pointer, and so clears the flag however the coroutine ends.
    std::shared_ptr<void> end(nullptr, [&store](void*) { store.isKeeping = false; });
    // Only when the queued write is through does isRefused tell how it went.
    co_await Async::WaitUntil(SaveThread::isIdle, &store);
    while (store.isRefused) {
        co_await Async::WaitforSecondsRealTime(patience, &store);
        WriteRefused(store);
        co_await Async::WaitUntil(SaveThread::isIdle, &store);
    }
}

static void WriteAtTheEnd(Store& store) {
    // Registered once per run; the job clears the flag, so a later change registers it again.
    if (std::exchange(store.endsWell, true)) return;
    EndOfRun::Add([&store] {
        store.endsWell = false;
        // The first Finish lets pending writes show whether they were refused, the second waits
        // for the repetition.
        SaveThread::Finish();
        WriteRefused(store);
        SaveThread::Finish();
    });
}

// Changes that come while a write waits for its turn go with it.
template <class Change>
static void Alter(Change change) {
    auto& store = TheStore();
    std::unique_lock lock(store.mutex);
    change(store.values);
    // Three changes in a row cause one write if the saving thread hasn't started on it: the second
    // and third find the flag set and leave.
    if (std::exchange(store.writing, true)) return;
    // Write takes the same mutex, so it is released before the job is handed over.
    lock.unlock();
    SaveThread::Run([&store] { store.Write(); });
    WriteAtTheEnd(store);
    if (!store.isKeeping) KeepWriting(store);
}

static void Set(const std::string& key, Stored value) {
    Alter([&](auto& values) { values[key] = std::move(value); });
}

template <class T>
static const T* Find(const std::string& key) {
    // Reads without the lock, since the saving thread only copies the map; reads and changes must
    // therefore come from one thread. A value of another type counts as missing: GetInt on a
    // stored float gives the default. The pointer holds only until the entry is changed or
    // removed.
    auto& values = TheStore().values;
    auto found = values.find(key);
    return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}

bool LocalFileMgr::ContainKey(const std::string& id) {
    return TheStore().values.contains(id);
}

void LocalFileMgr::SetInt(const std::string& key, int value) {
    Set(key, value);
}
int LocalFileMgr::GetInt(const std::string& key, int defaultValue) {
    auto* value = Find<int>(key);
    return value ? *value : defaultValue;
}

void LocalFileMgr::SetFloat(const std::string& key, float value) {
    Set(key, value);
}
float LocalFileMgr::GetFloat(const std::string& key) {
    auto* value = Find<float>(key);
    return value ? *value : 0;
}

void LocalFileMgr::SetString(const std::string& key, const std::string& value) {
    Set(key, value);
}
std::string LocalFileMgr::GetString(const std::string& key) {
    auto* value = Find<std::string>(key);
    return value ? *value : "";
}

void LocalFileMgr::SetBool(const std::string& key, bool value) {
    Set(key, value ? "True" : "False");
}
bool LocalFileMgr::GetBool(const std::string& key) {
    // Stored as text, so a missing key, a number or any other word reads as false.
    return EqualIgnoringCase(Culture::Trimmed(GetString(key)), "True");
}

void LocalFileMgr::SetDateTime(const std::string& key, const DateTime& value) {
    Set(key, value.ToString());
}
DateTime LocalFileMgr::GetDateTime(const std::string& key) {
    return DateTime::Parse(GetString(key)).value_or(DateTime());
}

void LocalFileMgr::Record(const std::string& key) {
    // The key's presence is the whole message; ContainKey finds it.
    Set(key, "");
}

std::optional<std::vector<std::string>> LocalFileMgr::GetStringArray(const std::string& key) {
    // A missing key gives nothing, which callers can tell from a list.
    if (!ContainKey(key)) return {};
    return ExtendUtil::Split(GetString(key), ',');
}

void LocalFileMgr::AddStringArray(const std::string& key, const std::string& value) {
    // "a" and then "b" give "a,b". A comma inside a value separates elements when the list is
    // read.
    Set(key, ContainKey(key) ? GetString(key) + "," + value : value);
}

void LocalFileMgr::RemoveStringArrayAtIndex(const std::string& key, int index) {
    auto list = GetStringArray(key);
    if (!list || index < 0 || size_t(index) >= list->size())
        return Log::Error("preference ", key, " has no element ", index);
    // "a,b,c" without index 1 becomes "a,c". Removing the only element leaves an empty text under
    // the key, not a missing key.
    list->erase(list->begin() + index);
    std::string text;
    for (size_t i = 0; i < list->size(); i++) text += (i ? "," : "") + (*list)[i];
    Set(key, text);
}

// Both parts of a pair as texts; a missing one is empty and reads as 0.
static std::vector<std::string> Pair(const std::string& key, char separator) {
    auto parts = ExtendUtil::Split(LocalFileMgr::GetString(key), separator);
    if (parts.size() < 2)
        Log::Error("preference ", key, " holds no two numbers separated by \"", separator, "\"");
    // Fills up a short list and drops parts beyond the second, so callers may use both indices.
    parts.resize(2);
    return parts;
}

void LocalFileMgr::SetVector2(const std::string& key, Vector2 value, char separator) {
    Set(key, Culture::Text(value.x) + separator + Culture::Text(value.y));
}
Vector2 LocalFileMgr::GetVector2(const std::string& key, char separator) {
    auto parts = Pair(key, separator);
    return {float(Culture::Decimal(parts[0]).value_or(0)), float(Culture::Decimal(parts[1]).value_or(0))};
}

void LocalFileMgr::SetVector2Int(const std::string& key, Vector2Int value, char separator) {
    // (3, -4) with a comma is stored as "3,-4"; reading needs the same separator.
    Set(key, std::to_string(value.x) + separator + std::to_string(value.y));
}
Vector2Int LocalFileMgr::GetVector2Int(const std::string& key, char separator) {
    auto parts = Pair(key, separator);
    return {int(Culture::Integer(parts[0]).value_or(0)), int(Culture::Integer(parts[1]).value_or(0))};
}

bool LocalFileMgr::RemoveKey(const std::string& key) {
    // Leaves early, so that a missing key causes no write.
    if (!ContainKey(key)) return false;
    Alter([&](auto& values) { values.erase(key); });
    return true;
}

void LocalFileMgr::RemoveAllKey() {
    // With no values left, Write deletes the file.
    Alter([](auto& values) { values.clear(); });
}

}  // namespace Module

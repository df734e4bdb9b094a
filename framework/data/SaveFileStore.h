#pragma once

#include <string>
#include <vector>

#include "framework/data/SaveFileInfo.h"

namespace Module {

// The save files of the run: texts under keys, some of them in groups. They are read whole at the start; from
// then on everything works on the memory copy, which Flush writes to the disk. `path` is the name of a
// registered file.
class SaveFileStore {
public:
    // Without the player's database there is no key to the files: they stay as they are, and what is saved in
    // this run is gone with it.
    static inline bool leavesFilesAlone = false;

    // A file that cannot be read is set aside: its last version counts, or else it begins empty.
    static void InitLocalFile(const std::string& name);

    // Nothing for an unknown file and for a key that it lacks.
    static OptionalText GetString(const std::string& path, const OptionalText& key);
    // In file order. Nothing for an unknown or empty file.
    static std::optional<std::vector<std::string>> GetGroup(const std::string& path,
                                                            const OptionalText& group);
    // Takes the place of the key's entry, whatever its group was.
    static void SetString(const std::string& path, const OptionalText& key, const OptionalText& data,
                          const OptionalText& group);
    static void DeleteKey(const std::string& path, const OptionalText& key);
    static void DeleteGroup(const std::string& path, const OptionalText& group);
    // From Lend to GiveBack all work on an empty file that is forgotten then; the disk keeps this one as it
    // was.
    static void Lend(const std::string& path);
    static void GiveBack(const std::string& path);
    // From the disk and from memory. A Flush that still waits leaves it out.
    static void DeleteFile(const std::string& path);
    static bool Exists(const std::string& path);  // on the disk, or on its way there

    // Writes all files together at the end of the frame. The disk is left to the saving thread: while it is
    // at work, one more save waits at most, and what the disk refuses is tried again.
    static void Flush();
    static void Flush(const std::string& path);  // this one only
    static void FinishFlush();                   // at once: the game quits
    static bool isSaved();                       // all of it
    static void Clear();                         // unregisters everything
};

}  // namespace Module

/*
 * Keeps all values in memory and notes which keys have changed since the last save. `Save` reads
 * the file again, applies only those keys to it and writes the result, so that values saved by
 * other programs survive. One lock guards the values and changes; the other lets only one `Save`
 * or `Open` at a time touch the store's file. A failed save puts its changes back for the next
 * one.
 */
#include "engine/device/Preferences.h"

#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <variant>

#include "base/Files.h"
#include "base/Json.h"
#include "engine/device/Log.h"

namespace engine::Preferences {
namespace {

using Value = std::variant<int, float, std::string>;
using ValueMap = std::map<std::string, Value, std::less<>>;

/// What differs from the file.
struct Changes {
    // Keys that were set or deleted; a key that `Values` lacks was deleted.
    std::set<std::string, std::less<>> Keys;
    bool AreAllDeleted = false;  ///< before the changes to `Keys`
};

struct Store {
    std::mutex Mutex;
    ValueMap Values;
    Changes Unsaved;
    std::mutex FileMutex;  // only one save at a time, so that the latest values are written last
    std::filesystem::path File;
};
Store& Current() {
    static auto& store = *new Store;
    return store;
}

template <class T>
T Get(std::string_view key, T otherwise) {
    Store& store = Current();
    const std::lock_guard lock(store.Mutex);
    const auto found = store.Values.find(key);
    if (found == store.Values.end()) return otherwise;
    // Null if the value has another type, so a stored int that is read as a string gives the
    // default.
    const T* value = std::get_if<T>(&found->second);
    return value ? *value : otherwise;
}

void Set(std::string_view key, Value value) {
    Store& store = Current();
    const std::lock_guard lock(store.Mutex);
    store.Values.insert_or_assign(std::string(key), std::move(value));
    store.Unsaved.Keys.emplace(key);
}

/// Returns nothing if there is no file, or if it is damaged, which is logged.
std::optional<ValueMap> Read(const std::filesystem::path& file) try {
    const auto text = base::ReadFileIfThere(file);
    if (!text) return std::nullopt;
    ValueMap values;
    const base::Json json = base::ParseJson(*text);
    for (const auto& [key, value] : json.items()) {
        // Integers come first because `is_number` is true for them too. Entries of other kinds,
        // such as booleans, are skipped, so the next successful save drops them.
        if (value.is_number_integer()) {
            values.emplace(key, value.get<int>());
        } else if (value.is_number()) {
            values.emplace(key, value.get<float>());
        } else if (value.is_string()) {
            values.emplace(key, value.get<std::string>());
        }
    }
    return values;
} catch (...) {
    Log::Exception(std::current_exception(), "Preferences");
    return std::nullopt;
}

}  // namespace

// Values and unsaved changes from before are discarded, so call `Save` first to keep them.
void Open(const std::filesystem::path& file) {
    ValueMap values = Read(file).value_or(ValueMap());
    Store& store = Current();
    const std::scoped_lock lock(store.FileMutex, store.Mutex);
    store.Values = std::move(values);
    store.Unsaved = {};
    store.File = file;
}

int GetInt(std::string_view key, int otherwise) { return Get(key, otherwise); }
float GetFloat(std::string_view key, float otherwise) { return Get(key, otherwise); }
std::string GetString(std::string_view key, std::string otherwise) {
    return Get(key, std::move(otherwise));
}
void SetInt(std::string_view key, int value) { Set(key, value); }
void SetFloat(std::string_view key, float value) { Set(key, value); }
void SetString(std::string_view key, std::string value) { Set(key, std::move(value)); }

bool HasKey(std::string_view key) {
    const std::lock_guard lock(Current().Mutex);
    return Current().Values.contains(key);
}

void DeleteKey(std::string_view key) {
    Store& store = Current();
    const std::lock_guard lock(store.Mutex);
    if (const auto found = store.Values.find(key); found != store.Values.end()) {
        store.Values.erase(found);
    }
    // Noted even if the key isn't in memory, because another program may have added it to the
    // file.
    store.Unsaved.Keys.emplace(key);
}

void DeleteAll() {
    Store& store = Current();
    const std::lock_guard lock(store.Mutex);
    store.Values.clear();
    // Earlier keys needn't be kept, because the flag makes `Save` ignore the file's contents.
    store.Unsaved = {.Keys = {}, .AreAllDeleted = true};
}

bool Save() {
    Store& store = Current();
    const std::lock_guard fileLock(store.FileMutex);
    // Without a file the changes stay in memory, which counts as success.
    if (store.File.empty()) return true;
    Changes changes;
    try {
        // Lock a separate file, because each save replaces the preferences' file.
        const base::FileLock processLock(store.File.string() + ".lock");
        std::optional<ValueMap> stored = Read(store.File);
        {
            // Held only while merging, so that other threads needn't wait for the disk. Changes
            // they make afterwards go into the emptied `Unsaved`, for the next save.
            const std::lock_guard lock(store.Mutex);
            changes = std::exchange(store.Unsaved, {});
            if (!stored || changes.AreAllDeleted) {
                stored = store.Values;  // also replaces a damaged file
            } else {
                for (const std::string& key : changes.Keys) {
                    // Erase first, because `insert` doesn't replace a value. If the file has a = 2
                    // and b = 2, and here a was set to 3 and b deleted, only a = 3 remains.
                    stored->erase(key);
                    if (const auto found = store.Values.find(key); found != store.Values.end()) {
                        stored->insert(*found);
                    }
                }
            }
        }
        base::Json json = base::Json::object();
        for (const auto& [key, value] : *stored) {
            std::visit([&](const auto& v) { json[key] = v; }, value);
        }
        base::WriteFile(store.File, base::WriteJson(json, 1));
        return true;
    } catch (...) {
        Log::Exception(std::current_exception(), "Preferences");
        const std::lock_guard lock(store.Mutex);
        // Merge instead of assigning, because other threads may have noted changes during the
        // failed save.
        store.Unsaved.Keys.merge(changes.Keys);
        store.Unsaved.AreAllDeleted |= changes.AreAllDeleted;
        return false;
    }
}

}  // namespace engine::Preferences

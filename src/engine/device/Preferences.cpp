#include "engine/device/Preferences.h"

#include <map>
#include <mutex>
#include <variant>

#include "base/Files.h"
#include "base/Json.h"
#include "engine/device/Log.h"

namespace engine::Preferences {
namespace {

using Value = std::variant<int, float, std::string>;

struct Store {
    std::mutex Mutex;
    std::map<std::string, Value, std::less<>> Values;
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
    const T* value = std::get_if<T>(&found->second);
    return value ? *value : otherwise;
}

void Set(std::string_view key, Value value) {
    Store& store = Current();
    const std::lock_guard lock(store.Mutex);
    store.Values.insert_or_assign(std::string(key), std::move(value));
}

std::map<std::string, Value, std::less<>> Read(const std::filesystem::path& file) {
    std::map<std::string, Value, std::less<>> values;
    const auto text = base::ReadFileIfThere(file);
    if (!text) return values;
    const base::Json json = base::ParseJson(*text);
    for (const auto& [key, value] : json.items()) {
        if (value.is_number_integer()) {
            values.emplace(key, value.get<int>());
        } else if (value.is_number()) {
            values.emplace(key, value.get<float>());
        } else if (value.is_string()) {
            values.emplace(key, value.get<std::string>());
        }
    }
    return values;
}

}  // namespace

void Open(const std::filesystem::path& file) {
    std::map<std::string, Value, std::less<>> values;
    try {
        values = Read(file);
    } catch (...) {
        Log::Exception(std::current_exception(), "Preferences");
    }
    Store& store = Current();
    const std::scoped_lock lock(store.FileMutex, store.Mutex);
    store.Values = std::move(values);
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
}

void DeleteAll() {
    const std::lock_guard lock(Current().Mutex);
    Current().Values.clear();
}

bool Save() {
    Store& store = Current();
    const std::lock_guard fileLock(store.FileMutex);
    if (store.File.empty()) return true;
    base::Json json = base::Json::object();
    {
        const std::lock_guard lock(store.Mutex);
        for (const auto& [key, value] : store.Values) {
            std::visit([&](const auto& v) { json[key] = v; }, value);
        }
    }
    try {
        base::WriteFile(store.File, base::WriteJson(json, 1));
        return true;
    } catch (...) {
        Log::Exception(std::current_exception(), "Preferences");
        return false;
    }
}

}  // namespace engine::Preferences

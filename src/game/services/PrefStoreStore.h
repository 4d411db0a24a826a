#pragma once

#include <concepts>
#include <optional>
#include <string>

#include "engine/device/Preferences.h"

namespace game {

/// The preferences of one feature, whose keys share a prefix. Changes are saved immediately. Values
/// are of type `int32_t`, `float`, `std::string` or `bool`.
class PrefStoreStore {
public:
    explicit PrefStoreStore(std::string keyPrefix) : _keyPrefix(std::move(keyPrefix)) {}

    /// Returns nothing if the key doesn't exist.
    template <class T>
    std::optional<T> TryGet(const std::string& key) const {
        const std::string fullKey = GetFullKey(key);
        if (!engine::Preferences::HasKey(fullKey)) return std::nullopt;
        if constexpr (std::same_as<T, bool>) {
            return engine::Preferences::GetInt(fullKey) > 0;
        } else if constexpr (std::same_as<T, int32_t>) {
            return engine::Preferences::GetInt(fullKey);
        } else if constexpr (std::same_as<T, float>) {
            return engine::Preferences::GetFloat(fullKey);
        } else {
            static_assert(std::same_as<T, std::string>);
            return engine::Preferences::GetString(fullKey);
        }
    }

    template <class T>
    T Get(const std::string& key, T otherwise) const {
        return TryGet<T>(key).value_or(std::move(otherwise));
    }

    /// Returns the value of the key. If there is none, stores and returns the result of `create`.
    template <class F, class T = std::invoke_result_t<F>>
    T GetOrCreate(const std::string& key, F create) {
        if (auto value = TryGet<T>(key)) return *std::move(value);
        T created = create();
        Set(key, created);
        return created;
    }

    template <class T>
    void Set(const std::string& key, const T& value) {
        const std::string fullKey = GetFullKey(key);
        if constexpr (std::same_as<T, bool> || std::same_as<T, int32_t>) {
            engine::Preferences::SetInt(fullKey, value);
        } else if constexpr (std::same_as<T, float>) {
            engine::Preferences::SetFloat(fullKey, value);
        } else {
            static_assert(std::same_as<T, std::string>);
            engine::Preferences::SetString(fullKey, value);
        }
        engine::Preferences::Save();
    }

    void Delete(const std::string& key) {
        engine::Preferences::DeleteKey(GetFullKey(key));
        engine::Preferences::Save();
    }

private:
    std::string GetFullKey(const std::string& key) const { return _keyPrefix + "_" + key; }

    const std::string _keyPrefix;
};

}  // namespace game

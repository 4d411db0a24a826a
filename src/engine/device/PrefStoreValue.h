#pragma once

#include <string>

#include "engine/device/Preferences.h"

namespace engine {

/// A single value of the preferences. It is looked up on each access, so that a developer can
/// change it while the program runs. `T` is bool, float or std::string.
template <class T>
class PrefStoreValue {
public:
    PrefStoreValue(std::string id, T defaultValue)
        : _id(std::move(id)), _defaultValue(std::move(defaultValue)) {}
    /// The key consists of both names, joined by a period.
    PrefStoreValue(const std::string& className, const std::string& memberName, T defaultValue)
        : PrefStoreValue(className + "." + memberName, std::move(defaultValue)) {}

    const std::string& Id() const { return _id; }

    T Value() const {
        if constexpr (std::is_same_v<T, bool>) {
            return Preferences::GetInt(_id, _defaultValue) == 1;
        } else if constexpr (std::is_same_v<T, float>) {
            return Preferences::GetFloat(_id, _defaultValue);
        } else {
            return Preferences::GetString(_id, _defaultValue);
        }
    }
    operator T() const { return Value(); }

    void SetValue(const T& value) const {
        if constexpr (std::is_same_v<T, bool>) {
            Preferences::SetInt(_id, value);
        } else if constexpr (std::is_same_v<T, float>) {
            Preferences::SetFloat(_id, value);
        } else {
            Preferences::SetString(_id, value);
        }
    }

private:
    const std::string _id;
    const T _defaultValue;
};

using BoolPref = PrefStoreValue<bool>;
using FloatPref = PrefStoreValue<float>;
using StringPref = PrefStoreValue<std::string>;

}  // namespace engine

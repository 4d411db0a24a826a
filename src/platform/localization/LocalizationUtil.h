#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace platform::LocalizationUtil {

/// Returns the client string with this id, or `fallback` if there is none. If there is no fallback,
/// or while missing strings are to be shown, returns the result of
/// `ClientStringsManager::GetStringForID`. Thread-safe.
std::string GetString(const std::string& stringID, const std::string& fallback = {});

bool ShowMissingStrings();
void SetShowMissingStrings(bool show);

/// Calls `callback` for each item of the text that refers to a term, such as "{0:days}".
void ParseFormatString(
    std::string_view format,
    const std::function<void(int32_t argument, const std::string& termID)>& callback);

}  // namespace platform::LocalizationUtil

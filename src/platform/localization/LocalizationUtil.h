#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace platform::LocalizationUtil {

/// The client's text of this id, else the fallback. Without a fallback, or while missing texts are
/// to be shown, what `ClientStringsManager::GetStringForID` says. Any thread.
std::string GetString(const std::string& stringID, const std::string& fallback = {});

bool ShowMissingStrings();
void SetShowMissingStrings(bool show);

/// Calls back for each item of the text that names a term: "{0:days}".
void ParseFormatString(
    std::string_view format,
    const std::function<void(int32_t argument, const std::string& termID)>& callback);

}  // namespace platform::LocalizationUtil

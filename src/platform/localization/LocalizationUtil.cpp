/*
 * Looks up client strings with a fallback, and finds the items in a format string that refer to
 * terms. The lookup also works while there is no `ClientStringsManager` and doesn't create one.
 * The parser reads the text once, character by character, and moves from the index of an item to
 * its format at the colon.
 */
#include "platform/localization/LocalizationUtil.h"

#include <atomic>

#include "base/Text.h"
#include "platform/localization/ClientStringsManager.h"

namespace platform::LocalizationUtil {

namespace {

// Atomic, because strings may be looked up on one thread while another changes the setting.
std::atomic<bool> showMissingStrings = false;

enum class ParseState { None, ArgIndex, ArgFormat };

}  // namespace

std::string GetString(const std::string& stringID, const std::string& fallback) {
    if (!ClientStringsManager::IsInitialized()) return fallback.empty() ? stringID : fallback;
    const auto& strings = ClientStringsManager::Instance();
    if (fallback.empty() || ShowMissingStrings()) return strings.GetStringForID(stringID);
    // The fallback replaces only an id that isn't found. An empty string counts as found, and text
    // that isn't an id, such as "Maya", is returned itself.
    return strings.TryGetStringForID(stringID).value_or(fallback);
}

bool ShowMissingStrings() { return showMissingStrings; }

void SetShowMissingStrings(bool show) { showMissingStrings = show; }

void ParseFormatString(
    std::string_view format,
    const std::function<void(int32_t argument, const std::string& termID)>& callback) {
    auto state = ParseState::None;
    int32_t argument = 0;
    std::string buffer;
    for (const char c : format) {
        if (state == ParseState::None) {
            if (c != '{') continue;
            buffer.clear();
            state = ParseState::ArgIndex;
        } else if (state == ParseState::ArgFormat) {
            if (c != '}') {
                buffer += c;
                continue;
            }
            // For "{12:B}", the index 12 was stored at the colon and the buffer now holds "B".
            // "{0:}" leaves it empty and names no term.
            if (!buffer.empty()) callback(argument, buffer);
            state = ParseState::None;
        } else if (c >= '0' && c <= '9') {
            buffer += c;
        } else {
            // Any character but a digit ends the index, and only a colon after a valid number
            // leads on to the format. The second brace of "{{" therefore returns to `None`, which
            // skips the escaped "{{0:A}}".
            const auto index = c == ':' ? base::ParseNumber<int32_t>(buffer) : std::nullopt;
            argument = index.value_or(0);
            buffer.clear();
            state = index ? ParseState::ArgFormat : ParseState::None;
        }
    }
}

}  // namespace platform::LocalizationUtil

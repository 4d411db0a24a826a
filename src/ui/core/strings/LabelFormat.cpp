/*
 * Passes two ready strings to a translated pattern, so that punctuation and word order are left to
 * the translation.
 */
#include "ui/core/strings/LabelFormat.h"

#include "ui/core/strings/StringUtils.h"

namespace ui {

std::string Labeled(const std::string& label, const std::string& value) {
    return StringUtils::Format(Text{"ID_COMMON_SCREENS_BASE_LABELED"}, label, value);
}

// Keep the arguments in this order: a translation moves them by position.
std::string Counted(const std::string& number, const std::string& what) {
    return StringUtils::Format(Text{"ID_COMMON_SCREENS_BASE_COUNTED"}, number, what);
}

std::string Times(const std::string& number, const std::string& what) {
    return StringUtils::Format(Text{"ID_COMMON_SCREENS_BASE_TIMES"}, number, what);
}

}  // namespace ui

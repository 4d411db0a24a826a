#include "ui/core/strings/LabelFormat.h"

#include "ui/core/strings/StringUtils.h"

namespace ui {

std::string Labeled(const std::string& label, const std::string& value) {
    return StringUtils::Format(Text{"ID_COMMON_SCREENS_BASE_LABELED"}, label, value);
}

}  // namespace ui

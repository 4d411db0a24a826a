#pragma once

#include <optional>
#include <string>
#include <vector>

#include "norvu_ui/assets/screens/common/presentables/screens.fwd.h"

namespace toolkit {
class Element;
}

/// Changes that the backend makes to screens by client configs. Main thread.
namespace ui::ScreenUtils {

using AddClassPresentable = norvu_ui::assets::screens::common::presentables::AddClassPresentable;

/// Returns the screen to show instead of the given one, or `std::nullopt` if it isn't replaced. The
/// rules are in the config "screen_remapping"; the first match counts.
std::optional<std::string> TryGetScreenRemapping(const std::string& screen);

/// Returns the rules for a panel on that screen, or on all screens if `screen` is empty. They are
/// in the config with the panel's name in lower case.
std::vector<AddClassPresentable> GetClassesToAdd(const std::string& panel,
                                                 const std::string& screen = {});
/// Applies the rules to `root`. Returns those whose element was found.
std::vector<AddClassPresentable> ApplyConfigClassesToVisualElement(const std::string& panel,
                                                                   const std::string& screen,
                                                                   toolkit::Element& root);

}  // namespace ui::ScreenUtils

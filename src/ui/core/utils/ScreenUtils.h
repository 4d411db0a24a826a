#pragma once

#include <optional>
#include <string>
#include <vector>

#include "norvu_ui/assets/screens/common/presentables/screens.fwd.h"

namespace toolkit {
class Element;
}

/// What the backend changes of the screens by client configs. Main thread.
namespace ui::ScreenUtils {

using AddClassPresentable = norvu_ui::assets::screens::common::presentables::AddClassPresentable;

/// The screen to show in place of that one; none where it isn't replaced. The rules stand in the
/// config "screen_remapping"; the first one counts.
std::optional<std::string> TryGetScreenRemapping(const std::string& screen);

/// Without a screen all rules of the panel apply. They stand in the config with the panel's name in
/// lower case.
std::vector<AddClassPresentable> GetClassesToAdd(const std::string& panel,
                                                 const std::string& screen = {});
/// The rules that found their element.
std::vector<AddClassPresentable> ApplyConfigClassesToVisualElement(const std::string& panel,
                                                                   const std::string& screen,
                                                                   toolkit::Element& root);

}  // namespace ui::ScreenUtils

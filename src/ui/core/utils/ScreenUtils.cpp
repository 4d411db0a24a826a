/*
 * Reads rules for screens from the client configs and applies them. `RulesOf` fetches the list of
 * one config, and the public functions build on it: one looks for a replacement screen, one
 * filters the rules of a panel, and one adds their classes to elements.
 */
#include "ui/core/utils/ScreenUtils.h"

#include "norvu_ui/assets/screens/common/presentables/screens.pb.h"
#include "platform/data/ClientConfigsManager.h"
#include "toolkit/core/Element.h"
#include "ui/core/store/GameUIManager.h"

namespace ui::ScreenUtils {
namespace {

// Without the manager or the config the list is empty, so callers need no check of their own.
template <class T>
std::vector<T> RulesOf(const std::string& config) {
    const auto* const manager = GameUIManager::ManagerOfType<platform::ClientConfigsManager>();
    const auto found = manager ? manager->ClientConfigs().Find(config) : nullptr;
    return found ? found->TryGetPresentables<T>() : std::vector<T>();
}

}  // namespace

std::optional<std::string> TryGetScreenRemapping(const std::string& screen) {
    using norvu_ui::assets::screens::common::presentables::SwapScreenPresentable;
    for (const auto& rule : RulesOf<SwapScreenPresentable>("screen_remapping")) {
        if (rule.from() == screen) return rule.to();
    }
    return std::nullopt;
}

std::vector<AddClassPresentable> GetClassesToAdd(const std::string& panel,
                                                 const std::string& screen) {
    auto rules = RulesOf<AddClassPresentable>(base::ToLowerAscii(panel));
    std::erase_if(rules, [&](const AddClassPresentable& rule) {
        // A rule is dropped only if both sides name a screen and the names differ. For the screen
        // "Shop", a rule for "Shop" and one without a screen stay, while one for "Home" goes.
        return !screen.empty() && !rule.screen().empty() && rule.screen() != screen;
    });
    return rules;
}

std::vector<AddClassPresentable> ApplyConfigClassesToVisualElement(const std::string& panel,
                                                                   const std::string& screen,
                                                                   toolkit::Element& root) {
    auto rules = GetClassesToAdd(panel, screen);
    // The predicate also does the work: it runs once for each rule, adds the class if the element
    // exists, and otherwise has the rule removed from the result.
    std::erase_if(rules, [&](const AddClassPresentable& rule) {
        toolkit::Element* const element = root.Q(rule.name());
        if (element) element->AddClass(rule.class_name());
        return !element;
    });
    return rules;
}

}  // namespace ui::ScreenUtils

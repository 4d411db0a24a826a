#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// The style class and the image keys for a hero's class: "might", "agility", "resilience" or
/// "tactics".
namespace HeroClassUtility {

inline std::string GetHeroClassStyle(const std::string& heroClass) {
    return "hero-class--" + heroClass;
}
inline std::string GetHeroClassIconAddress(const std::string& heroClass) {
    return "hero_class_base_icon_" + heroClass;
}
inline std::string GetHeroClassBadgeAddress(const std::string& heroClass) {
    return "hero_class_badge_" + heroClass;
}

}  // namespace HeroClassUtility

/// Shows a hero's class: its name in a label and its icon in a `TrovImage`. Both get the style
/// class.
class HeroClassElement : public TrovVisualElement {
public:
    const std::string& HeroClass() const { return _heroClass; }
    void SetHeroClass(std::string heroClass);

protected:
    void UpdateElement() override { SetHeroClass(_heroClass); }

private:
    std::string _heroClass;
};

}  // namespace ui

/*
 * Shows a hero's class by swapping a style class on the element and its image, then setting the
 * label and the icon.
 */
#include "ui/widgets/items/HeroClassElement.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/HeroUtils.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

using namespace HeroClassUtility;

void HeroClassElement::SetHeroClass(std::string heroClass) {
    // The former class is needed to take its style off. Removing comes before adding:
    // `UpdateElement` passes the same class again, and the opposite order would then leave no
    // style.
    const std::string last = std::exchange(_heroClass, heroClass);
    auto* const icon = Q<TrovImage>();
    for (Element* const part : {static_cast<Element*>(this), static_cast<Element*>(icon)}) {
        if (!part) continue;
        if (!last.empty()) part->RemoveClass(GetHeroClassStyle(last));
        if (!heroClass.empty()) part->AddClass(GetHeroClassStyle(heroClass));
    }
    const auto name = HeroUtils::RoleStringLookup.find(heroClass);
    auto* const label = Q<toolkit::Label>();
    // A class missing from the lookup leaves the label's text as it was.
    if (label && name != HeroUtils::RoleStringLookup.end()) {
        label->SetText(StringUtils::ToUpper(std::string(name->second)));
    }
    if (icon && !heroClass.empty()) icon->SetImage(GetHeroClassIconAddress(heroClass));
}

}  // namespace ui

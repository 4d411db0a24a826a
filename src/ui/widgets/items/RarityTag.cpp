/*
 * Turns a rarity into a style class and a translated name, and hides itself if there is no name.
 * The setters store their value and apply it at once, and UpdateElement applies the stored values
 * again.
 */
#include "ui/widgets/items/RarityTag.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/RarityLook.h"

namespace ui {

namespace {

const std::map<RarityTagSize, std::string> SizeClasses = {
    {RarityTagSize::Small, "rarity-size-small"}, {RarityTagSize::Medium, "rarity-size-medium"}};

}  // namespace

std::string RarityTag::MapRarityToClass(ui::Rarity rarity) {
    const RarityLook* const look = LookOf(rarity);
    return look ? look->ClassEnding : "";
}

void RarityTag::SetRarity(ui::Rarity rarity) {
    _rarity = rarity;
    SetRarityClass(*this, "", rarity);
    // The number of the enumerator is part of the text's ID, so renumbering the rarities would
    // change which name is shown.
    const std::string id =
        "ID_COMMON_HEROES_BASE_RANK_T" + std::to_string(static_cast<int>(rarity));
    // The English text decides, so a translation missing in another language doesn't hide the tag.
    const bool isNamed = !EnglishText(id).empty();
    SetVisible(this, isNamed);
    if (isNamed) SetText(Text{id});
}

void RarityTag::SetRarity(const std::string& rarityClass) {
    const ui::Rarity rarity = RarityOfClass(rarityClass);
    if (rarity != ui::Rarity::Unspecified) SetRarity(rarity);
}

void RarityTag::SetButtonSize(Size size) {
    _size = size;
    SwapInClassList(*this, size, SizeClasses);
}

void RarityTag::SetText(const std::string& text) {
    // Without a label the text is dropped, not kept for later.
    if (auto* const label = Q<toolkit::Label>()) label->SetText(StringUtils::ToUpper(text));
}

void RarityTag::UpdateElement() {
    SetRarity(_rarity);
    SetButtonSize(_size);
}

void RarityTag::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add<ui::Rarity>("rarity", [](Element& element, ui::Rarity rarity) {
        static_cast<RarityTag&>(element).SetRarity(rarity);
    });
    attributes.Add("button-size", &RarityTag::SetButtonSize);
}

}  // namespace ui

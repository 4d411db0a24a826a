#pragma once

#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class RarityTagSize : int32_t { Small, Medium };
ENUM_NAMES(RarityTagSize, Small, Medium)

/// A word for how rare something is, in the colour that goes with it. What has no such word isn't
/// shown.
class RarityTag : public TrovVisualElement {
public:
    using Size = RarityTagSize;

    ui::Rarity Rarity() const { return _rarity; }
    void SetRarity(ui::Rarity rarity);
    /// By its class: "common", "uncommon", "rare", "epic" or "legendary". Others change nothing.
    void SetRarity(const std::string& rarityClass);
    void SetButtonSize(Size size);
    /// Shows the text in capitals.
    void SetText(const std::string& text);

    /// Empty for those that have none.
    static std::string MapRarityToClass(ui::Rarity rarity);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    ui::Rarity _rarity = ui::Rarity::Unspecified;
    Size _size = Size::Medium;
};

}  // namespace ui

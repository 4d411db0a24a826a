#pragma once

#include "ui/core/store/UIPosition.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/MarbolenTween.h"
#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/texts/Explanation.h"

namespace economy {
class StandardPresentationEntry;
}

namespace ui {

enum class ItemCardSize : int32_t { Small, Large };
ENUM_NAMES(ItemCardSize, Small, Large)
enum class ItemCardType : int32_t { CARD, FRAME };
ENUM_NAMES(ItemCardType, CARD, FRAME)

/// The card of an item that was won or bought, with its amount. Its corners are random, and it is
/// invisible until `Show` is called. Its parts are the `TrovShape` "cardFrameShape", the
/// `TrovImage` "icon", the label "label-amount" and the `HalftoneParticles` "icon-particles".
class ItemCard : public VisualElementWithSubscriptions {
public:
    ~ItemCard() override { MarbolenTween::CancelAnim(_animShowHide); }

    void SetSize(ItemCardSize size);
    void SetType(ItemCardType type);
    /// Shows an image and, if there is one, an amount.
    void SetData(const std::string& icon, std::optional<int> amount = {});
    void SetData(const economy::StandardPresentationEntry& entry);
    void SetTooltipData(const std::string& tooltipId, const std::string& title,
                        const std::string& description, UIPosition position = UIPosition::Top) {
        _explanation.Set(tooltipId, title, description, position);
    }

    // These return their animation, so that callers can continue after it.
    MarbolenTween::Sequence Show(bool skipAnim = false);
    MarbolenTween::Sequence Hide();
    void HideImmediately();

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void Dispose() override;
    /// Sets the color of the frame and the dots, unless the entry has a color of its own.
    void SetRarity(Rarity rarity);

private:
    void UpdateElement();
    void SetIcon(const std::string& key);
    void SetAmount(const std::string& text);
    void UpdateColors();
    Rarity ShownRarity() const { return _isEmblem ? Rarity::T3 : _rarity; }
    /// Applies the look that the card has while no animation is playing.
    void SetIsShown(bool shown);

    ItemCardSize _size = ItemCardSize::Large;
    ItemCardType _type = ItemCardType::CARD;
    Rarity _rarity = Rarity::Unspecified;
    bool _isEmblem = false;  // whether it is the emblem of an achievement
    std::optional<toolkit::Color> _border;
    bool _isShown = false;
    MarbolenTween::Sequence _animShowHide;
    Explanation _explanation{*this, false};
};

}  // namespace ui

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

/// An item that is won or bought, and how many of it. The card's corners are drawn anew each time,
/// and nothing of it is seen until it is shown. Its parts are the `TrovShape` "cardFrameShape", the
/// `TrovImage` "icon", the label "label-amount" and the `HalftoneParticles` "icon-particles".
class ItemCard : public VisualElementWithSubscriptions {
public:
    ~ItemCard() override { MarbolenTween::CancelAnim(_animShowHide); }

    void SetSize(ItemCardSize size);
    void SetType(ItemCardType type);
    /// Shows a picture and an amount; without one it tells none.
    void SetData(const std::string& icon, std::optional<int> amount = {});
    void SetData(const economy::StandardPresentationEntry& entry);
    void SetTooltipData(const std::string& tooltipId, const std::string& title,
                        const std::string& description, UIPosition position = UIPosition::Top) {
        _explanation.Set(tooltipId, title, description, position);
    }

    // Their sequences, so that others can go on after them.
    MarbolenTween::Sequence Show(bool skipAnim = false);
    MarbolenTween::Sequence Hide();
    void HideImmediately();

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void Dispose() override;
    /// The colour of its frame and its dots, where the entry has none of its own.
    void SetRarity(Rarity rarity);

private:
    void UpdateElement();
    void SetIcon(const std::string& key);
    void SetAmount(const std::string& text);
    void UpdateColors();
    Rarity ShownRarity() const { return _isEmblem ? Rarity::T3 : _rarity; }
    /// Shows or hides the card at once, as it is between the animations.
    void SetIsShown(bool shown);

    ItemCardSize _size = ItemCardSize::Large;
    ItemCardType _type = ItemCardType::CARD;
    Rarity _rarity = Rarity::Unspecified;
    bool _isEmblem = false;  // of an achievement
    std::optional<toolkit::Color> _border;
    bool _isShown = false;
    MarbolenTween::Sequence _animShowHide;
    Explanation _explanation{*this, false};
};

}  // namespace ui

/*
 * Shows an item as a card with an icon, an amount and a frame coloured by border or rarity. New
 * data first stores the type and border, then `UpdateElement` applies them with the size, a random
 * frame shape and the colours. Showing and hiding run beside this: `_isShown` holds the wanted
 * state and `_animShowHide` the latest sequence, which is cancelled before another starts or the
 * card is disposed.
 */
#include "ui/widgets/items/ItemCard.h"

#include "economy/brokerage/BrokeragePresentation.h"
#include "platform/assets/Colors.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/strings/WidgetStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/HalftoneParticles.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/base/TrovShape.h"

namespace ui {

using engine::Ease;

namespace {

/// The offsets of the corners, clockwise from the top left.
using Corners = std::array<toolkit::Vector2, 4>;
// Three shapes for each size, from which `UpdateElement` picks one, so that cards side by side
// don't look identical.
constexpr Corners CornerOffsetsLarge[] = {{{{0, 0}, {0, 3}, {4.5f, 0}, {4.5f, 0}}},
                                          {{{0, 2.5f}, {0, 0}, {4.5f, 0}, {4.5f, 0}}},
                                          {{{5, 2}, {5, 2}, {0, -1}, {0, 0.5f}}}};
constexpr Corners CornerOffsetsSmall[] = {{{{0, 0}, {0, 2}, {3.3f, 0}, {3.2f, 0}}},
                                          {{{0, 2}, {0, 0}, {3.2f, 0}, {3.2f, 0}}},
                                          {{{3.2f, 0}, {3, 0}, {0, 0}, {0, 2}}}};

const std::map<ItemCardSize, std::string> SizeClasses = {{ItemCardSize::Small, "reward--small"},
                                                         {ItemCardSize::Large, "reward--large"}};
const std::map<ItemCardSize, std::string> LabelClasses = {
    {ItemCardSize::Small, "trov-subheading-xs"}, {ItemCardSize::Large, "trov-subheading-sm"}};
const std::map<ItemCardType, std::string> TypeClasses = {
    {ItemCardType::CARD, "reward--type-card"}, {ItemCardType::FRAME, "reward--type-frame"}};

constexpr const char *Frame = "cardFrameShape", *Icon = "icon", *Amount = "label-amount";

// The given alpha replaces the one that comes from the hex value.
toolkit::Color Faint(std::string_view hex, float alpha) {
    toolkit::Color color = TrovUtils::HexToColor(hex);
    color.a = alpha;
    return color;
}

}  // namespace

// While an animation is playing, it controls the opacities. Applying `_isShown` then would reveal
// at once the parts whose turn hasn't come yet.
void ItemCard::Bind() {
    // `Show` may have been called before the card was attached.
    if (!_animShowHide || !_animShowHide->IsPlaying()) SetIsShown(_isShown);
    UpdateElement();
    _explanation.Attach();
}

void ItemCard::Dispose() {
    // The tweens refer to parts of the card and a callback uses `this`, so the sequence is
    // cancelled before the base class is disposed.
    MarbolenTween::CancelAnim(std::exchange(_animShowHide, nullptr));
    VisualElementWithSubscriptions::Dispose();
}

void ItemCard::SetSize(ItemCardSize size) {
    _size = size;
    UpdateElement();
}

void ItemCard::SetType(ItemCardType type) {
    _type = type;
    UpdateElement();
}

// Updates just the colours, so the frame keeps its shape; `UpdateElement` would draw a new one.
void ItemCard::SetRarity(Rarity rarity) {
    _rarity = rarity;
    UpdateColors();
}

void ItemCard::UpdateElement() {
    const bool isSmall = _size == ItemCardSize::Small;
    SwapInClassList(*this, _size, SizeClasses);
    SwapInClassList(*this, _type, TypeClasses);
    if (Element* const label = Q(Amount)) SwapInClassList(*label, _size, LabelClasses);
    auto* const frame = Q<TrovShape>(Frame);
    if (!frame) return;
    const std::span<const Corners> all = isSmall ? CornerOffsetsSmall : CornerOffsetsLarge;
    const Corners& corners = all[engine::Random::Range(0, static_cast<int>(all.size()))];
    frame->SetCornerOffsets(corners[0], corners[1], corners[2], corners[3]);
    frame->SetHasStroke(true);
    frame->SetStrokeWidth(isSmall ? 1.52f : 2);
    UpdateColors();
}

void ItemCard::UpdateColors() {
    const RarityLook* const look = LookOf(ShownRarity());
    SetRarityClass(*this, "reward--", ShownRarity());
    if (auto* const frame = Q<TrovShape>(Frame)) {
        // A border from the data comes first, then the colour of the rarity, then a faint blue. So
        // a card with both a border and a rarity has its frame drawn in the border's colour.
        frame->SetStrokeColor(_border ? *_border
                              : look  ? TrovUtils::HexToColor(look->Color)
                                      : Faint("#82B5FF", 0.4f));
    }
}

// An empty icon key changes the amount alone: icon, tooltip and border stay as they were. A
// missing amount becomes an empty text.
void ItemCard::SetData(const std::string& icon, std::optional<int> amount) {
    if (!icon.empty()) {
        SetIcon(icon);
        _explanation.Clear();
        _border = Faint("#79FFFF", 0.3f);
        UpdateElement();
    }
    SetAmount(amount ? "+" + StringUtils::FormatNumber(*amount) : "");
}

void ItemCard::SetData(const economy::StandardPresentationEntry& entry) {
    // Comes first because it also sets `_isEmblem`, which decides about the tooltip below, and
    // `_type`, which `UpdateElement` applies at the end.
    SetIcon(entry.Icon);
    // A quantity of 5 gets a plus sign; 0 and negative quantities don't.
    SetAmount((entry.Quantity > 0 ? "+" : "") + StringUtils::FormatNumber(entry.Quantity));
    const std::string tooltipId = entry.Icon.empty() ? "item_card" : "item_card_" + entry.Icon;
    // A title or a description alone is enough for a tooltip. An emblem with neither gets a
    // general text, and for other entries the former tooltip is cleared so that a reused card
    // doesn't keep it.
    if (!entry.Title.empty() || !entry.Description.empty()) {
        SetTooltipData(tooltipId, entry.Title, entry.Description);
    } else if (_isEmblem) {
        SetTooltipData(tooltipId, WidgetStrings::Achievement, WidgetStrings::AchievementEmblem);
    } else {
        _explanation.Clear();
    }
    _border = platform::ZekToColor(entry.Border ? entry.Border->Color.get() : nullptr);
    UpdateElement();
}

void ItemCard::SetIcon(const std::string& key) {
    _isEmblem = key.starts_with("achievements");
    // The key decides the type, so a key starting with "frame" overrides what `SetType` set
    // before. The class changes only with the next `UpdateElement`.
    _type = key.starts_with("frame") ? ItemCardType::FRAME : ItemCardType::CARD;
    if (auto* const icon = Q<TrovImage>(Icon)) icon->SetImageOrNone(key);
}

void ItemCard::SetAmount(const std::string& text) { ShowText(*this, Amount, text); }

void ItemCard::SetIsShown(bool shown) {
    _isShown = shown;
    for (const char* const name : {Frame, Icon, Amount}) {
        Element* const part = Q(name);
        if (!part) continue;
        part->InlineStyle().SetOpacity(shown);
        // An animation that was cut off may have left the part at another scale.
        part->SetTransformScale({1, 1, 1});
    }
}

// Plays the parts in turn: the icon from 0, particles and frame from 0.3, the amount from 0.45.
// These are times within the sequence, before `TimeScale` is applied.
MarbolenTween::Sequence ItemCard::Show(bool skipAnim) {
    using namespace MarbolenTween;
    HideImmediately();  // hides each part until its animation begins
    // Hiding has just set this to false. It must be true again, or the next `Bind` after the
    // animation would hide the card.
    _isShown = true;
    _animShowHide = MarbolenTweenSequence();
    _animShowHide->TimeScale = 0.55f;
    const auto comes = [this](Element& part, float at) {
        _animShowHide->Insert(at, ScaleIn(part, 0.25f, Ease::OutBack));
        _animShowHide->Insert(at, FadeFromTo(part, 0, 1, 0.15f));
    };
    if (Element* const icon = Q(Icon)) {
        _animShowHide->Insert(0, ScaleFromTo(*icon, 0.35f, 3, 1, Ease::OutBack));
        _animShowHide->Insert(0, FadeFromTo(*icon, 0, 1, 0.15f));
        // Starts at 0.2 and lasts 0.15, so it ends at 0.35 together with the scaling from 3 to 1.
        _animShowHide->Insert(0.2f, Shake(*icon, {}, 0.15f, {2, 2, 1}));
    }
    if (auto* const particles = Q<HalftoneParticles>("icon-particles"); particles && !skipAnim) {
        // A rarity below T1 is raised to T1 for the particles.
        _animShowHide->InsertCallback(
            0.3f, [this, particles] { particles->Explode(std::max(ShownRarity(), Rarity::T1)); });
    }
    if (Element* const frame = Q(Frame)) comes(*frame, 0.3f);
    if (Element* const amount = Q(Amount)) {
        comes(*amount, 0.45f);
        _animShowHide->Insert(0.45f, Shake(*amount, {}, 0.15f, {2, 2, 1}));
    }
    // The parts were hidden above, so without the animation the sequence jumps to its end to make
    // them visible.
    if (skipAnim) _animShowHide->Complete();
    return _animShowHide;
}

// The card is hidden at once. The empty sequence gives callers something to wait for, as with
// `Show`.
MarbolenTween::Sequence ItemCard::Hide() {
    HideImmediately();
    return _animShowHide = MarbolenTween::MarbolenTweenSequence();
}

void ItemCard::HideImmediately() {
    // Cancelled before the parts are hidden, so that a running tween can't change their opacity
    // afterwards.
    MarbolenTween::CancelAnim(std::exchange(_animShowHide, nullptr));
    SetIsShown(false);
}

void ItemCard::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    attributes.Add("size", &ItemCard::SetSize);
    attributes.Add("type", &ItemCard::SetType);
}

}  // namespace ui

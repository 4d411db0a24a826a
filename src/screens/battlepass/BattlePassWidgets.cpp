/*
 * Implements the elements that the battle pass screens are built from: the reward card, the column
 * that holds a premium and a free card, the progress bar, the level badge and the countdown. Data
 * comes in through setters that write texts, swap style classes and start animations. Many of
 * these setters are also declared as attributes, so a layout can drive them as well as code. Child
 * elements are looked up when needed, and most lookups tolerate a missing part by skipping its
 * step.
 */
#include "screens/battlepass/BattlePassWidgets.h"

#include <algorithm>

#include "toolkit/controls/Label.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/HalftoneParticles.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/InfoButton.h"

namespace ui {

namespace {

/// Writes the text to a label and to its outline or shadow, which is a second label behind it.
void WriteTwice(toolkit::Element& parent, const char* label, const char* behind,
                const std::string& text) {
    WriteText(parent, label, text);
    WriteText(parent, behind, text);
}

}  // namespace

// --- A card.

void BattlePassCard::Bind() {
    // The info button is outside of this container, so that it can be pressed separately.
    ButtonContainer = AnimatedContainer = Q("bp-card__animated-container");
    AnimatedButtonBase::Bind();
}

void BattlePassCard::UpdateElement() {
    AnimatedButtonBase::UpdateElement();
    _explanation.Attach();
}

// The track type isn't part of the data: it is set separately through `SetCardTrackType` and stays
// as it was when the card gets new data.
void BattlePassCard::SetData(const BattlePassCardData& card) {
    SetCardType(card.CardType);
    SetCardState(card.State);
    SetRarity(card.Rarity);
    SetHeroPoseAddress(card.HeroPoseAddress);
    SetQuantity(card.ItemQuantity);
    SetItemAddressableIconName(card.ItemIconAddress);
    if (auto* const info = Q<InfoButton>()) info->SetCallback(card.InfoCallback);
    const std::string& picture =
        card.ItemIconAddress.empty() ? card.HeroPoseAddress : card.ItemIconAddress;
    // The explanation's key follows the picture: a card with the pose "a" and no icon gets
    // "card_a", and one with neither gets "card".
    _explanation.Set(picture.empty() ? "card" : "card_" + picture, card.Title, card.Description,
                     UIPosition::Top, card.Subtitle);
}

void BattlePassCard::SetCardType(Type type) {
    static const std::map<Type, std::string> classes = {{Type::Hero, "bp-card--hero"},
                                                        {Type::Item, "bp-card--item"},
                                                        {Type::Cosmetic, "bp-card--cosmetic"}};
    SwapInClassList(*this, type, classes);
}

void BattlePassCard::SetCardTrackType(TrackType track) {
    static const std::map<TrackType, std::string> classes = {
        {TrackType::Premium, "bp-card--premium"}, {TrackType::Free, "bp-card--free"}};
    SwapInClassList(*this, track, classes);
}

void BattlePassCard::SetCardState(State state) {
    static const std::map<State, std::string> classes = {{State::Locked, "bp-card--locked"},
                                                         {State::Ready, "bp-card--ready"},
                                                         {State::Claimed, "bp-card--claimed"}};
    SwapInClassList(*this, state, classes);
    // The state before decides what is animated. Setting the same state again returns early, so
    // refreshing a ready card doesn't restart its breathing.
    const State before = std::exchange(_state, state);
    if (state == before) return;
    // Ends the animation of the old state, such as the looping shine of a ready card, before the
    // new state starts its own.
    _animState.End(true);
    if (state == State::Ready) Breathe();
    // Going from ready to claimed plays the flourish. A card that arrives as claimed from another
    // state, as when the screen is first filled, just takes the class.
    if (state == State::Claimed && before == State::Ready) ShowClaimed();
}

void BattlePassCard::Breathe() {
    Element* const shine = Q({}, "bp-card__shine");
    if (!shine) return;
    const auto breath = _animState.Begin();
    breath->Loops = -1;
    // Running back and forth returns the shine to its starting scale smoothly, with no jump
    // between loops.
    breath->LoopType = engine::LoopType::BackAndForth;
    breath->Insert(0,
                   MarbolenTween::ScaleFromTo(*shine, 1.2f, 0.9f, 1.05f, engine::Ease::InOutSine));
}

void BattlePassCard::ShowClaimed() {
    Element* const flash = Q({}, "bp-card__flash");
    Element* const tick = Q({}, "bp-card__check");
    // Both parts are needed: if one is missing, the card changes its class without a flourish.
    if (!flash || !tick) return;
    const auto claimed = _animState.Begin();
    // Both tweens are inserted at 0 in one sequence, so they belong together and the next change
    // of state ends both.
    claimed->Insert(0, MarbolenTween::FadeFromTo(*flash, 0.9f, 0, 0.35f));
    claimed->Insert(0, MarbolenTween::ScaleFromTo(*tick, 0.3f, 0, 1, engine::Ease::OutBack, 0.25f));
}

void BattlePassCard::SetRarity(Rarity rarity) {
    static const std::map<Rarity, std::string> classes = {{Rarity::T1, "bp-card--common"},
                                                          {Rarity::T2, "bp-card--uncommon"},
                                                          {Rarity::T3, "bp-card--rare"},
                                                          {Rarity::T4, "bp-card--epic"},
                                                          {Rarity::T5, "bp-card--legendary"}};
    // A rarity beyond T5 has no class here and leaves the one set before.
    if (rarity <= Rarity::T5) SwapInClassList(*this, rarity, classes);
}

void BattlePassCard::SetHeroPoseAddress(const std::string& key) {
    auto* const pose = Q<TrovImage>("bp-hero-card__hero-pose");
    // `SetData` passes an empty key for the address that the card's type doesn't use, so an empty
    // key leaves the image alone. The item icon below works the same way.
    if (pose && !key.empty()) pose->SetImage(key);
}

void BattlePassCard::SetItemAddressableIconName(const std::string& key) {
    auto* const icon = Q<TrovImage>("bp-item-card__item-icon");
    if (icon && !key.empty()) icon->SetImage(key);
}

void BattlePassCard::SetQuantity(int quantity) {
    // Heroes and cosmetics keep the default quantity of 0. The label still gets "x0" then, and
    // this class marks that there is no quantity to show.
    EnableClass("bp-item-card--no-quantity", quantity == 0);
    WriteTwice(*this, "bp-item-card__quantity", "bp-item-card__quantity-outline",
               "x" + StringUtils::FormatNumber(quantity));
}

void BattlePassCard::DeclareAttributes(toolkit::Attributes& attributes) const {
    AnimatedButtonBase::DeclareAttributes(attributes);
    attributes.Add("card-type", &BattlePassCard::SetCardType);
    attributes.Add("card-track-type", &BattlePassCard::SetCardTrackType);
    attributes.Add("card-state", &BattlePassCard::SetCardState);
    attributes.Add("rarity", &BattlePassCard::SetRarity);
    attributes.Add("hero-pose-address", &BattlePassCard::SetHeroPoseAddress);
    attributes.Add("quantity", &BattlePassCard::SetQuantity);
    attributes.Add("item-addressable-icon-name", &BattlePassCard::SetItemAddressableIconName);
}

// --- A column.

void BattlePassColumn::SetData(const BattlePassColumnData& column) {
    SetLevelNumber(column.LevelNumber);
    // `ColumnOf` leaves this state and those of the cards at their defaults, so fill them in from
    // `ColumnState` and `CardState` before calling this. Passing the defaults to a ready card
    // would also reset its remembered state, and a claim right after that would play no flourish.
    SetTrackState(column.TrackState);
    // `data` points to an optional: `*data` tells whether the level has a reward on that track,
    // and `**data` is the card itself.
    for (const auto& [part, data] : {std::pair("bp-column__premium-card", &column.PremiumCardData),
                                     std::pair("bp-column__free-card", &column.FreeCardData)}) {
        auto* const card = TryQFromInstance<BattlePassCard>(*this, part);
        if (!card) continue;
        if (*data) card->SetData(**data);
        // A missing card leaves its space empty.
        card->InlineStyle().SetVisibility(*data ? toolkit::Visibility::Visible
                                                : toolkit::Visibility::Hidden);
    }
}

void BattlePassColumn::SetTrackState(State state) {
    static const std::map<State, std::string> classes = {{State::Locked, "bp-column--locked"},
                                                         {State::Milestone, "bp-column--milestone"},
                                                         {State::Complete, "bp-column--complete"}};
    SwapInClassList(*this, state, classes);
}

void BattlePassColumn::SetLevelNumber(int level) {
    WriteTwice(*this, "bp-column__label", "bp-column__label-outline", std::to_string(level));
}

void BattlePassColumn::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("track-state", &BattlePassColumn::SetTrackState);
    attributes.Add("level-number", &BattlePassColumn::SetLevelNumber);
}

// --- The progress bar between two levels.

void BattlePassProgressBar::SetCurrentProgress(float progress) {
    // Clamped since attributes can pass other values: 1.3 becomes 1 and -0.2 becomes 0.
    _currentProgress = std::clamp(progress, 0.f, 1.f);
    AnimateProgress();
}

void BattlePassProgressBar::AnimateProgress() {
    Element* const fill = Q("bp-progress-bar__fill");
    if (!fill) return;
    SetVisible(fill, _currentProgress > 0);
    // The width runs from 0 to 100, so a progress of 0.3 animates to 30.
    _animLevel.Begin()->Insert(0, MarbolenTween::Width(*fill, _currentProgress * 100, 0.25f,
                                                       engine::Ease::InOutCirc, 0, {}, true));
}

void BattlePassProgressBar::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("current-progress", &BattlePassProgressBar::SetCurrentProgress);
}

// --- The player's level.

void BattlePassLevel::ApplicationBind() {
    WriteText(*this, "bp-level__lvl-label", BattlePassStrings::LvlText);
}

void BattlePassLevel::UpdateElement() {
    // Applies the stored values again, so that the labels, the class and the particles match them
    // after an update. The setters store what they are given, so repeating them changes nothing
    // else.
    SetCurrentLevel(_currentLevel);
    SetIsPremium(_isPremium);
}

void BattlePassLevel::SetCurrentLevel(int level) {
    _currentLevel = level;
    WriteTwice(*this, "bp-level__level", "bp-level__level-shadow", std::to_string(level));
}

void BattlePassLevel::SetIsPremium(bool isPremium) {
    _isPremium = isPremium;
    EnableClass("bp-level--premium", isPremium);
    for (auto* const particles : All<HalftoneParticles>()) {
        isPremium ? particles->Show() : particles->Hide();
    }
}

void BattlePassLevel::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("current-level", &BattlePassLevel::SetCurrentLevel);
    attributes.Add("is-premium", &BattlePassLevel::SetIsPremium);
}

// --- The time left.

void BattlePassDuration::ApplicationBind() {
    WriteText(*this, "bp-duration__time-remaining-label", CommonStrings::TimeRemaining);
}

void BattlePassDuration::SetEndTime(std::optional<base::UtcTime> end) {
    // Without an end time the whole element is hidden, not just the timer. Setting one later shows
    // it again.
    SetVisible(this, end.has_value());
    // The old countdown goes before the checks below, so that a missing end time or label leaves
    // none running.
    _countdown.reset();
    auto* const label = TryQFromInstance<toolkit::Label>(*this, "bp-duration__timer", "timer-time");
    if (!end || !label) return;
    using Format = CountdownLabelController::FormatSpecificity;
    _countdown.emplace(*label, CountdownLabelController::Options{.Format = Format::Detailed});
    _countdown->Start(*end);
}

void BattlePassDuration::Dispose() {
    // The countdown was built on a label inside this element, so it is released before the base
    // class disposes of the element.
    _countdown.reset();
    TrovVisualElement::Dispose();
}

}  // namespace ui

/*
 * Draws a hero's card and keeps it current while the hero changes. The card hands its own data
 * source to the portrait, and the portrait hands it to the frame, so all three read one data
 * object. Callbacks registered in `Bind` turn property changes into classes, pictures and
 * visibility. A change of "Character" starts `Follow`, which subscribes to the hero and writes its
 * new values to that data object, from where they reach the elements through the same callbacks.
 * Subscriptions end when the card is detached, loses its data or gets another hero.
 */
#include "screens/heroes/GridHeroCard.h"

#include "engagement/reddots/RedDotManager.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/RedDotBadge.h"
#include "ui/widgets/specialmoves/SpecialMoveCards.h"

namespace ui {

namespace {

// Needs an entry for each `HeroCardType`. The frame and the portrait both take their class from
// here, so one style sheet rule can address both.
const std::map<HeroCardType, std::string> CardTypeToClassname = {
    {HeroCardType::Default, "hero-card--default"},
    {HeroCardType::Tall, "hero-card--tall"},
    {HeroCardType::HUD, "hero-card--hud"}};

/// Clears the previous picture first. Cards are reused, and would otherwise show the previous hero
/// until the new picture has loaded.
void ShowPicture(AsyncImage& image, const std::string& key) {
    // The key is cleared only if it differs, so that setting the same picture again doesn't blank
    // it.
    if (image.ImageKey() != key) image.SetImageKey("");
    image.SetImageKey(key);
}

}  // namespace

void GridHeroCardFrame::SetCardType(HeroCardType type) {
    SwapInClassList(*this, type, CardTypeToClassname);
}

void GridHeroCardFrame::Bind() {
    RegisterPropertyChangeCallback("Rarity", [this](HeroCardFrameData& data) {
        SetRarityClass(*this, "hero-frame--", data.Rarity());
    });
}

void GridHeroCardFrame::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithEditorConfigSwitch::DeclareAttributes(attributes);
    attributes.Add("card-type", &GridHeroCardFrame::SetCardType);
}

// `Bind` reads the stored type to choose the picture, so the type must be set before that. A later
// call changes only the class.
void HeroCardPortraitElement::SetCardType(HeroCardType type) {
    _cardType = type;
    SwapInClassList(*this, type, CardTypeToClassname);
}

void HeroCardPortraitElement::Bind() {
    auto& image = MustQ<AsyncImage>(*this, "hero-card-image");
    // Only one of the two pictures is followed, so a card doesn't request the one it won't show.
    // The HUD type takes the portrait, as the default type does.
    if (_cardType == HeroCardType::Tall) {
        RegisterPropertyChangeCallback("CardPose", [&image](HeroCardPortraitData& data) {
            ShowPicture(image, data.CardPose());
        });
    } else {
        RegisterPropertyChangeCallback("Portrait", [&image](HeroCardPortraitData& data) {
            ShowPicture(image, data.Portrait());
        });
    }
}

bool HeroCardPortraitElement::OnDataSourceChanged(HeroCardPortraitData*) {
    // The frame can use the same object because `HeroCardPortraitData` derives from
    // `HeroCardFrameData`. Its rarity therefore changes together with the picture.
    MustQFromInstance<GridHeroCardFrame>(*this, "hero-card-frame").SetDataSource(OwnDataSource());
    return true;
}

void HeroCardPortraitElement::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithEditorConfigSwitch::DeclareAttributes(attributes);
    attributes.Add("card-type", &HeroCardPortraitElement::SetCardType);
}

void GridHeroCard::Bind() {
    // The pips and the badge may be missing from a document, so `ApplyPips` and `BindRedDot` test
    // for null. The elements fetched with `MustQ` are required.
    _pips = Q("hero-card__pips");
    _badge = TryQFromInstance<NotificationBadge>(*this, "hero-card__red-dot");
    Element& hero = MustQ(*this, "hero-card__hero");
    Element& empty = MustQ(*this, "hero-card__empty");
    auto& classIcon = MustQ<AsyncImage>(*this, "hero-card-class-icon");

    RegisterPropertyChangeCallback("Rarity", [this](HeroCardData& data) {
        SetRarityClass(*this, "hero-card--", data.Rarity());
    });
    RegisterPropertyChangeCallback("HeroClass", [&classIcon](HeroCardData& data) {
        classIcon.SetImageKey(data.HeroClassAddressable());
    });
    RegisterPropertyChangeCallback("ItemSelectedIndex", [this](HeroCardData& data) {
        // A card that is selected without a place in an order shows a check mark.
        EnableClass("grid-card--placed", data.ItemSelectedIndex() >= 0);
    });
    RegisterPropertyChangeCallback("UseBenchStyling", [this](HeroCardData& data) {
        EnableClass("fighter-slot--bench", data.UseBenchStyling());
    });
    RegisterPropertyChangeCallback(
        "IsNext", [this](HeroCardData& data) { EnableClass("hero-card--next", data.IsNext()); });
    // The row depends on all three values, so a change of any of them recomputes it as a whole.
    for (const char* const property : {"TracksPips", "MaxPips", "Pips"}) {
        RegisterPropertyChangeCallback(property, [this](HeroCardData& data) { ApplyPips(data); });
    }
    RegisterPropertyChangeCallback("RedDotKey", [this](HeroCardData& data) { BindRedDot(data); });
    // Exactly one of the two parts is visible at a time. The red dot is bound again here as well
    // as for "RedDotKey", because its subscription needs both the key and the hero's ID.
    RegisterPropertyChangeCallback("Character", [this, &hero, &empty](HeroCardData& data) {
        hero.EnableClass("hidden", !data.Character());
        empty.EnableClass("hidden", data.Character() != nullptr);
        Follow(data);
        BindRedDot(data);
    });
}

// Builds the row once: a repeated call does nothing, and false doesn't remove an existing row. Use
// it before the card gets its hero, because `Follow` binds the slots only at the moment it runs.
void GridHeroCard::SetWithSpecialMoves(bool with) {
    if (!with || !_specialMoves.empty()) return;
    const auto row = std::make_shared<Element>();
    row->AddClass("hero-card__special-moves");
    row->SetPicking(toolkit::Picking::Ignore);
    MustQ(*this, "hero-card__hero").Add(row);
    for (int slot = 0; slot < 2; ++slot) {
        // The reference stays valid only until the next `emplace_back`, which may move the
        // vector's contents. It isn't used beyond this pass of the loop.
        const auto& data = _specialMoves.emplace_back(std::make_shared<SpecialMoveCardData>());
        data->SetSize(SpecialMoveSize::Mini);
        data->HideWhenEmpty = true;
        AddInstance<SpecialMoveCard>(*row).SetDataSource(data);
    }
}

void GridHeroCard::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithEditorConfigSwitch::DeclareAttributes(attributes);
    attributes.Add("with-special-moves", &GridHeroCard::SetWithSpecialMoves);
}

// The callbacks of these subscriptions capture this card, so none may go on running for a card
// that is no longer in use. `OnDataSourceChanged` also calls this when the data is removed.
void GridHeroCard::OnDetach() {
    for (const auto& move : _specialMoves) move->UnbindSpecialMove();
    _following.Clear();
    _redDot.End();
}

bool GridHeroCard::OnDataSourceChanged(HeroCardData* data) {
    MustQFromInstance<HeroCardPortraitElement>(*this, "hero-card-portrait")
        .SetDataSource(OwnDataSource());
    if (!data) OnDetach();
    return true;
}

void GridHeroCard::Follow(const HeroCardData& data) {
    // Ends the previous hero's subscriptions before the null test. Otherwise a card that now shows
    // another hero, or a free slot, would still receive the old hero's health and level.
    _following.Clear();
    const heroes::ICharacterPtr& hero = data.Character();
    if (!hero) return;
    // Write the values to the card's current data, which is the data of this hero.
    const auto follow = [this](const auto& values, auto take) {
        _following.Add(values.Subscribe([this, take](const auto& value) {
            // The data source can be gone by the time a value arrives, and the value is then
            // dropped.
            if (auto* const shown = DataSourceOfType()) take(*shown, value);
        }));
    };
    follow(hero->NowAsObservable(), [](auto& shown, const auto& now) { shown.Show(*now); });
    // The order in the vector is the order of the slots: element 0 follows the first move and
    // element 1 the second.
    if (!_specialMoves.empty()) {
        _specialMoves[0]->BindTo(hero->SpecialMove1AsObservable(), hero);
        _specialMoves[1]->BindTo(hero->SpecialMove2AsObservable(), hero);
    }
    // Only a hero in a fight has changing health and pips. For others the card keeps the values
    // from `HeroCardData::SetCharacter`, which are full health and no pips.
    const auto* const fighter = dynamic_cast<const modes::CharacterWithHealth*>(hero.get());
    if (!fighter) return;
    follow(fighter->NormalizedHealthAsObservable(),
           [](auto& shown, float health) { shown.SetHealth(health); });
    follow(fighter->NormalizeHealthWithPendingHealAsObservable(),
           [](auto& shown, float health) { shown.SetHealthNext(health); });
    follow(fighter->Stats().HealthTotalAsObservable(), [](auto& shown, float most) {
        // A total of 0 or less is ignored, so the card keeps its last usable maximum for the
        // health text.
        if (most > 0) shown.SetMaxHealth(most);
    });
    follow(fighter->PipsAsObservable(), [](auto& shown, int32_t pips) { shown.SetPips(pips); });
}

// Shows one element for each possible pip and marks the used ones. With `MaxPips` 3 and `Pips` 2,
// `left` is 2, so elements 0 and 1 stay full and element 2 is marked as spent. The row is hidden
// if the hero doesn't track pips or the maximum is 0 or less.
void GridHeroCard::ApplyPips(const HeroCardData& data) {
    if (!_pips) return;
    const int most = data.TracksPips() ? std::max(0, data.MaxPips()) : 0;
    SetVisible(_pips, most > 0);
    if (most == 0) return;
    // Elements are created again only when their number changes, since `Pips` can change often in
    // a fight. The row and the vector must be cleared together, because the loop below finds
    // elements by index.
    if (static_cast<int>(_pipElements.size()) != most) {
        _pips->Clear();
        _pipElements.clear();
        for (int i = 0; i < most; ++i) {
            const auto pip = std::make_shared<toolkit::Element>();
            pip->SetName("hero-card__pip-" + std::to_string(i));
            pip->AddClass("hero-card__pip");
            pip->SetPicking(toolkit::Picking::Ignore);
            _pips->Add(pip);
            _pipElements.push_back(pip);
        }
    }
    // Keeps the count within the row: 5 pips of 3 count as 3, and a negative number as 0. `most`
    // is at least 1 here, so the bounds are in the order that `std::clamp` requires.
    const int left = std::clamp(data.Pips(), 0, most);
    for (int i = 0; i < most; ++i) {
        _pipElements[i]->EnableClass("hero-card__pip--spent", i >= left);
    }
    _pips->EnableClass("hero-card__pips--empty", left == 0);
}

void GridHeroCard::BindRedDot(const HeroCardData& data) {
    // Ends the old subscription first, so that the previous hero's state can't reach the badge any
    // more. Without a key, a hero or a manager there is nothing to observe, and the badge is
    // hidden.
    _redDot.End();
    if (!_badge) return;
    auto* const dots = GameUIManager::ManagerOfType<engagement::RedDotManager>();
    if (data.RedDotKey().empty() || !data.Character() || !dots) return _badge->SetVisible(false);
    _redDot = dots->ObserveItem(data.RedDotKey(), data.Character()->ID())
                  .Subscribe([this](const auto& state) { ShowRedDot(*_badge, state); });
}

}  // namespace ui

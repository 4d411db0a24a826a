/*
 * Fills and animates one hero tile of the summary. SetData must run first, because it stores the
 * hero from which Show picks the sound and the closing steps. Reward cards are converted
 * separately and appear in their places when the answer arrives. Show puts all effects on one
 * sequence, shifted by the tile's delay, so that a row of tiles can open one after the other.
 */
#include "screens/summon/GachaSummaryLegend.h"

#include "screens/herodetails/HeroInfoDataBuilder.h"
#include "screens/summon/GachaUtil.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/brokerage/BrokerageItemCard.h"
#include "ui/widgets/heroes/OversurgeLabel.h"
#include "ui/widgets/items/HeroClassElement.h"

namespace ui {

namespace {

using engine::Ease;

constexpr const char *MoveCard = "gacha-summary-legend__special_move_or_token",
                     *CurrencyCard = "gacha-summary-legend__dupe_currency",
                     *ClassIcon = "gacha-summary__hero-class-icon",
                     *Oversurge = "oversurge-label-holder";

constexpr PressLook Look{.Ground = "content-mask", .ClickSound = AudioEvents::Click};

constexpr float TileWidth = 74;

// T3 and T5 have sounds of their own; all other rarities share the one in the default case.
const char* SoundOf(Rarity rarity) {
    switch (rarity) {
        case Rarity::T3:
            return "event:/Sfx/_Gacha/Gacha_SummaryScreen_ShowTile_Blue_Alpha_Lvl2";
        case Rarity::T5:
            return "event:/Sfx/_Gacha/Gacha_SummaryScreen_ShowTile_Orange_Omega_Lvl3";
        default:
            return "event:/Sfx/_Gacha/Gacha_SummaryScreen_ShowTile_Purple_Minion_Lvl1";
    }
}

}  // namespace

GachaSummaryLegend::GachaSummaryLegend() : _press(*this, Look) {
    _press.OnClick = [this] {
        // The hero is looked up at the time of the click. A tile without data, or a hero that
        // isn't found, ignores the click.
        const auto hero = _hero ? GachaUtil::FindHero(_hero->TemplateId()) : nullptr;
        if (hero) HeroInfoScreen::Open(HeroInfoDataBuilder::BuildHeroDetails(hero));
    };
}

void GachaSummaryLegend::SetData(const GachaOpenHeroPage& page) {
    _hero = page.HeroData;
    SetRarityClass(*this, "gacha-summary-legend--", _hero->HeroRarity);
    MustQ<TrovImage>(*this, "hero-asset").SetImageOrNone(_hero->HeroPoseImage());
    MustQFromInstance<HeroClassElement>(*this, ClassIcon).SetHeroClass(_hero->HeroRole());
    SetVisible(&MustQ(*this, "new-badge-holder"), !_hero->IsDupe);
    SetVisible(&MustQ(*this, Oversurge), _hero->IsDupe);
    auto& oversurge = MustQ<OversurgeLabel>(*this);
    // Shows the gain and not the level: a hero who rises from level 2 to level 5 gets "+3".
    oversurge.SetData("+" + std::to_string(_hero->OverSurgeNewLevel - _hero->OverSurgeOldLevel));
    // A duplicate that brought no upgrade is presented as being at the maximum.
    oversurge.SetIsMax(!_hero->IsOverSurgeUpgrade);
    ShowCard(MoveCard, _hero->SpecialMoveOrToken);
    ShowCard(CurrencyCard, _hero->DupeCurrency);
}

void GachaSummaryLegend::ShowCard(const char* instance, const economy::BrokerageListPtr& rewards) {
    Element& place = MustQ(*this, instance);
    // The place stays hidden until cards arrive, so no empty or outdated card can be seen. Without
    // rewards it remains hidden, and of several cards the first one is shown.
    SetVisible(&place, false);
    BrokerageCardDataManager::Get().ConvertToBrokerageItemCardData(
        rewards, WhileShown(*this, [&place](const BrokerageItemCards& cards) {
            SetVisible(&place, !cards.empty());
            if (!cards.empty()) MustQ<BrokerageItemCard>(place).SetDataSource(cards.front());
        }));
}

void GachaSummaryLegend::Show(float delay) {
    using namespace MarbolenTween;
    const Sequence sequence = _animShowHide.Begin();
    // Speeds up the whole sequence, including the delay, which is part of the insert positions.
    // The sound at 1.4, for example, is heard about 0.8 seconds after the start if the delay is 0.
    sequence->TimeScale = 1.75f;
    const auto add = [&](float at, Tween tween) { sequence->Insert(delay + at, std::move(tween)); };
    const auto play = [&](float at, const char* sound) {
        sequence->InsertCallback(delay + at, [sound] { PlayAudioEvent(sound); });
    };
    // Lets a small part rise by 60 while it fades in and grows. The class icon and both reward
    // cards share this entrance.
    const auto pop = [&](float at, Element& part) {
        add(at, TranslateYFromTo(part, 60, 0, 1, Ease::OutBack));
        add(at, FadeFromTo(part, 0, 1, 0.25f, Ease::InCirc));
        add(at, ScaleFromTo(part, 0.45f, 0, 1, Ease::OutBack));
    };
    Element &content = MustQ(*this, "content-mask"), &hero = MustQ(*this, "hero-asset"),
            &back = MustQ(*this, "halftone-back"), &front = MustQ(*this, "halftone-front"),
            &classIcon = MustQ(*this, ClassIcon),
            &move = MustQFromInstance<BrokerageItemCard>(*this, MoveCard),
            &currency = MustQFromInstance<BrokerageItemCard>(*this, CurrencyCard);

    // Placed at 0 and not at `delay`, so that a waiting tile takes up no width in the row. The
    // next tween then opens the parent to TileWidth when the tile's turn comes.
    sequence->Insert(0, WidthFromTo(*Parent(), 0, 0, 0));
    add(0, WidthFromTo(*Parent(), 0, TileWidth, 0.3f, Ease::InOutQuad));
    play(0, SoundOf(_hero->HeroRarity));
    add(0.15f, FadeFromTo(content, 0, 1, 0.25f, Ease::OutQuad));
    add(0.3f, FadeFromTo(hero, 0, 1, 0.15f));
    add(0.3f, TopFromTo(hero, 120, -65, 0.25f, Ease::OutBack));
    add(0.3f, ScaleFromTo(hero, 0.65f, 2, 1));
    add(0.3f, FadeFromTo(back, 0, 1, 0.75f));
    add(0.3f, ScaleFromTo(back, 1.5f, 0.5f, 1, Ease::OutQuad));
    add(0.3f, TopFromTo(MustQ(*this, "glint-1"), 420, -400, 1.25f, Ease::OutQuad));
    add(0.3f, ScaleYFromTo(MustQ(*this, "glint-1"), 6, 1, 1.25f, Ease::InOutQuad));
    add(0.3f, TopFromTo(MustQ(*this, "glint-2"), -200, 300, 2.25f, Ease::InOutQuad));
    add(0.55f, FadeFromTo(front, 0, 0.3f, 0.75f));
    add(0.55f, ScaleFromTo(front, 1.5f, 1.25f, 1, Ease::OutQuad));
    pop(0.9f, classIcon);
    pop(1.15f, move);
    pop(1.15f, currency);
    play(1.4f, "event:/Sfx/_Gacha/Gacha_Pull_SpecialMoveToken");
    // The Oversurge part follows well after the hero: first its holder at 3.05, then the label
    // with its sound at 4.3.
    if (_hero->IsDupe) {
        Element &holder = MustQ(*this, Oversurge), &label = MustQ<OversurgeLabel>(*this);
        add(3.05f, FadeFromTo(holder, 0, 1, 0.45f, Ease::InCirc));
        add(4.3f, ScaleFromTo(label, 0.85f, 0, 1, Ease::OutBack));
        add(4.3f, FadeFromTo(label, 0, 1, 0.35f));
        add(4.3f, TopFromTo(*label.Parent(), 50, -10, 0.65f, Ease::OutBack));
        play(4.3f, "event:/Sfx/_Gacha/Gacha_Pull_OversurgeXP");
        // Their tweens begin late, so both are made transparent now. Otherwise they would be
        // visible from the start and vanish when the fade begins.
        for (Element* const part : {&holder, &label}) part->InlineStyle().SetOpacity(0);
    } else {
        // The red dot for a new hero is set when the sound of the reward cards plays, not when the
        // tile opens.
        sequence->InsertCallback(delay + 1.4f,
                                 [this] { MustQ<NotificationBadge>(*this).SetNew(); });
    }
    // The same precaution for the parts that every hero has: they stay transparent until their own
    // fades start. The glints aren't included, as they have no fade.
    for (Element* const part : {&content, &hero, &back, &front, &classIcon, &move, &currency}) {
        part->InlineStyle().SetOpacity(0);
    }
}

}  // namespace ui

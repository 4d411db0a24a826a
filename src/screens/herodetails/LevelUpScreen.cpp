/*
 * Lets the player feed a hero, and celebrates when the hero gains a level. Bind creates the meal
 * and subscribes to the hero; from then on a changed selection leads to ShowMeal, and changed hero
 * values lead to OnHero, which refreshes the meal too. The button doesn't change the level itself:
 * it sends the request, and the celebration starts when the new values arrive. At the level gate
 * the details give way to a part that leads on to RankUpScreen.
 */
#include "screens/herodetails/LevelUpScreen.h"

#include "heroes/roster/CharactersManager.h"
#include "heroes/schemas/Characters.h"
#include "screens/herodetails/FoodRows.h"
#include "screens/herodetails/HeroDetailsPage.h"
#include "screens/herodetails/RankUpScreen.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroLevel.h"
#include "ui/widgets/heroes/LevelProgress.h"
#include "ui/widgets/heroes/Requirements.h"
#include "ui/widgets/inputs/Selector.h"
#include "ui/widgets/stats/StatDelta.h"

namespace ui {

using engine::Ease;
using enum TrovHeroDetailsMessage::HeroDetailsType;

namespace {

constexpr const char *Details = "level-up__details-container", *Bar = "level-up-screen__button-bar",
                     *Celebration = "level-up__sequence-container", *Gate = "level-up__gate",
                     *LevelUpButton = "level-up-screen__level-up-button",
                     *RankUpButton = "level-up-screen__rank-up-button";

}  // namespace

HeroProgressScreenData::HeroProgressScreenData(heroes::ICharacterPtr hero)
    : CharacterData(std::move(hero)) {
    BgType = TrovBackgroundType::EMPTY_DETAIL;
    const auto header = std::make_shared<TrovHeaderData>(TrovHeaderState::SHOW_BACK_AND_RESOURCES,
                                                         ResourceBarState::Currencies);
    // Without a hero the header has no title, and Bind leaves the screen empty.
    if (CharacterData) {
        header->Title = HeroDetailsPageContent::GetHeroDetailsTitle(*CharacterData->Template()) +
                        " / " + std::string(HeroStrings::RankAndLevelUp);
    }
    HeaderData = header;
}

LevelUpScreen::Parts LevelUpScreen::PartsIn() {
    return {Q(Details), Q(Bar), Q("level-up__hero-level")};
}

LevelUpScreen::Parts LevelUpScreen::PartsOut() {
    // The celebration has to stop before the parts are examined, or its later steps would bring
    // the details back while the screen is leaving.
    _animCelebration.End();
    Parts parts = PartsIn();
    parts.insert(parts.end(), {Q(Celebration), Q(Gate)});
    // A part that is already hidden would appear again in order to fade out.
    std::erase_if(parts, [](const Element* part) {
        return part->ResolvedStyle().Display == toolkit::Display::None ||
               part->ResolvedStyle().Opacity == 0;
    });
    return parts;
}

void LevelUpScreen::Bind() {
    const auto& hero = Data()->CharacterData;
    const auto* const roster = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    const auto* const inventory = GameUIManager::ManagerOfType<economy::InventoryManager>();
    if (!hero || !roster || !inventory) return;
    // The button receives the task of the request instead of just starting it, so a second tap
    // can't pay again while the first is under way. WhileAlive guards the callback, as the answer
    // may come after the screen and its meal are gone.
    MustQFromInstance<StandardButton>(*this, LevelUpButton)
        .SetUp(
            StandardButtonStyle::Primary, CommonStrings::LevelUpText,
            [this] { return _meal->Eat(WhileAlive(*this, [this] { _meal->Clear(); })); },
            StandardButtonSize::Medium)
        ->SetIcon("icon-currencies-soft");
    MustQFromInstance<StandardButton>(*this, RankUpButton)
        .SetUp(
            StandardButtonStyle::Primary, CommonStrings::RankUpText,
            [hero] {
                ScreenManager::Instance()->ClearToScreenWith(
                    "HeroInfoScreen", "RankUpScreen", std::make_shared<RankUpScreenData>(hero));
            },
            StandardButtonSize::Medium);
    MustQ<MinMaxSelector>(*this).SelectorButtonCallback = [this](int step) {
        // Reads _food at the time of the press, so the same callback serves whichever food is
        // selected.
        _meal->Step(_food, step);
    };

    // The meal must exist before the subscriptions below, because OnHero goes on to ShowMeal,
    // which uses it unchecked.
    _meal.emplace(hero);
    _meal->Follow([this] { ShowMeal(); });
    ShowCelebrated();  // a celebration shows the old level first
    ShowOnStage(*hero, OnEnterUpgradeScreen);
    Subs.Add(hero->NowAsObservable().Subscribe(
        [this](const heroes::ICharacter::ValuesPtr& now) { OnHero(*now); }));
    // Narrowed to the level and the next rank, the two things that the tooltip depends on, so that
    // a mere gain of XP doesn't rebuild it and fetch the requirements again.
    Subs.Add(hero->Observe([](const heroes::CharacterValues& now) {
                     return std::pair(now.LevelXP.Level, now.NextRank);
                 })
                 .Subscribe([this, hero](const auto&) { ExplainRankUp(*hero->Now()); }));
}

void LevelUpScreen::OnHero(const heroes::CharacterValues& now) {
    const bool isAtGate = now.LevelXP.Level >= now.LevelGate;
    // Stores the new values at once and keeps the former ones for the comparison at the end.
    const heroes::LevelXP last = std::exchange(_last, now.LevelXP);
    auto& level = MustQ<HeroLevelWithDetails>(*this);
    level.SetData(now.LevelXP.Level, now.Rank);
    level.SetMaxLevel(now.LevelGate);
    // At the gate the bar is full, whatever XP the hero has towards a level that can't be reached
    // yet.
    level.SetProgress(isAtGate ? 1 : LevelProgress::Share(now.LevelXP.XP, now.NextLevelXP));
    ShowMeal();

    EnableClass("level-up--at-gate", isAtGate);
    SetVisible(Q(Gate), isAtGate);
    // At the last rank there is no level limit to mention, so the label stays empty.
    WriteText(*this, "max-level-label", now.NextRank ? HeroStrings::MaxLevelReached : Text{});
    const auto rankUp = MustQFromInstance<StandardButton>(*this, RankUpButton).GetOrCreateData();
    rankUp->SetLabelText(now.NextRank ? CommonStrings::RankUpText : CommonStrings::Max);
    rankUp->SetIsEnabled(now.NextRank != nullptr);

    // A former level of 0 stands for no values so far, so opening the screen doesn't celebrate.
    // Going from level 3 to 4 does; more XP within level 3 only informs the stage. This comes
    // after the gate was made visible above, because Celebrate may hide it again.
    if (last.Level > 0 && now.LevelXP.Level > last.Level) {
        Celebrate(isAtGate);
    } else if (now.LevelXP != last) {
        ShowOnStage(*Data()->CharacterData, OnUpgrade);
    }
}

void LevelUpScreen::ShowMeal() {
    _meal->ShowGain(MustQ(*this, Details));
    ShowFoods();

    const auto button = MustQFromInstance<StandardButton>(*this, LevelUpButton).GetOrCreateData();
    button->SetLabelText(StringUtils::FormatNumber(_meal->Cost()) + " | " +
                         std::string(CommonStrings::LevelUpText));
    // An empty selection costs 0 and turns the button off, as does a cost of 75 when the player
    // has 60.
    button->SetIsEnabled(_meal->Cost() > 0 && _meal->CanPay());
}

void LevelUpScreen::ShowFoods() {
    Element& list = MustQ(*this, "level-up__material-list");
    const auto& foods = _meal->Foods();
    WriteText(
        *this, "level-up__prompt-label",
        FoodPrompt(*_meal, HeroStrings::ChooseMaterialsToLevelUp,
                   trov::assets::characters::common::Name(*Data()->CharacterData->Template())));
    // Once the selected food has been used up or is no longer offered, the first one takes its
    // place, or none if there is no food.
    if (!_meal->Find(_food)) _food = foods.empty() ? "" : foods.front().Item->ID();
    std::vector<std::string> names;
    for (const auto& food : foods) names.push_back(food.Item->ID());
    // Rebuilds the buttons only if the foods or their order have changed. A tap on a food calls
    // this method from that button's own callback, and clearing the list then would destroy the
    // button while it is still at work.
    if (std::exchange(_shownFoods, names) != names) {
        list.Clear();
        for (const auto& food : foods) {
            Element& instance = AddInstance(list, "MaterialButton");
            instance.Q<TrovImage>()->SetImageOrNone(food.Item->Icon());
            auto& button = MustQ<MaterialButton>(instance);
            button.ButtonCallback = [this, id = food.Item->ID()] {
                _food = id;
                ShowFoods();
            };
            using zek::assets::presentables::common::presentables::RarityPresentable;
            if (const auto rarity = food.Item->TryGetPresentable<RarityPresentable>()) {
                SetRarityClass(button, "card--", Rarity{rarity->rarity()}, &RarityLook::KeyEnding);
            }
        }
    }
    const auto buttons = list.All<MaterialButton>();
    // The buttons were created in the order of the foods, so both share one index.
    for (size_t i = 0; i < foods.size(); ++i) {
        buttons[i]->SetQuantity(foods[i].Left());
        buttons[i]->SetSelectedQuantity(foods[i].Chosen);
        buttons[i]->SetIsSelected(foods[i].Item->ID() == _food);
    }
    const Feeding::Food* const food = _meal->Find(_food);
    const int64_t chosen = food ? food->Chosen : 0;
    auto& selector = MustQ<MinMaxSelector>(*this);
    // With 2 chosen and 1 left the maximum is 3. Once the selection brings enough XP for the level
    // cap, the maximum is the 2 already chosen, so the player can only go down. Without a food it
    // is 0.
    selector.SetMax(static_cast<int>(chosen + (food && !_meal->IsEnough() ? food->Left() : 0)));
    selector.SetAmount(static_cast<int>(chosen));
}

void LevelUpScreen::ExplainRankUp(const heroes::CharacterValues& now) {
    // Removes the former tooltip first, so that a hero at the last rank ends up with none.
    _nextRank = nullptr;
    if (!now.NextRank) return;
    const auto data = std::make_shared<TrovTooltipData>();
    data->Description = StringUtils::Format(HeroStrings::IncreaseLevelCap, now.NextRank->rank(),
                                            now.NextRank->level_gate());
    data->Position = UIPosition::Right;
    // The level requirement is known at once, while the others have to be fetched. Their empty
    // element is added now to keep its place below the level, and is filled when the answer comes.
    const auto needs = std::make_shared<Element>(), others = std::make_shared<Element>();
    AddInstance<LevelRequirement>(*needs).SetData(now.LevelXP.Level, now.LevelGate);
    needs->Add(others);
    data->FooterElement = needs;
    // The callback shares ownership of `others`, so an answer that arrives after the tooltip was
    // replaced still writes to a valid element, though nobody sees it.
    base::FireAndForget<RankUpNeeds>(
        RankUpNeeds::Fetch(now.NextRank), {},
        [others](const RankUpNeeds& asked) { asked.ShowIn(*others, false); });
    auto& level = MustQ<HeroLevelWithDetails>(*this);
    // The tooltip points at the info icon if there is one, but a tap anywhere on the level opens
    // it.
    _nextRank = std::make_unique<TooltipDecorator<TrovBasicTooltip>>(
        level.InfoIconTarget() ? *level.InfoIconTarget() : level, "hero_details", data,
        TooltipOptions{.Hitbox = &level});
}

// Copies the hero's current level and stats into the celebration. OnHero doesn't call it, so after
// a change from level 3 to 4 the texts still say 3 until the celebration asks for the new ones.
void LevelUpScreen::ShowCelebrated() {
    const heroes::ICharacter& hero = *Data()->CharacterData;
    WriteText(*this, "level-up__sequence__level-label",
              StringUtils::ToUpper(std::string(HeroStrings::LevelText)) + " " +
                  std::to_string(hero.Level()));
    ShowNumbers(MustQ(*this, Celebration), hero);
}

// Plans the whole celebration in advance, in seconds from its start: the normal parts fade out
// until 0.3, the celebration appears with the old level, and the new one follows at 1.3. Below the
// gate the details return at 4; at the gate the celebration stays and the gate joins it at 1.75.
void LevelUpScreen::Celebrate(bool isAtGate) {
    Element &details = MustQ(*this, Details), &celebration = MustQ(*this, Celebration);
    const auto sequence = _animCelebration.Begin();
    const auto change = [&](float at, Element& part, float opacity, float scale) {
        sequence->Insert(at, MarbolenTween::Fade(part, opacity, 0.3f, Ease::InCirc));
        sequence->Insert(at, MarbolenTween::Scale(part, scale, 0.3f, Ease::InBack));
    };
    const auto show = [&](float at, bool celebrates) {
        // Takes `celebrates` by value, because the callback runs long after this function has
        // returned.
        sequence->InsertCallback(at, [&details, &celebration, celebrates] {
            SetVisible(&details, !celebrates);
            SetVisible(&celebration, celebrates);
        });
    };
    for (Element* const part : PartsIn()) change(0, *part, 0, 1.15f);
    // Sets the starting point while the celebration is still out of sight, so that it grows from
    // three quarters of its size and fades in from nothing.
    celebration.InlineStyle().SetOpacity(0);
    celebration.SetTransformScale({0.75f, 0.75f, 1});
    show(0.3f, true);
    change(0.3f, celebration, 1, 1);
    sequence->InsertCallback(1.3f, [this] { ShowCelebrated(); });
    sequence->InsertCallback(1.65f, [this] {
        // The screen may have left its panel by now, and then mustn't change what is on the stage.
        if (IsAttached()) ShowOnStage(*Data()->CharacterData, OnUpgradeAndLevelUp);
    });
    // A sequence of its own, as the rays turn without end while the celebration has a fixed
    // length. One turn takes 40 seconds at an even speed, so there is no jerk between turns.
    const auto rays = _animRays.Begin();
    rays->Loops = -1;
    rays->Insert(0, MarbolenTween::Rotate(MustQ(*this, "level-up__rays"), 360, 40, Ease::Linear));
    if (isAtGate) {
        Element& gate = MustQ(*this, Gate);
        gate.InlineStyle().SetOpacity(0);
        gate.SetTransformScale({0.75f, 0.75f, 1});
        // Hidden until it appears, so that a double tap on "Level up" doesn't press its button.
        SetVisible(&gate, false);
        sequence->InsertCallback(1.75f, [&gate] { SetVisible(&gate, true); });
        return change(1.75f, gate, 1, 1);
    }
    PlayAudioEvent("event:/Sfx/_UI/Roster/UI_LevelUp");
    // The fade takes 0.3 seconds and ends at 3.95, just before the details replace the celebration
    // at 4.
    change(3.65f, celebration, 0, 0.75f);
    show(4, false);
    for (Element* const part : PartsIn()) change(4, *part, 1, 1);
}

}  // namespace ui

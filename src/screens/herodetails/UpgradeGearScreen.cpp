/*
 * Runs the screen where the player feeds items to a rune or salvages it. Bind creates the buttons
 * and the meal, after which two sources drive the display: a change of the meal calls ShowMeal,
 * and a change of the rune calls ShowRune, which updates the missing XP and then calls ShowMeal
 * too. What is shown combines the rune's current values with Preview, the result of adding the
 * meal's XP. Feed sends the outcome of that same evaluation along with the chosen items.
 */
#include "screens/herodetails/UpgradeGearScreen.h"

#include "heroes/gears/GearsUtils.h"
#include "screens/herodetails/FoodRows.h"
#include "screens/herodetails/Runes.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/modals/SalvageRuneModal.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/gears/GearRow.h"
#include "ui/widgets/heroes/Badges.h"
#include "ui/widgets/heroes/LevelProgress.h"
#include "ui/widgets/stats/StatDelta.h"

namespace ui {

using economy::TrovInventory::NewLevelXP;

namespace {

heroes::GearsManager* Gears() { return GameUIManager::ManagerOfType<heroes::GearsManager>(); }

}  // namespace

UpgradeGearScreenData::UpgradeGearScreenData(heroes::GearPtr rune) : GearData(std::move(rune)) {
    BgType = TrovBackgroundType::ABSTRACT;
    const auto header = std::make_shared<TrovHeaderData>(TrovHeaderState::SHOW_BACK_AND_RESOURCES,
                                                         ResourceBarState::Currencies);
    header->Title = StringUtils::ToUpper(std::string(RuneStrings::UpgradeRunes));
    HeaderData = header;
}

UpgradeGearScreen::Parts UpgradeGearScreen::PartsIn() { return {Q("left"), Q("right")}; }

// The order matters: ShowMeal writes to `_upgrade` and reads `_meal`, so both must be set before
// either source can call it. If the rune or a manager is absent, neither is set and nothing is
// followed.
void UpgradeGearScreen::Bind() {
    const auto& rune = Data()->GearData;
    const auto* const inventory = GameUIManager::ManagerOfType<economy::InventoryManager>();
    if (!rune || !Gears() || !inventory) return;
    WriteText(*this, "substats-subheader",
              StringUtils::ToUpper(std::string(RuneStrings::SubStats)));
    auto& buttons = MustQ<StandardButtonRow>(*this);
    // Keeps a repeated Bind from adding a second pair of buttons.
    buttons.ClearButtons();
    _salvage = buttons.AddButton(StandardButtonStyle::Tertiary, CommonStrings::SalvageText,
                                 [this] { AskToSalvage(); });
    _upgrade = buttons.AddCostButton(StandardButtonStyle::Primary, CommonStrings::UpgradeText,
                                     [this] { return Feed(); }, {});

    _meal.emplace(*inventory, heroes::GearsUtils::GetXPItemPrefix(*rune),
                  Gears()->XPPriceItemsAsObservable(), "auto");
    _meal->Follow([this] { ShowMeal(); });
    Subs.Add(rune->NowAsObservable().Subscribe(
        [this](const heroes::GearWithState::ValuesPtr& now) { ShowRune(*now); }));
}

void UpgradeGearScreen::ShowRune(const heroes::GearWithState::Values& now) {
    const auto& profile = *now.LevelProfile;
    // The meal has to know the new shortfall before ShowMeal reads it. If no amount can be
    // calculated, nothing counts as missing.
    _meal->SetMissingXP(
        economy::TrovInventory::CalculateXPToLevelCap(profile.level_curve(), now.LevelXP.Level,
                                                      now.LevelXP.XP, profile.max_level())
            .value_or(0));
    MustQ<HeroDetailsGearHeader>(*this).SetData(*Data()->GearData, true, true);
    // The level, stats and texts depend on the rune as well, so they are refreshed here even if
    // the meal stays the same.
    ShowMeal();
}

// Call this only after Bind has passed its checks, which make sure of the manager and create
// `_meal`. The result can be empty, and each caller handles that.
std::optional<heroes::PreviewGearResult> UpgradeGearScreen::Preview() const {
    return Gears()->EvaluateNewLevelXP(*Data()->GearData, _meal->XP());
}

void UpgradeGearScreen::ShowMeal() {
    const auto now = Data()->GearData->Now();
    const auto next = Preview();
    const LevelProgress progress = _meal->Progress(
        now->LevelXP, now->NextLevelXP, now->LevelProfile->max_level(),
        next ? std::optional(NewLevelXP{next->NewLevel, next->NewXP, next->NewNextLevelXP})
             : std::nullopt);
    MustQ<LevelProgressBar>(*this).SetDataAnimated(progress);
    std::string prefix = RuneStrings::LevelAbbrv;
    if (!prefix.ends_with('.')) prefix += '.';  // some languages include the period
    MustQ<LevelIndicator>(*this).SetDataAnimated(progress.Level, progress.LevelsToGain, prefix);
    ShowMainStat(next);
    // The sum is the level that the rune would reach. At level 3 with 2 levels to gain it is 5, so
    // what levels 4 and 5 add is shown as unlocked.
    ShowSubStats(MustQ(*this, "substats-container"), *Data()->GearData,
                 progress.Level + progress.LevelsToGain);
    const bool isAtMax = now->LevelXP.Level >= now->LevelProfile->max_level();
    WriteText(*this, "drawer-description",
              isAtMax
                  ? StringUtils::Format(RuneStrings::IsAtMaxLevel, now->Presentable.Name)
                  : FoodPrompt(*_meal, RuneStrings::ChooseMaterialsForRune, now->Presentable.Name));
    Element& foods = MustQ(*this, "item-row-container");
    ShowFoods(foods, *_meal, true);
    // A rune at its highest level can't use food, so the rows disappear and the text above says
    // why.
    SetVisible(&foods, !isAtMax);

    const auto upgrade = _upgrade->GetOrCreateData();
    // Food that doesn't suffice for a whole level keeps the plain label, while a gain of 2 levels
    // appends "+2".
    upgrade->SetLabelText(progress.LevelsToGain > 0
                              ? base::CompositeFormat("{0} +{1}", std::string(RuneStrings::LevelUp),
                                                      progress.LevelsToGain)
                              : CommonStrings::UpgradeText);
    upgrade->SetCost(_meal->Cost() > 0
                         ? std::optional(CostData{StringUtils::FormatNumber(_meal->Cost()),
                                                  "icon-currencies-soft"})
                         : std::nullopt);
    // With a cost of 0 the button shows no price and can't be pressed. Otherwise it depends on
    // whether the player can pay.
    upgrade->SetIsEnabled(_meal->Cost() > 0 && _meal->CanPay());
}

// The main stat is the first in the list, both in the current values and in the preview. A rune
// without stats hides the whole part, which also protects the calls of `front` below.
void UpgradeGearScreen::ShowMainStat(const std::optional<heroes::PreviewGearResult>& next) {
    const auto now = Data()->GearData->Now();
    Element& part = MustQ(*this, "main-stat-delta");
    SetVisible(part.Parent(), !now->Stats.empty());
    if (now->Stats.empty()) return;
    StatDeltaData data = StatDeltaData::CreateStatDeltaData(now->Stats.front());
    const std::string socket = EquipBadge::MapSocketTagToClassConstant(now->Template->socket_tag());
    if (!socket.empty()) {
        MustQ(*this, "main-stat-icon").AddClass("hero-class-base-icon-" + socket);
    }
    data.StatIconAddress = "";
    // The delta is set only if the value would change: going from 120 to 135 gives 15, while food
    // that leaves the stat at 120 gives none.
    if (next && !next->NewStats.empty() && next->NewStats.front() != data.StatValue) {
        data.StatDelta = next->NewStats.front() - data.StatValue;
    }
    MustQ<StatElement>(part).SetData(data);
    MustQ<StatDelta>(part).SetData(data);
}

// Evaluates the meal afresh instead of keeping the result from ShowMeal, so the level and XP in
// the message match the items chosen at this moment. Without a preview nothing is sent and no
// sound is played.
base::Task<> UpgradeGearScreen::Feed() {
    const auto next = Preview();
    if (!next) return {};
    PlayAudioEvent("event:/Sfx/_UI/Home/UI_Gear_Upgrade");
    // The answer may come after the screen is gone, so WhileAlive guards the access to `_meal`.
    return GameUIManager::Ask(
        TrovGearUpgradeMessage(Data()->GearData->ID(), _meal->Chosen(), next->NewLevel, next->NewXP,
                               next->NewNextLevelXP),
        WhileAlive(*this, [this] { _meal->Clear(); }));
}

// Salvaging starts only when the modal calls back. It then runs as an action of this screen's own
// salvage button, with that button's data, and WhileAlive covers the case that the screen went
// away in the meantime.
void UpgradeGearScreen::AskToSalvage() {
    ScreenManager::Instance()->ShowOverlay<SalvageRuneModal>(
        std::make_shared<SalvageRuneModalScreenData>(Data()->GearData, WhileAlive(*this, [this] {
                                                         ButtonAction([this] { return Salvage(); })(
                                                             *_salvage->GetOrCreateData());
                                                     })));
}

base::Task<> UpgradeGearScreen::Salvage() {
    // The coroutine uses members after it resumes, so it holds on to the screen until it finishes.
    const auto hold = shared_from_this();
    const heroes::GearPtr rune = Data()->GearData;
    const auto sale = GameUIManager::Ask(
        TrovGamestoreSellMessage(heroes::GearsUtils::GetGearPriceId(*rune), 1,
                                 heroes::GearsUtils::NewGearContext(rune->ID())));
    // Waits for the end without raising an error, so that the screen can first react to the
    // outcome. The second await below then passes a failure on to the caller.
    co_await sale.Ended();
    if (!GetPanel()) {
        // The player has already left the screen.
    } else if (sale.Error()) {  // the sale may still have succeeded
        // After an error, only the disappearance of the rune from the player's gear proves that it
        // was sold. The member keeps the watch going after this coroutine ends, and another failed
        // attempt replaces it.
        _untilGone = OnceGone(rune, [this] { OnClose(); });
    } else {
        OnClose();
    }
    co_await sale;
}

}  // namespace ui

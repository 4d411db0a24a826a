/*
 * Builds a running HUD around two fake teams and reads back what it displays. The constructor
 * creates one node per layout under Root, fills the store and hands the teams to HudStateManager.
 * A test then pushes values into the subjects of Left and Right, lets frames run, and checks the
 * element tree through Heroes, Specials and IsShown. HudStateManager and GameUIManager are reached
 * through static access and outlive a single object, so the destructor tears both down.
 */
#include "screens/hud/HudTesting.h"

#include "screens/hud/AbilityPanel.h"
#include "screens/hud/Hud.h"
#include "screens/hud/HudStateManager.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/Actions.h"
#include "ui/foundation/UIDocument.h"

namespace ui {

FightHud::FightHud(TestInterface::Outputs output, engine::Vector2 pixels)
    : Test({}, output, {}, pixels) {
    HudStateManager::Initialize();
    HudStateManager::DebugDisable = false;
    Root.SetActive(false);
    // Root is inactive while the documents and the Hud component are added, so each Layout is
    // already set when the tree is activated.
    for (const char* const document : {"InWorldHud", "ForwardHud"}) {
        engine::Node& node = engine::Node::Create(document);
        node.SetParent(&Root);
        node.AddComponent<UIDocument>().Layout = document;
    }
    Root.AddComponent<Hud>();
    Root.SetActive(true);
    const auto hero = [](const char* name, const char* special1, const char* special2) {
        PresentableFighterData data{.SpecialSlot1 = special1, .SpecialSlot2 = special2};
        data.HudPortraitLeft = data.HudPortraitRight = std::string(name) + "_base_portrait";
        data.Name = name;
        return data;
    };
    const auto fight = std::make_shared<PresentableFightData>();
    fight->LeftMain = hero("aska", "icon-special-rising-tide", "icon-special-undertow");
    fight->LeftBench = hero("borin", "icon-special-landslide", "icon-special-avalanche");
    fight->RightMain = hero("torv", "icon-special-hammer-fall", "icon-special-furnace");
    fight->RightBench = hero("tock", "icon-special-discharge", "icon-special-overwind");
    fight->TimeLimitSeconds = base::FP(90);
    fight->LeftPlayerName = "Mirabel";
    fight->RightPlayerName = "Captain Barnacle of the Seven Seas";
    Dispatch(SetPresentableFightData(fight));
    Dispatch(SetIsNetworkGame(false));
    // The manager receives addresses of members of this fixture, so the views must be gone before
    // Left and Right are destroyed.
    HudStateManager::Instance().LeftTeam.OnNext(&Left);
    HudStateManager::Instance().RightTeam.OnNext(&Right);
    Dispatch(SetGameState("VisualWorldStateFight"));
    Test.RunSeconds(0.1f);
}

// Destroys the nodes first and runs a frame while the teams and both managers still exist, because
// InWorldHud::Dispose reaches back into HudStateManager. The owner of the store goes last.
FightHud::~FightHud() {
    engine::Destroy(Root);
    Test.Application.Run(1);
    if (HudStateManager::IsInitialized()) HudStateManager::Instance().Dispose();
    GameUIManager::Destroy();
}

toolkit::Element& FightHud::Document(int index) {
    return *Root.GetComponentsInChildren<UIDocument>()[index]->Root();
}

toolkit::Element& FightHud::Panel(bool isLeft) {
    return *Document(0).Q(isLeft ? "forward-hud__hero-panel-left"
                                 : "forward-hud__hero-panel-right");
}

std::string FightHud::Heroes(bool isLeft) {
    toolkit::Element& panel = Panel(isLeft);
    const auto text = [&](const char* label) { return panel.Q<toolkit::Label>(label)->Text(); };
    return text("hero-panel__active-name-label") + " " + text("health-meter__health-value") + ", " +
           text("hero-panel__inactive-name-label");
}

std::string FightHud::Specials() {
    std::string enabled;
    for (auto* const button : Document(1).All<SpecialAbilityButton>()) {
        // The prefix "icon-special-" has 13 characters, so "icon-special-undertow" adds "undertow
        // " to the result. Each name keeps its trailing space, and an icon name shorter than the
        // prefix makes substr throw.
        if (button->IsAbilityEnabled()) enabled += button->SlotData().Icon.substr(13) + " ";
    }
    return enabled;
}

bool FightHud::IsShown(const char* element) {
    return Document(0).Q(element)->ResolvedStyle().Display == toolkit::Display::Flex;
}

void FightHud::Move() {
    Left.Main.HealthSubject.OnNext(640);
    Left.Main.WhiteHealthSubject.OnNext(120);
    Left.Bench.HealthSubject.OnNext(820);
    Right.Main.HealthSubject.OnNext(310);
    Right.Bench.HealthSubject.OnNext(0);
    // With special costs of 100 and 200, 230 covers both moves on the left, while 130 covers just
    // the first on the right.
    Left.EnergySubject.OnNext(230);
    Right.EnergySubject.OnNext(130);
    Left.Main.Gauge.OnNext(
        {.Enabled = true, .Progress = 0.6f, .NumPips = 5, .CurrentStyle = fight::GaugeStyle::Ammo});
    Right.Main.Gauge.OnNext(
        {.Enabled = true, .Progress = 0.4f, .CurrentStyle = fight::GaugeStyle::Fuel});
    const std::pair<const char*, float> effects[] = {{"burning", 0.7f}, {"soaked", 0.4f}};
    for (const auto& [icon, left] : effects) {
        // Burning is added twice and soaked once, which gives three entries. Both burning entries
        // share one ID, the character code of 'b', and each has a StackCount of 1.
        for (int stack = icon[0] == 'b' ? 2 : 1; stack > 0; --stack) {
            Right.Main.Effects.Add({.ID = icon[0],
                                    .NormalizedTimeRemaining = left,
                                    .Icon = icon,
                                    .BadgeType = fight::StatusBadgeType::DEBUFF,
                                    .StackCount = 1});
        }
    }
    Right.Main.Effects.Update();
    // The subject already holds this pointer; pushing it again tells subscribers that the contents
    // have changed.
    Right.Main.StatusEffectsSubject.OnNext(&Right.Main.Effects);
    Left.Cooldown.OnNext(4.2f);
    HudStateManager::Instance().UpdateMatchTime(74);
}

}  // namespace ui

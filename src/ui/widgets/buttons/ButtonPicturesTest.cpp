/*
 * Fills two documents of widgets with sample content and checks each against its picture. Each
 * test hands its fill function to LooksAsItShould together with the document's name. The fill
 * functions find the widgets by element name and use the results unchecked, so every name used
 * here must exist in the document. States that normally need a finger or the passing of time are
 * set up by sending events and by computing time windows.
 */
#include "toolkit/controls/Button.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/buttons/ButtonComic.h"
#include "ui/widgets/buttons/ButtonIcon.h"
#include "ui/widgets/buttons/FEButton.h"
#include "ui/widgets/buttons/GameModeSelectionButton.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/buttons/MapButton.h"
#include "ui/widgets/buttons/ModalCloseButton.h"
#include "ui/widgets/buttons/ShapeButtons.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {
namespace {

using namespace std::chrono_literals;

// Sends the press without a lift, so the widget keeps its pressed look and no click follows. The
// event goes to the inner button, because that is where these widgets listen.
void Press(toolkit::Element& widget, const char* button) {
    widget.Q<toolkit::Button>(button)->Send(toolkit::PointerDownEvent());
}

// The labels mix umlauts, Japanese and plain Latin text, so the picture also covers glyphs from
// different scripts.
void FillButtons(toolkit::Element& widgets) {
    using Style = StandardButtonStyle;
    auto& styles = *widgets.Q<StandardButtonRow>("styles");
    styles.AddButton(Style::Primary, "Weiter", {});
    styles.AddButton(Style::Secondary, "Später", {});
    styles.AddButton(Style::Tertiary, "詳細", {});
    styles.AddButton(Style::Destructive, "Löschen", {});
    styles.AddButton(Style::Primary, "Ausgebaut", {}, StandardButtonSize::Medium, false);
    // This button listens for pointer events itself, so the event is sent to it directly and not
    // through Press.
    styles.AddButton(Style::Primary, "Gedrückt", {})->Send(toolkit::PointerDownEvent());

    auto& contents = *widgets.Q<StandardButtonRow>("contents");
    contents.AddButton(Style::Primary, "Kämpfen", {}, StandardButtonSize::Large);
    contents.AddButton(Style::Tertiary, "Neu laden", {}, StandardButtonSize::Medium, true, {},
                       "icon-refresh-cw");
    const CostData cost{"1 200", "icon-currencies-soft"};
    auto* const offer = contents.AddCostButton(Style::Secondary, "Kaufen", {}, cost);
    // GetOrCreateData returns the data that the button already has if the type fits, so the anchor
    // cost is added to it instead of replacing it.
    offer->GetOrCreateData()->SetAnchorCost("2 000");
    contents.AddInnerIconButton(Style::Destructive, "Beenden", {}, "icon-log-out",
                                StandardButtonSize::Small);

    for (const char* const name : {"icon", "icon-off"}) {
        widgets.Q(name)->Q<IconButton>()->CreateAndConfigureData([&](IconButtonData& data) {
            data.SetIcon("icon-settings");
            // The element's name decides the state: "icon" is enabled and "icon-off" is not. The
            // string_view makes this a comparison of characters, where two plain pointers would
            // compare addresses.
            data.SetIsEnabled(std::string_view(name) == "icon");
        });
    }
    auto& icons = *widgets.Q<ButtonIconRow>("icons");
    icons.AddButton("icon_hs_store", {}, 24, 8);
    // The same size and padding as its neighbour, so the two differ in the icon and the press.
    Press(*icons.AddButton("icon_hs_roster", {}, 24, 8), "button");
    widgets.Q("shape")->Q("icon")->AddClass("icon-swap");
    widgets.Q("shape-second")->Q("icon")->AddClass("icon-star");
    widgets.Q("shape-second")->Q<TrovShape>()->RemoveClass("type-primary");
    widgets.Q("shape-off")->Q("icon")->AddClass("icon-lock");
    widgets.Q("shape-off")->Q<ShapeIconButton>()->SetIsEnabled(false);
    widgets.Q("close-alt")->Q<ModalCloseButton>()->SetAlt(true);

    widgets.Q("round-medium")->Q<ButtonIconRound>()->SetButtonSize(ButtonIconRoundSize::MEDIUM);
    auto& round = *widgets.Q("round-large")->Q<ButtonIconRound>();
    round.SetButtonSize(ButtonIconRoundSize::LARGE);
    round.SetButtonStyle(ButtonIconRoundStyle::INSPECT);

    auto& maps = *widgets.Q<MapButtonRow>("maps");
    // The first three buttons show the activation states: one as it was created, one activated and
    // one not activated.
    maps.AddButton("icon_hero_wishlist", "Wunschliste", {});
    maps.AddButton("icon_hero_wishlist", "願いリスト", {})
        ->SetActivationState(ButtonActivationState::Activated);
    maps.AddButton("icon_hero_wishlist", "Wishlist", {})
        ->SetActivationState(ButtonActivationState::NotActivated);
    Press(*maps.AddButton("icon_map_my_location", "Gedrückt", {}), "button");
    maps.AddButton("icon_map_my_location", "Gesperrt", {}, false);
    widgets.Q("comic")->Q<ButtonComic>()->UpdateText("Los!");
    widgets.Q("comic-down")->Q<ButtonComic>()->UpdateText("開始");
    Press(*widgets.Q("comic-down"), "the-button");

    const std::pair<const char*, const char*> selectors[] = {{"previous", "icon-arrow-left"},
                                                             {"next", "icon-arrow-right"},
                                                             {"no-next", "icon-arrow-right"}};
    // "next" and "no-next" get the same arrow, so that the disabled look set below can be compared
    // with the enabled one.
    for (const auto& [name, icon] : selectors) {
        widgets.Q(name)->Q<SelectorButton>()->SetIconClassName(icon);
    }
    widgets.Q("choice")->Q<SelectorButton>()->SetLabel("Alle Klassen");
    widgets.Q("no-next")->Q<SelectorButton>()->SetIsEnabled(false);
    auto& plain = *widgets.Q("plain")->Q<FEButton>();
    plain.SetButtonText("Einfach");
    plain.SetLabel("Beschriftung");
    auto& notified = *widgets.Q("notified")->Q<FEButtonPrimary>();
    notified.Q<toolkit::Button>()->SetText("Gemeldet");
    notified.Q("frame")->InlineStyle().SetOpacity(1);
    // A fixed seed makes the random numbers drawn from here on the same in each run, without which
    // the picture could not be compared. It has to come before the backgrounds get their angles.
    engine::Random::InitState(5);
    // Each background takes the next style, counting up from PRIMARY, so "grounds" must not hold
    // more backgrounds than there are styles from there on.
    auto style = static_cast<int32_t>(ButtonBackgroundStyle::PRIMARY);
    std::optional<toolkit::Vector2> right;
    for (auto* const ground : widgets.Q("grounds")->All<ButtonBackground>()) {
        ground->InlineStyle().SetWidth(toolkit::Length(44));
        ground->InlineStyle().SetHeight(toolkit::Length(30));
        ground->SetStyle(static_cast<ButtonBackgroundStyle>(style++));
        // `right` is empty for the first background. Each later one receives the right angles of
        // the one before it, so the order of the elements matters.
        ground->SetAngles(true, right);
        right = ground->GetRightAngles();
    }
}

TEST(ButtonPictures, MatchTheirPicture) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/buttons", "Buttons", FillButtons));
}

void FillGameModes(toolkit::Element& widgets) {
    // The time is read once, so that the windows below are all relative to the same moment.
    const base::UtcTime now = AvailabilityWindow::ServerNow();
    // The windows cover three cases: one that ends in 47 hours, one without a start or an end, and
    // one that starts in 4 hours and 59 minutes.
    const struct {
        const char *Icon, *Name, *Subtitle, *Description;
        AvailabilityWindow Window;
    } modes[] = {{"icon_gamemode_ranked",
                  "Gipfelliga",
                  "Saison 3",
                  "Steige auf, indem du Kämpfe gewinnst. Wer am Ende der Woche oben steht, öffnet "
                  "die Truhe.",
                  {.EndAt = now + 47h}},
                 {"icon_gamemode_duels", "デュエル", "フレンドと対戦", "いつでも、何度でも。", {}},
                 {"icon_gamemode_trials",
                  "Prüfungen",
                  "Drei Siege am Stück",
                  "Jede Woche andere Regeln.",
                  {.StartAt = now + 5h - 1min}}};
    const auto buttons = widgets.All<GameModeSelectionButton>();
    // The loop runs over the buttons, not the modes, so the document may hold at most three of
    // them.
    for (size_t i = 0; i < buttons.size(); ++i) {
        buttons[i]->CreateAndConfigureData([&](GameModeSelectionButtonData& data) {
            data.SetIcon(modes[i].Icon);
            data.SetLabelText(modes[i].Name);
            data.SetGameModeSubtitle(modes[i].Subtitle);
            data.SetGameModeDescription(modes[i].Description);
            data.Window = modes[i].Window;
            // The availability is a property of its own and is derived from the same window, so
            // that the two agree.
            data.SetAvailability(modes[i].Window.State());
        });
    }
}

TEST(ButtonPictures, GameModesMatchTheirPicture) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/buttons", "GameModes", FillGameModes));
}

}  // namespace
}  // namespace ui

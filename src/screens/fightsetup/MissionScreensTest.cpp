/*
 * Tests the mission screens for choosing fighters, editing the team and using consumables.
 * `MissionStage` joins a test client, a small inventory and the interface's store, and records the
 * commands that the interface sends. The behaviour tests show a screen, act on its elements, let
 * the stage run so that the changes spread, and then check data, elements or recorded commands;
 * server answers are imitated by calling a command's callbacks or changing an item. The picture
 * tests set up a stage for each requested width and hand its rendering to a shared comparison.
 */
#include <gtest/gtest.h>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "engine/core/World.h"
#include "engine/device/Preferences.h"
#include "missions/state/MissionManager.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"
#include "screens/ScreensTesting.h"
#include "screens/fightsetup/EditTeam.h"
#include "screens/fightsetup/FighterLists.h"
#include "screens/fightsetup/FighterSelectConsumablesScreen.h"
#include "screens/fightsetup/FighterSelectFromTeamScreen.h"
#include "screens/fightsetup/TeamSelectFromRosterScreen.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/controls/ScrollView.h"
#include "toolkit/core/Panel.h"
#include "trov/assets/fighting/common/presentables/presentables.pb.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/Text.h"
#include "ui/drawers/SideDrawerInventoryFilters.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/cache/AsyncCaches.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/HeaderAndBackground.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/ShapeButtons.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroTesting.h"
#include "ui/widgets/inputs/Selector.h"

namespace ui {
namespace {

using modes::CharacterWithHealth, modes::CharactersWithHealth;

// Makes a hero whose `Health` stat is 1000, while `health` is a share from 0 to 1. An item that
// restores 700 points is therefore worth 0.7, and 30% is worth 0.3, which keeps the expected sums
// in the tests simple.
modes::CharacterWithHealthPtr Hurt(const char* id, Rarity rarity, const char* heroClass, int level,
                                   int power, float health) {
    const auto hero = MakeHero(id, rarity, heroClass, level, power);
    hero->Change([](heroes::CharacterValues& now) {
        now.Stats[heroes::CharacterStatId::Health] = base::FP(1000);
    });
    return std::make_shared<const CharacterWithHealth>(hero, health);
}

/// A team between two fights: one hero is knocked out, two are hurt.
CharactersWithHealth Team() {
    return {Hurt("aska", Rarity::T5, "agility", 30, 4820, 0.4f),
            Hurt("nyala", Rarity::T4, "tactics", 27, 4310, 1),
            Hurt("torv", Rarity::T3, "might", 22, 3640, 0),
            Hurt("borin", Rarity::T1, "resilience", 8, 1120, 0.8f)};
}

/// Shows each entry by the icon that its ID names.
class Icons : public economy::IBrokeragePresentationProvider {
public:
    // The entry's ID doubles as the name of its icon, so a test can pick a picture by choosing the
    // ID, without any real item assets.
    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override {
        co_return economy::PresentationEntries{
            std::make_shared<economy::StandardPresentationEntry>(entry, entry->ID(), quantity)};
    }
};

/// The interface of a player who has some items.
class MissionStage : public TestScreens {
public:
    explicit MissionStage(Outputs output = Outputs::None, float width = 1280)
        : TestScreens({}, output, width) {
        // Stored preferences would otherwise carry over from one test to the next.
        engine::Preferences::DeleteAll();
        // A key without an English text is shown as the key itself, so a label is never left blank
        // by a missing text.
        LocalizedLabel::SetGetLocalizedTextForKey([](const std::string& id, const auto& show) {
            const std::string text = EnglishText(id);
            show(text.empty() ? id : text);
        });
        // Commands are just recorded and get no answer. A test that needs one calls `OnComplete`
        // or `OnError` on the recorded command, and so decides when the answer comes.
        _messages = GameUIManager::OnUIMessage().Subscribe(
            [this](const UICommand& command) { Sent.push_back(command); });
        Client.Get<economy::BrokeragePresentationManager>().RegisterBrokeragePresentationProvider(
            "itm", _icons);
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(Client.Root));
        // The four items cover the cases that the tests tell apart: healing by a percentage,
        // healing by points, reviving, and a boost that doesn't heal. The quantities 5 and 2 are
        // the ones that the tests later expect on the cards.
        Own("consumable/heal", "Field Dressing", "icon-consumables-heal", "fch", "30", 5);
        Own("consumable/heal/large", "Healing Kit", "icon-consumables-heal", "fcha", "700", 2);
        Own("consumable/revive", "Smelling Salts", "icon-consumables-revive", "fcra", "500", 2);
        Own("consumable/boost/pepper", "Harbor Pepper", "icon-consumables-boost", "mab", "1", 2);
        Run();
    }
    // The body runs before the members are destroyed, so `Client` still exists while the manager
    // is taken down. The text lookup is set through a static function and would outlast the stage,
    // so it is reset too.
    ~MissionStage() {
        GameUIManager::Destroy();  // it refers to the client
        LocalizedLabel::SetGetLocalizedTextForKey({});
    }

    // Updates the client and the interface in turn, ten times with 0.1 for the interface. A single
    // round wouldn't do where a result of the client changes the interface, or the other way
    // round, because the other side sees it a round later.
    void Run() {
        for (int i = 0; i < 10; ++i) {
            Client.Root->Update();
            TestScreens::Run(0.1f);
        }
    }
    void Press(const std::string& button) {
        TestScreens::Press(button);
        Run();
    }
    /// Updates the player's quantity of an item, as the server does.
    void Change(const std::string& id, int quantity) {
        economy::InventoryItemKind::Record record;
        record.set_quantity(quantity);
        // `id` must be one that was passed to `Own`: for an unknown one, `operator[]` would add a
        // null pointer, and this line would dereference it.
        _items[id]->OnRecord(record);
        _items[id]->PublishQuantity();
        Run();
    }

    platform::TestClient Client{{platform::CreateManager<economy::BrokeragePresentationManager>}};
    // `Kinds` is built from `Client.Root`, and members are initialized in the order of
    // declaration, so it must stay below `Client`.
    const missions::MissionKinds Kinds{*Client.Root};
    std::vector<UICommand> Sent;

private:
    void Own(const std::string& id, const std::string& name, const std::string& icon,
             const std::string& use, const std::string& amount, int quantity) {
        using namespace economy;
        // The arguments are pasted between single quotes into protobuf's text format, so none of
        // them may contain a single quote.
        auto asset = platform::Parse<InventoryItemKind::Asset>(
            "item {use {entries {type: '" + use + "' quantity: '" + amount +
            "'}}} presentable {name_localized {translated: '" + name + "'} icon: '" + icon + "'}");
        // The boost gets no heal presentable, and so no such description. Of the others, "fch"
        // counts in percent and the rest in points, as the text built here says.
        if (use != "mab") {
            trov::assets::fighting::common::presentables::CharacterHealPresentable heal;
            heal.mutable_use_description()->set_translated(
                "Gives a hero back " + amount + (use == "fch" ? "% of the health" : " health"));
            *asset.mutable_presentables()->add_sources()->mutable_data() =
                zek::assets::proto2any::common::Pack(heal);
        }
        const auto item = std::make_shared<InventoryItemState>(id);
        // The asset and the record are set before the item goes to the store, so the interface
        // first sees it with its name, icon and quantity. The map keeps the same object, which
        // lets `Change` update it later.
        item->OnAsset(std::make_shared<const InventoryItemKind::Asset>(std::move(asset)));
        InventoryItemKind::Record record;
        record.set_quantity(quantity);
        item->OnRecord(record);
        _items[id] = item;
        GameUIManager::Instance().Store.Dispatch(
            decltype(RootSelectors::InventoryItemsConnector)::UpsertOne(item));
    }

    Icons _icons;
    std::map<std::string, std::shared_ptr<economy::InventoryItemState>> _items;
    base::Subscription _messages;
};

// Builds the data of the consumables screen for a mission that has just an ID and no asset
// manager. The list receives the same character pointers as `team`, so a test can read from its
// own `team` what the screen has done to a hero.
std::shared_ptr<FighterSelectConsumablesScreenData> Infirmary(const MissionStage& stage,
                                                              const CharactersWithHealth& team) {
    const auto data = std::make_shared<FighterSelectConsumablesScreenData>(
        std::make_shared<const missions::MissionWithState>(
            "m", stage.Kinds, std::weak_ptr<platform::AssetManager>()));
    data->TeamFighters = std::make_shared<FighterListData>(
        FighterListData::Characters(team.begin(), team.end()), "hero-card--medium");
    return data;
}

/// The cards of the items on offer.
std::vector<InventoryItemUseCard*> CardsIn(toolkit::Element& screen) {
    auto cards = screen.All<InventoryItemUseCard>();
    // A card without a data source shows no item. Leaving such cards out makes an index into the
    // result count just the items on offer.
    std::erase_if(cards, [](InventoryItemUseCard* card) { return !card->DataSourceOfType(); });
    return cards;
}

// Follows one player through the screen: choosing an item, switching heroes, sending, failing,
// retrying and completing. The steps build on each other, so the expected number of sent commands
// grows through the test and a new step belongs where its state fits.
TEST(Consumables, OfferOnlyItemsThatHelpTheHero) {
    MissionStage stage;
    const auto team = Team();
    const auto data = Infirmary(stage, team);
    stage.Screens->ShowOverlay<FighterSelectConsumablesScreen>(data);
    stage.Run();
    toolkit::Element& screen = *stage.Screens->OverlayScreens().back();
    EXPECT_EQ(AsyncImageCacheManager::Get().GetCache("InventoryItem").WarmCapacity(), 100);
    const auto offers = [&] {
        std::string names;
        for (auto* const card : CardsIn(screen)) {
            // Cuts the 11 characters of "consumable/", so "consumable/heal/large" becomes
            // "heal/large".
            names += card->DataSourceOfType()->Item->ID().substr(11) + " ";
        }
        return names;
    };
    const auto select = [&](int hero) {
        screen.All<GridHeroCard>()[hero]->Send(toolkit::ClickEvent());
        stage.Run();
    };
    const auto add = [&](int item) {
        // Calls the selector's callback directly, as if its button had been pressed. This skips
        // the button's enabled state, which the next test checks.
        CardsIn(screen)[item]->Q<MinMaxSelector>()->SelectorButtonCallback(1);
        stage.Run();
    };
    // Torv has a health of 0 and is selected at the start although he is third in the team. A
    // knocked-out hero can't be healed, so just the reviving item is offered.
    EXPECT_EQ(offers(), "revive ") << "knocked-out heroes come first";
    select(0);
    EXPECT_EQ(offers(), "heal heal/large ");
    stage.Press("fighter-select-consumables-screen__use");
    EXPECT_TRUE(stage.Sent.empty()) << "nothing is selected";
    add(0);
    // Aska starts at 0.4, and one Field Dressing adds 30%, which makes 0.7 before anything is
    // sent.
    EXPECT_FLOAT_EQ(team[0]->NormalizeHealthWithPendingHeal(), 0.7f);
    select(3);
    // Selecting another hero drops the choice made for the previous one, so the pending 0.3 is
    // gone.
    EXPECT_FLOAT_EQ(team[0]->NormalizeHealthWithPendingHeal(), 0.4f);
    add(1);
    // Both presses come before any answer. The first sends the Healing Kit for Borin, and the
    // second must find the request still open.
    stage.Press("fighter-select-consumables-screen__use");
    stage.Press("fighter-select-consumables-screen__use");
    ASSERT_EQ(stage.Sent.size(), 1) << "a second tap must not use another item";
    const auto use = std::dynamic_pointer_cast<const TrovMissionMultiUseInventoryItemMessage>(
        stage.Sent.front().Message);
    ASSERT_TRUE(use && use->Items.size() == 1);
    EXPECT_EQ(use->Items[0].ItemID, "consumable/heal/large");
    EXPECT_EQ(use->Items[0].Context->fields().at("cid").string_value(), "borin");
    // The failure arrives while the quantity is still 2, so nothing was used and the choice stays.
    // The next press therefore sends a second command.
    stage.Sent.front().OnError(*use, std::make_exception_ptr(base::Exception("no")));
    stage.Run();
    stage.Press("fighter-select-consumables-screen__use");
    EXPECT_EQ(stage.Sent.size(), 2) << "it can be tried again";
    // The quantity falls from 2 to 1 before the error arrives. That one used item cancels the one
    // chosen, -1 + 1 = 0, so the press after the error has nothing left to send.
    stage.Change("consumable/heal/large", 1);
    stage.Sent.back().OnError(*use, std::make_exception_ptr(base::Exception("no")));
    stage.Run();
    stage.Press("fighter-select-consumables-screen__use");
    EXPECT_EQ(stage.Sent.size(), 2) << "the item was used, even if a later step failed";
    add(1);
    stage.Press("fighter-select-consumables-screen__use");
    ASSERT_EQ(stage.Sent.size(), 3);
    // While Borin's third request is open, the player moves on to Aska and chooses an item for
    // her. The completion must end Borin's pending heal, back to 0.8, and leave Aska's new choice
    // of 0.4 + 0.3 alone.
    select(0);
    add(0);
    stage.Sent.back().OnComplete(*use);
    EXPECT_FLOAT_EQ(team[3]->NormalizeHealthWithPendingHeal(), 0.8f);
    EXPECT_FLOAT_EQ(team[0]->NormalizeHealthWithPendingHeal(), 0.7f) << "selected in the meantime";
    stage.Press("fighter-select-consumables-screen__boost");
    EXPECT_EQ(offers(), "boost/pepper ");
}

// Checks first that a hero at full health can't be given more, then that the cards follow the
// inventory while the screen is open.
TEST(Consumables, HealTheSelectedHeroAndShowTheRemainingQuantity) {
    MissionStage stage;
    const auto team = Team();
    stage.Screens->ShowOverlay<FighterSelectConsumablesScreen>(Infirmary(stage, team));
    stage.Run();
    toolkit::Element& screen = *stage.Screens->OverlayScreens().back();
    for (const int hero : {1, 3}) {  // a healthy hero, then a hurt one
        screen.All<GridHeroCard>()[hero]->Send(toolkit::ClickEvent());
        stage.Run();
        auto* const more = CardsIn(screen)[0]->Q("selector-right-button");
        // Nyala, at index 1, has full health, so the button that adds an item is disabled. Borin,
        // at index 3, has 0.8 and can still gain.
        EXPECT_EQ(more->Q<SelectorButton>()->IsEnabled(), hero == 3);
    }
    const auto amounts = [&] {
        std::string text;
        for (auto* const card : CardsIn(screen)) {
            text += std::to_string(card->DataSourceOfType()->Quantity()) + " ";
        }
        return text;
    };
    EXPECT_EQ(amounts(), "5 2 ");
    // Each step starts from the quantity that the one before it left. At 0 the card goes away, and
    // at 1 it comes back in its old place, in front of the Healing Kit.
    for (const auto& [left, seen] : {std::pair(3, "3 2 "), {0, "2 "}, {1, "1 2 "}}) {
        stage.Change("consumable/heal", left);
        EXPECT_EQ(amounts(), seen);
    }
}

TEST(Consumables, InitiallySelectAHeroWhoCanUseOne) {
    MissionStage stage;
    const auto off = MakeHero("tock");
    // The template is copied before the switch is set, so the change reaches this hero alone and
    // not others that might share the template.
    auto config = std::make_shared<trov::assets::characters::common::Template>(*off->Template());
    config->set_killswitched(true);
    off->Change([&](heroes::CharacterValues& now) { now.Template = config; });
    const auto team = Team();
    stage.Screens->ShowOverlay<FighterSelectConsumablesScreen>(
        Infirmary(stage, {std::make_shared<const CharacterWithHealth>(off, 0), team[1]}));
    stage.Run();
    // The first hero is knocked out but switched off, so the selection must pass over him to
    // Nyala. The two cards are the healing items; had he been selected, the single reviving item
    // would be offered.
    EXPECT_EQ(CardsIn(*stage.Screens->OverlayScreens().back()).size(), 2)
        << "only healing items are offered";
}

// Runs the same revival twice: with the hero in a slot for the fight, and with him merely in the
// team. Health comes from a subject, so the test can raise it while the screen is open.
TEST(FighterSelect, FollowsTheHealthOfRevivedHeroes) {
    for (const bool isChosen : {true, false}) {
        MissionStage stage;
        const base::BehaviorSubject<float> health(0);
        const auto hero = std::make_shared<const CharacterWithHealth>(
            MakeHero("torv"), 0, health, std::nullopt, base::Constant<int32_t>(0));
        const auto data = std::make_shared<FighterSelectFromTeamScreenData>();
        if (isChosen) {
            data->HomeFighters->Fighters()[0]->SetCharacter(hero);
        } else {
            data->Team = {hero};
        }
        stage.Screens->ShowScreen<FighterSelectFromTeamScreen>(data);
        stage.Run();
        const auto fight = stage.Screens->Root()
                               ->Q("team-select-from-roster-screen__confirm-team")
                               ->Q<StandardButton>()
                               ->GetOrCreateData();
        // At a health of 0 the button is disabled in both runs, and the hint asks for a revival
        // before it asks for a choice.
        EXPECT_FALSE(fight->IsEnabled());
        EXPECT_EQ(fight->PopperText(), "Revive a Legend first");
        health.OnNext(0.5f);
        stage.Run();
        // Revival is enough if the hero already has a slot. Otherwise the button stays disabled,
        // and just its hint changes to the next thing to do.
        EXPECT_EQ(fight->IsEnabled(), isChosen);
        if (!isChosen) EXPECT_EQ(fight->PopperText(), "Choose a Legend first");
    }
}

// Sends real touch input to the roster and checks the two slots after each gesture. Every gesture
// starts from the slots that the previous one left.
TEST(EditTeam, HeroesCanBeAddedByTapsAndDrags) {
    MissionStage stage;
    const auto cast = Team();
    GameUIManager::Instance().Store.Dispatch(decltype(RootSelectors::CharactersConnector)::AddAll(
        std::vector<heroes::ICharacterPtr>(cast.begin(), cast.end())));
    std::vector<HeroCardSlot*> slots;
    for (int i = 0; i < 2; ++i) {
        // The slots lie on the screen below the overlay, at 100 and 300 from the left, so that
        // they don't overlap and each can be a separate target. The overlay gets pointers to them,
        // and the screen's root keeps them alive.
        const auto slot = UserInterface::Current().Documents().Instantiate("HeroCardSlot");
        slot->InlineStyle().SetPosition(toolkit::Position::Absolute);
        slot->InlineStyle().SetLeft(toolkit::Length(100.f + 200 * i));
        stage.Screens->Root()->Add(slot);
        slots.push_back(slot->Q<HeroCardSlot>());
    }
    stage.Screens->ShowOverlay<EditTeamOverlay>(
        std::make_shared<EditTeamOverlayData>("prg", slots));
    stage.Run();
    auto& roster = *stage.Screens->OverlayScreens().back()->Q<EditTeamComponent>();
    const auto cardOf = [&](const char* id) -> HeroCard& {
        for (auto* const card : roster.Q<toolkit::ScrollView>()->All<HeroCard>()) {
            if (card->Id() == id) return *card;
        }
        // A hero without a card ends the test with a clear ID instead of a null dereference.
        throw base::NotFoundError(id);
    };
    // Moves a finger from the card's centre by `way`, and runs one frame for each event. With 6
    // steps, `i` goes from 0 to 7: 0 touches down, 1 to 6 move by a sixth each, and 7 lifts at the
    // end point, where `share` is held at 1. `onTheWay` is optional and runs at 6, when the full
    // distance is reached but the finger is still down.
    const auto drag = [&](const char* id, toolkit::Vector2 way, auto... onTheWay) {
        const toolkit::Vector2 from = cardOf(id).WorldBound().Center();
        constexpr int steps = 6;
        for (int i = 0; i <= steps + 1; ++i) {
            const float share = std::min(1.f, static_cast<float>(i) / steps);
            const auto at =
                roster.GetPanel()->PanelToScreen({from.x + way.x * share, from.y + way.y * share});
            // The vertical axis is turned round for the finger: a screen y of 100 is sent as 720 -
            // 100 = 620.
            stage.Test.Application.World().Input.Push(
                engine::Finger{.Position = {at.x, 720 - at.y},
                               .Phase = i == 0      ? engine::TouchPhase::Began
                                        : i > steps ? engine::TouchPhase::Ended
                                                    : engine::TouchPhase::Moved});
            stage.Test.Application.Run(1);
            if (i == steps) (onTheWay(), ...);
        }
        stage.Run();
    };
    const auto onto = [&](const char* id, int slot) {
        const toolkit::Vector2 from = cardOf(id).WorldBound().Center();
        const toolkit::Vector2 to = slots[slot]->WorldBound().Center();
        return toolkit::Vector2{to.x - from.x, to.y - from.y};
    };
    using Ids = EditTeamComponent::Ids;
    // A distance of 0 makes the gesture a tap.
    drag("aska", {0, 0});
    EXPECT_EQ(roster.SlotHeroIds(), (Ids{"aska", ""})) << "a tap uses the first free slot";
    drag("nyala", onto("nyala", 0));
    EXPECT_EQ(roster.SlotHeroIds(), (Ids{"nyala", ""})) << "the hero in the slot is replaced";
    // The finger goes 60 sideways and just 5 up, so the gesture counts as scrolling and Aska isn't
    // picked up.
    drag("aska", {60, -5});
    EXPECT_EQ(roster.SlotHeroIds(), (Ids{"nyala", ""})) << "a horizontal drag scrolls the list";
    drag("aska", {0, -60});
    EXPECT_EQ(roster.SlotHeroIds(), (Ids{"nyala", ""})) << "there is no slot";
    // Torv fills the second slot. Nyala already has the first one, so tapping her takes her out
    // instead of adding her again.
    drag("torv", onto("torv", 1));
    drag("nyala", {0, 0});
    EXPECT_EQ(roster.SlotHeroIds(), (Ids{"", "torv"})) << "a tap removes the hero";
    // A new hero enters the store while Nyala is being dragged, which changes the roster under the
    // finger. When the finger has lifted, the dragged card must be hidden and not left hanging on
    // the screen.
    drag("nyala", onto("nyala", 0), [&] {
        GameUIManager::Instance().Store.Dispatch(
            decltype(RootSelectors::CharactersConnector)::UpsertOne(MakeHero("tock")));
        stage.Run();
    });
    EXPECT_EQ(roster.Q("draggable-card")->ResolvedStyle().Display, toolkit::Display::None)
        << "the cards have changed meanwhile";
}

// Chooses sort orders and filters through the drawer, one after another on the same overlay, and
// reads the visible heroes after each. Choices add up until "RESET".
TEST(EditTeam, SortsTheRoster) {
    MissionStage stage;
    const heroes::ICharacterPtr cast[] = {MakeHero("aska", Rarity::T1, "might", 12, 100),
                                          MakeHero("borin", Rarity::T1, "agility", 10, 300),
                                          MakeHero("torv", Rarity::T1, "tactics", 51, 200)};
    GameUIManager::Instance().Store.Dispatch(decltype(RootSelectors::CharactersConnector)::AddAll(
        std::vector<heroes::ICharacterPtr>(std::begin(cast), std::end(cast))));
    stage.Screens->ShowOverlay<EditTeamOverlay>(std::make_shared<EditTeamOverlayData>());
    stage.Run();
    auto& overlay = *stage.Screens->OverlayScreens().back();
    const auto choose = [&](const std::string& name) {
        stage.Tap(*overlay.Q("filter-button"));
        stage.Run();
        // The drawer has just opened, so it is the last overlay. It must be closed again below, or
        // the next choice would tap a button that it covers.
        const auto drawer = std::dynamic_pointer_cast<FilterDrawerData>(
            stage.Screens->OverlayScreens().back()->GetData());
        for (const auto& groups : {drawer->SortData, drawer->FilterData}) {
            for (const auto& group : *groups) {
                for (const auto& item : group.FilterItems) {
                    if (item.Name == name) item.Callback();
                }
            }
        }
        // "RESET" isn't among the groups' items; it has a callback of its own.
        if (name == "RESET") drawer->ResetCallback();
        stage.Screens->CloseOverlay<SideDrawerInventoryFilters>();
        stage.Run();
    };
    // Filters widen each other: "11-20" shows Aska at level 12, "51+" adds Torv at 51, and "Agile"
    // adds Borin by his class. The second "51+" switches that filter off, so Torv goes. "Name"
    // keeps the ascending order chosen before, and "RESET" returns to the highest power first:
    // 300, 200, 100.
    const std::pair<const char*, const char*> steps[] = {
        {"Level", "torv aska borin "}, {"Ascending", "borin aska torv "}, {"11-20", "aska "},
        {"51+", "aska torv "},         {"Agile", "borin aska torv "},     {"51+", "borin aska "},
        {"Name", "aska borin "},       {"RESET", "borin torv aska "}};
    for (const auto& [choice, names] : steps) {
        choose(choice);
        std::string shown;
        for (auto* const card : overlay.Q<toolkit::ScrollView>()->All<HeroCard>()) {
            // Filtered heroes keep their cards, and the parent of such a card is hidden, so the
            // class is what tells them apart.
            if (!card->Parent()->HasClass("hidden")) shown += card->Id() + " ";
        }
        EXPECT_EQ(shown, names) << choice;
    }
}

TEST(EditTeam, ShowsScrollIndicatorsAndReturnsToTheTeamScreen) {
    MissionStage stage;
    std::vector<heroes::ICharacterPtr> cast;
    // Twenty heroes make the list wider than its view, without which no edge would be marked.
    for (int i = 0; i < 20; ++i) cast.push_back(MakeHero("hero" + std::to_string(i)));
    GameUIManager::Instance().Store.Dispatch(
        decltype(RootSelectors::CharactersConnector)::AddAll(cast));
    const auto team = std::make_shared<FighterSelectFromTeamScreenData>();
    team->HeaderTitle = "The team";
    stage.Screens->ShowScreen<FighterSelectFromTeamScreen>(team);
    stage.Run();
    const auto data = std::make_shared<EditTeamOverlayData>();
    bool isClosed = false;
    data->OnCloseCallback = [&] { isClosed = true; };
    stage.Screens->ShowOverlay<EditTeamOverlay>(data);
    stage.Run();
    auto& overlay = *stage.Screens->OverlayScreens().back();
    const auto edges = [&] {
        std::string shown;
        for (const char* const edge : {"left-edge", "right-edge"}) {
            if (overlay.Q(edge)->HasClass("edit-team__edge--there")) shown += edge;
        }
        return shown;
    };
    EXPECT_EQ(edges(), "right-edge");
    auto& roster = *overlay.Q<toolkit::ScrollView>();
    // At 50 there are cards beyond both edges. The offset of a million is far past the end, so the
    // list stops there and just the left edge is marked.
    for (const auto& [offset, expected] :
         {std::pair(50.f, "left-edgeright-edge"), {1e6f, "left-edge"}}) {
        roster.SetScrollOffset({offset, 0});
        stage.Run();
        EXPECT_EQ(edges(), expected);
    }

    const auto title = [&] { return stage.Screens->Header()->CurHeaderData()->Title; };
    // The overlay brings its own header title. The check makes sure that the later return of "The
    // team" is a real change.
    EXPECT_NE(title(), "The team");
    BackButtonManager::Get().TryGoBack();
    stage.Run();
    EXPECT_TRUE(isClosed);
    // An empty ID means that no overlay is left on the stack.
    EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "");
    EXPECT_EQ(title(), "The team");
}

// Renders a fresh stage for each width that the comparison asks for, so `show` can run several
// times and must build its data anew each time. The stage runs once more after `show`, which gives
// late cards and pictures time to appear before the screen is read.
testing::AssertionResult Looks(const std::string& name,
                               const std::function<void(MissionStage&)>& show) {
    const auto picture = [&](float width) {
        MissionStage stage(MissionStage::Outputs::Offscreen, width);
        show(stage);
        stage.Run();
        return stage.Test.Application.ReadScreen();
    };
    return LooksInEachShape("screens/fightsetup/testing/" + name, picture);
}

economy::BrokerageListPtr Rewards(const std::vector<std::pair<const char*, double>>& icons) {
    std::vector<economy::BrokerageEntryPtr> entries;
    for (const auto& [icon, quantity] : icons) {
        // "itm" is the type for which the stage registered `Icons`, so each name given here ends
        // up as the picture of its reward.
        entries.push_back(std::make_shared<economy::SimpleBrokerageEntry>("itm", icon, quantity));
    }
    return std::make_shared<economy::BrokerageList>(std::move(entries));
}

TEST(MissionPictures, Team) {
    EXPECT_TRUE(Looks("MissionTeam", [](MissionStage& stage) {
        const auto data = std::make_shared<TeamSelectFromRosterScreenData>();
        data->SetMissionTitle("Supply Run");
        data->SetMissionSubtitle("The old foundry");
        data->SetMissionDescription("The stores are full, and the looters know it.");
        data->SetFormattedRecommendedPower("900");
        data->FirstTimeRewards = std::make_shared<MissionRewardsElementData>(
            Text{"ID_SCREENS_MISSIONS_BASE_FIRST_TIME_REWARDS_HEADING"},
            Rewards({{"icon-currencies-hard", 20}, {"icon-rewards-bottle-2", 2}}));
        // The final `false` turns the amounts off, so the 400 and the 2 don't appear, in contrast
        // to the first-time rewards above.
        data->OtherLoot = std::make_shared<MissionRewardsElementData>(
            Text{"ID_SCREENS_MISSIONS_BASE_OTHER_LOOT_REWARDS_HEADING"},
            Rewards({{"icon-currencies-soft", 400}, {"icon-rewards-bottle-1", 2}}), false);
        const auto effect = std::make_shared<MissionStatusEffectElementData>();
        effect->SetIconAddressable("icon-double-coins");
        data->StatusEffects = {effect};
        const auto team = Team();
        // Three of the four heroes are placed, among them the knocked-out Torv, so the picture
        // covers different states of health.
        for (int i = 0; i < 3; ++i) data->FighterListData->Fighters()[i]->SetCharacter(team[i]);
        stage.Screens->ShowScreen<TeamSelectFromRosterScreen>(data);
    }));
}

TEST(MissionPictures, Fighters) {
    EXPECT_TRUE(Looks("MissionFighters", [](MissionStage& stage) {
        const auto data = std::make_shared<FighterSelectFromTeamScreenData>();
        data->Team = Team();
        // The first two of the team also take the home slots, so the picture shows heroes who are
        // chosen beside others who aren't.
        for (int i = 0; i < 2; ++i) data->HomeFighters->Fighters()[i]->SetCharacter(data->Team[i]);
        data->AwayFighters = std::make_shared<FighterListData>(
            FighterListData::Characters{Hurt("hedda", Rarity::T5, "tactics", 30, 4905, 1),
                                        Hurt("tock", Rarity::T2, "agility", 14, 1980, 0.5f)},
            "hero-card--opponent");
        stage.Screens->ShowScreen<FighterSelectFromTeamScreen>(data);
    }));
}

TEST(MissionPictures, Consumables) {
    EXPECT_TRUE(Looks("MissionConsumables", [](MissionStage& stage) {
        // The team screen is shown first because the consumables screen is an overlay and needs
        // something behind it.
        stage.Screens->ShowScreen<FighterSelectFromTeamScreen>(
            std::make_shared<FighterSelectFromTeamScreenData>());
        stage.Run();
        stage.Screens->ShowOverlay<FighterSelectConsumablesScreen>(Infirmary(stage, Team()));
        stage.Run();
        auto& screen = *stage.Screens->OverlayScreens().back();
        // Selects Aska and chooses one of the first item, so the picture includes a pending heal
        // and a selector that isn't at 0. The card is looked up after the run, since the offer
        // depends on the selected hero.
        screen.All<GridHeroCard>()[0]->Send(toolkit::ClickEvent());
        stage.Run();
        CardsIn(screen)[0]->Q<MinMaxSelector>()->SelectorButtonCallback(1);
    }));
}

}  // namespace
}  // namespace ui

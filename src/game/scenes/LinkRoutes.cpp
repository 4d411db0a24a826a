/*
 * Turns links into the app into screens. A table pairs route names with functions, and
 * AddLinkRoutes registers each pair with LinkRoutingManager, which later calls the function with
 * the parsed URL. The functions read ids and options from the path or the parameters, then build a
 * screen's data and show it, or send TrovGoToMissionMessage and leave the rest to its receiver.
 * They return false for a link that lacks a required id or that the player may not follow.
 * OpenBook also stores its book in SetupConfig::LastBook, which GoToMissionSelect reads.
 */
#include "game/scenes/LinkRoutes.h"

#include "base/Encoding.h"
#include "engagement/links/LinkRoutingManager.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "game/flow/SetupConfig.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "screens/battlepass/BattlePassScreen.h"
#include "screens/boot/DownloadStatusScreen.h"
#include "screens/fightsetup/MissionStartHelper.h"
#include "screens/herodetails/CharacterRoster.h"
#include "screens/herodetails/HeroInfoDataBuilder.h"
#include "screens/herodetails/HeroInspectScreen.h"
#include "screens/home/HomePanelsScreen.h"
#include "screens/home/inbox/InboxScreen.h"
#include "screens/inventory/ReworkedInventoryScreen.h"
#include "screens/missions/rifts/RiftSelectScreen.h"
#include "screens/missions/select/MissionSelectScreen.h"
#include "screens/missions/select/VolumeAndBookSelectScreen.h"
#include "screens/objectives/ReworkedObjectivesScreen.h"
#include "screens/pvp/PvPHubScreen.h"
#include "screens/social/FriendsScreen.h"
#include "screens/store/StoreScreen.h"
#include "screens/summon/GachaData.h"
#include "screens/system/AppReviewModal.h"
#include "screens/system/ViewStats.h"
#include "screens/trials/TrialsScreen.h"
#include "screens/trials/TrialsSelectScreen.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/utils/BookUtils.h"
#include "ui/core/utils/PlayerProfileData.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"
#include "ui/modals/SocialHelpers.h"

namespace game {
namespace {

using engagement::LinkRoutingManager;

/// Opens the target of a link. Returns false if the link can't be followed.
using Open = bool (*)(const base::Url& url);

/// Shows a screen. If it is already open, replaces it only if the link `isSpecific`, which means
/// that it leads to certain content, such as a mail.
void Show(const std::string& screen, const ui::ScreenDataPtr& data, bool isSpecific = false) {
    auto* const screens = ui::ScreenManager::Instance();
    // Without a screen manager nothing opens, and the callers can't tell: they return true all the
    // same.
    if (!screens) return;
    // A specific link swaps the content of its own screen, for example one book for another. From
    // a different screen it opens like a general link.
    if (isSpecific && screens->ActiveScreen() == screen) {
        screens->ReplaceScreen(screen, data);
    } else {
        screens->ShowScreen(screen, data);
    }
}

bool OpenDownloads(const base::Url&) {
    const auto data = std::make_shared<ui::DownloadStatusScreenData>();
    data->HeaderState = ui::TrovHeaderState::HIDDEN;  // the screen has its own back button
    Show("DownloadStatusScreen", data);
    return true;
}

bool OpenInbox(const base::Url& url) {
    const auto data = std::make_shared<ui::InboxScreenData>();
    // Without the parameter the id is empty. That makes the link a general one, so an inbox that
    // is already open isn't replaced.
    data->OpenToBulletinID = url.Parameters()["bulletinID"];
    Show("InboxScreen", data, !data->OpenToBulletinID.empty());
    return true;
}

bool OpenInventory(const base::Url&) {
    Show("ReworkedInventoryScreen", std::make_shared<ui::ReworkedInventoryScreenData>());
    return true;
}

bool OpenRoster(const base::Url&) {
    Show("CharacterRoster", std::make_shared<ui::RosterScreenData>());
    return true;
}

/// Opens the page of the hero whose id is the path.
bool OpenHero(const base::Url& url, const std::string& page) {
    // Drops the slash before the id, so the path "/abc" gives "abc". If nothing is left, the link
    // names no hero and is refused.
    const std::string id = url.PathAndQuery().substr(url.Path.empty() ? 0 : 1);
    if (id.empty()) return false;
    const auto heroes = ui::GameUIManager::Instance().Store.State()->Characters.Entities();
    // The qualifier in `&heroes::ICharacter::ID` is the namespace, although a local variable has
    // the same name: lookup before `::` ignores variables.
    const auto hero = std::ranges::find(heroes, id, &heroes::ICharacter::ID);
    if (hero == heroes.end()) {
        engine::Log::Warning("hero_details: character '" + id + "' not found");
    } else {
        const auto data = ui::HeroInfoDataBuilder::BuildHeroDetails(*hero);
        // The page is set on the data before the screen receives it, so the two routes to a hero
        // differ only in this name.
        data->ChoosePage(page);
        Show("HeroInfoScreen", data);
    }
    // An unknown hero also counts as a followed link and leaves just the warning. Only a missing
    // id makes the route return false.
    return true;
}

bool OpenHeroDetails(const base::Url& url) { return OpenHero(url, "overview"); }
bool OpenHeroSpecials(const base::Url& url) { return OpenHero(url, "specials"); }

bool OpenHeroInspect(const base::Url&) {
    Show("HeroInspectScreen", std::make_shared<ui::HeroInspectScreenData>());
    return true;
}

/// If the store is already open, only switches to the tab.
bool OpenStore(const base::Url& url) {
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens) return true;
    auto values = url.Parameters();
    const std::string tab = values["storeTabId"];
    // Doesn't use Show, because an open store is kept and told to change its tab. The source and
    // the offer id are only used for a new store screen.
    if (auto* const store = dynamic_cast<ui::StoreScreen*>(screens->CurrentScreen().get())) {
        store->SelectTab(tab);
        return true;
    }
    ui::StoreScreenData::OfferContext context;
    const std::string source = values["source"];
    // A link that doesn't name its source is attributed to the screen the player is coming from.
    // This must be read before ShowScreen, which changes the active screen.
    context.set_source(source.empty() ? screens->ActiveScreen() : source);
    context.set_source_instance_id(values["sourceId"]);
    screens->ShowScreen<ui::StoreScreen>(
        std::make_shared<ui::StoreScreenData>(context, tab, values["offerId"]));
    return true;
}

bool OpenPlayerProfile(const base::Url&) {
    Show("PlayerProfile", std::make_shared<ui::PlayerProfileData>());
    return true;
}

bool OpenProfileStats(const base::Url&) {
    Show("ViewStats", std::make_shared<ui::ViewStatsData>());
    return true;
}

bool OpenAppReview(const base::Url& url) {
    if (auto* const screens = ui::ScreenManager::Instance()) {
        // An overlay lies on top of the current screen instead of taking its place, so this route
        // doesn't go through Show.
        screens->ShowOverlay<ui::AppReviewModal>(
            std::make_shared<ui::AppReviewModalData>(url.Parameters()["img"]));
    }
    return true;
}

bool OpenPanels(const char* section, const char* title) {
    const auto data = std::make_shared<ui::HomePanelsScreenData>(section);
    data->HeaderTitle = title;
    data->HeaderState = ui::TrovHeaderState::SHOW_BACK;
    // Marked as specific because the play and social routes share this screen and differ only in
    // the section. Otherwise a link to "social" wouldn't replace open "play" panels.
    Show("HomePanelsScreen", data, true);
    return true;
}

bool OpenPlay(const base::Url&) { return OpenPanels("play", "ID_COMMON_TITLES_BASE_MODE_SELECT"); }

bool OpenSocial(const base::Url&) { return OpenPanels("social", "ID_COMMON_TITLES_BASE_SOCIAL"); }

bool OpenBattlePass(const base::Url&) {
    Show("BattlePassScreen", std::make_shared<ui::BattlePassScreenData>());
    return true;
}

bool OpenObjectives(const base::Url& url) {
    auto parameters = url.Parameters();
    // Determined before the lookups below, because `operator[]` of a standard map inserts missing
    // keys and the map would no longer be empty. Any parameter makes the link specific, even one
    // that isn't read here.
    const bool isSpecific = !parameters.empty();
    Show("ReworkedObjectivesScreen",
         std::make_shared<ui::ReworkedObjectivesScreenData>(parameters["category_tag"],
                                                            parameters["active_category"],
                                                            parameters["show_progress"] == "true"),
         isSpecific);
    return true;
}

/// Returns true if the player is old enough for friends and chats. Otherwise shows a message.
bool IsOldEnough() {
    // Callers return false right after a refusal. The message has been shown by then, so they
    // don't need to explain anything themselves.
    if (!ui::SocialHelpers::IsSocialAgeRestricted()) return true;
    engine::Log::Information("LinkHandler - social surfaces are age restricted for this player");
    ui::ModalUtils::Inform(ui::FriendsStrings::AgeRestrictedTitle,
                           ui::FriendsStrings::AgeRestrictedDescription);
    return false;
}

/// Opens a list of friends. The parameter "screenState" is its name or number.
bool OpenFriends(const base::Url& url) {
    if (!IsOldEnough()) return false;
    const std::string wanted = url.Parameters()["screenState"];
    // The fallback for a link without a state or with an unknown one.
    auto state = ui::FriendsScreenState::OnlineFriendsTab;
    for (const auto& [name, value] : EnumNamesOf(state)) {
        // A number must match the decimal text exactly: if a state has the value 2, "2" selects it
        // but "02" doesn't.
        if (wanted == name || wanted == std::to_string(value)) {
            state = static_cast<ui::FriendsScreenState>(value);
        }
    }
    // Depends on the parameter and not on the state found, so a link that names the online tab
    // explicitly also replaces a friends screen that is open on another tab.
    Show("FriendsScreen", std::make_shared<ui::FriendsScreenData>(state), !wanted.empty());
    return true;
}

/// Opens the chats. The optional path is the external account of the other player.
bool OpenChat(const base::Url& url) {
    if (!IsOldEnough()) return false;
    const auto data = std::make_shared<ui::FriendsScreenData>();
    // Skips all leading slashes, so "/abc" and "//abc" both give "abc". An empty path or one of
    // slashes alone gives npos, and the chats open without a certain player.
    const size_t begin = url.Path.find_first_not_of('/');
    if (begin != url.Path.npos) {
        // Unescaped only after the slashes are gone, so an escaped slash at the start of the
        // account stays part of it.
        data->PendingChatMemberId = base::UnescapeQuery(url.Path.substr(begin));
    }
    Show("FriendsScreen", data, !data->PendingChatMemberId.empty());
    return true;
}

bool OpenHub(const base::Url& url) {
    const auto* const entitlements =
        ui::GameUIManager::ManagerOfType<pursuits::EntitlementsManager>();
    // Comes before the age check, so a player without the entitlement gets no message about his
    // age. This refusal is only logged.
    if (!entitlements || !entitlements->IsEntitlementActive("feature_pvp")) {
        engine::Log::Error("LinkHandler - Player is not entitled to PvP");
        return false;
    }
    const std::string mode = url.Parameters()["gameMode"];
    // The hub doesn't offer duels to these players, so it would open another game mode.
    if (mode == ui::GameModeData::DuelsId && !IsOldEnough()) return false;
    const auto data = std::make_shared<ui::PvPHubScreenData>();
    data->SetSelectedGameModeId(mode);
    Show("PvPHubScreen", data, !mode.empty());
    return true;
}

/// Also handles links to the team selection. `TrovGoToMissionMessage` opens it if the mission
/// hasn't started yet.
bool OpenMission(const base::Url& url) {
    auto parameters = url.Parameters();
    const std::string id = parameters["missionID"];
    // The id is the one required parameter. The map is optional, and only the exact text "true"
    // asks for it.
    if (id.empty()) return false;
    ui::GameUIManager::SendUIMessage(
        ui::TrovGoToMissionMessage(id, parameters["viewMap"] == "true"));
    return true;
}

/// Opens the selection of volumes and books, or the book itself if there is only one.
bool OpenStories(const base::Url&) {
    const auto books =
        ui::BookUtils::GetCampaignBooks(missions::campaigns::CampaignType::Story, false);
    // An empty list also leads to the selection, so `front()` is only called when there is a book.
    if (books.size() == 1) {
        Show("MissionSelectScreen",
             std::make_shared<ui::MissionSelectScreenData>(books.front()->ID()));
    } else {
        Show("VolumeAndBookSelectScreen", std::make_shared<ui::VolumeAndBookSelectScreenData>());
    }
    return true;
}

bool OpenBook(const base::Url& url) {
    const std::string id = url.Parameters()["bookId"];
    // The parameter wins over the path: "?bookId=reef" and "/reef" both give "reef". A link with
    // neither clears the last book, after which GoToMissionSelect goes to the home menu.
    SetupConfig::LastBook = id.empty() && !url.Path.empty() ? url.Path.substr(1) : id;
    Show("MissionSelectScreen",
         std::make_shared<ui::MissionSelectScreenData>(SetupConfig::LastBook), true);
    return true;
}

/// Continues the mission that the player left last.
bool OpenActiveMission(const base::Url& url) {
    const std::string mission = engine::Preferences::GetString(SetupConfig::ContinueMission);
    // Nothing was stored to continue, so the player chooses from the stories instead.
    if (mission.empty()) return OpenStories(url);
    ui::GameUIManager::SendUIMessage(ui::TrovGoToMissionMessage(mission));
    return true;
}

/// Continues the player's current mission of the story.
bool ResumeMission(const base::Url& url) {
    // The answer may come after this function has returned, so the lambda holds its own copy of
    // the URL and the route returns true without knowing the outcome. `First()` limits it to one
    // answer: a later change of the active mission mustn't move the player to another screen.
    ui::MissionStartHelper::GetCurrentActiveMissionObservable()
        .First()
        .Subscribe([url](const ui::MissionInCampaign& mission) {
            // The answer may lack details if there is no current mission. The cast to void
            // discards the result of OpenStories, since the route has already returned its own.
            if (!mission.Details) return void(OpenStories(url));
            ui::GameUIManager::SendUIMessage(
                ui::TrovGoToMissionMessage(mission.Details->MissionID()));
        })
        .Keep();
    return true;
}

bool OpenRifts(const base::Url&) {
    Show("RiftSelectScreen", std::make_shared<ui::RiftSelectScreenData>());
    return true;
}

/// Continues the player's current rift.
bool ResumeRift(const base::Url& url) {
    // Works like ResumeMission, but here the answer itself is a pointer that may be null. The
    // player then gets the selection of rifts.
    ui::MissionStartHelper::GetCurrentActiveRiftObservable()
        .First()
        .Subscribe([url](const missions::MissionPtr& rift) {
            if (!rift) return void(OpenRifts(url));
            ui::GameUIManager::SendUIMessage(ui::TrovGoToMissionMessage(rift->ID()));
        })
        .Keep();
    return true;
}

bool OpenSummons(const base::Url&) {
    const auto data = std::make_shared<ui::GachaScreenData>();
    // Like the heroes' pages, which can be opened from this screen.
    data->HeaderState = ui::TrovHeaderState::SHOW_BACK;
    Show("GachaScreen", data);
    return true;
}

/// Opens the trial with the given id, or the list of all trials.
bool OpenTrials(const base::Url& url) {
    // Both "trials" and "trials_select" lead here. The parameter decides what opens, not the name
    // of the route.
    const std::string id = url.Parameters()["trialID"];
    if (id.empty()) {
        Show("TrialsSelectScreen", std::make_shared<ui::TrialsSelectScreenData>());
    } else {
        Show("TrialsScreen", std::make_shared<ui::TrialsScreenData>(id), true);
    }
    return true;
}

// A new route needs a function with the signature of Open and a row here. Several names may share
// a function, as "mission", "mission_nis" and "teamselect" do. The names are literals and the
// functions are plain pointers, so handlers can use them for as long as the program runs.
constexpr std::pair<const char*, Open> routes[] = {
    {"app_review", OpenAppReview},
    {"battlepass", OpenBattlePass},
    {"book", OpenBook},
    {"book_volume_select", OpenStories},
    {"chat", OpenChat},
    {"downloads", OpenDownloads},
    {"friends", OpenFriends},
    {"hero_details", OpenHeroDetails},
    {"hero_inspect", OpenHeroInspect},
    {"hero_specials", OpenHeroSpecials},
    {"inbox", OpenInbox},
    {"inventory", OpenInventory},
    {"mission", OpenMission},
    {"mission_active_mission", OpenActiveMission},
    {"mission_nis", OpenMission},
    {"missions", OpenStories},
    {"objectives", OpenObjectives},
    {"play", OpenPlay},
    {"player_profile", OpenPlayerProfile},
    {"profile_stats", OpenProfileStats},
    {"pvp", OpenHub},
    {"resume_mission", ResumeMission},
    {"resume_rift", ResumeRift},
    {"rift_category_select", OpenRifts},
    {"roster", OpenRoster},
    {"social", OpenSocial},
    {"store", OpenStore},
    {"summon", OpenSummons},
    {"teamselect", OpenMission},
    {"trials", OpenTrials},
    {"trials_select", OpenTrials},
};

}  // namespace

void GoToMissionSelect() {
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens) return;
    // Also taken after a link to a book that named none, because OpenBook then stores an empty id.
    if (SetupConfig::LastBook.empty()) return screens->ClearToScreen("HomeMenuScreen");
    screens->ClearToScreenWith(
        "HomeMenuScreen", "MissionSelectScreen",
        std::make_shared<ui::MissionSelectScreenData>(SetupConfig::LastBook));
}

void AddLinkRoutes(base::DisposableCollection& subs) {
    for (const auto& [route, open] : routes) {
        // Captures the function by value, because the handler is called long after the loop
        // variable is gone. The route's name isn't needed any more, so the handler ignores its
        // first argument.
        subs.Add(LinkRoutingManager::Instance().AddLinkHandler(
            route, [open](const std::string&, const base::Url& url) { return open(url); }));
    }
}

}  // namespace game

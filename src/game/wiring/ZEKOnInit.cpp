/*
 * Connects the managers of a platform::Root to the game around them, through a table of hooks that
 * ZEKOnInits hands out. Many hooks feed a manager's observable collections into the UI store
 * through a connector; others dispatch single values as actions, send UI messages or install a
 * callback. Subscriptions go into the DisposableCollection that the hook receives, so its owner
 * decides how long they last. On logout, the login hook clears the session state that lives
 * outside the managers. Telemetry settings from the client configs control which tooltip times are
 * reported.
 */
#include "game/wiring/ZEKOnInit.h"

#include <algorithm>

#include "economy/brokerage/BrokerageChoicesManager.h"
#include "economy/drops/DropboxManager.h"
#include "economy/inventory/InventoryManager.h"
#include "economy/objectives/ObjectivesManager.h"
#include "engagement/bulletins/BulletinManager.h"
#include "engagement/home/HomeScreenManager.h"
#include "engagement/links/LinkRoutingManager.h"
#include "engagement/motd/MotdManager.h"
#include "engagement/reddots/TrovRedDots.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/diagnostics/UIPerformanceManager.h"
#include "game/fight/FightHealthSampler.h"
#include "game/fight/MultiplayerHandlers.h"
#include "game/flow/SetupConfig.h"
#include "game/operators/UIMessageOperator.h"
#include "game/wiring/ToastHandlers.h"
#include "game/wiring/UnansweredCalls.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "missions/backgrounds/BackgroundsManager.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightingManager.h"
#include "modes/invites/IInvite.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "platform/catalogs/AIProfilesManager.h"
#include "platform/catalogs/EnvironmentsManager.h"
#include "platform/catalogs/TagsManager.h"
#include "platform/core/Root.h"
#include "platform/core/net/CallInvokerCreator.h"
#include "platform/data/ClientConfigsManager.h"
#include "platform/login/LoginManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "platform/services/ClientTelemetryManager.h"
#include "platform/services/DevicePerformanceManager.h"
#include "publishing/services/appreview/game/v1/appreview.pb.h"
#include "pursuits/appreview/AppReviewManager.h"
#include "pursuits/battlepasses/BattlepassesManager.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "pursuits/leaderboards/LeaderboardsManager.h"
#include "pursuits/level_rewards/LevelRewardsManager.h"
#include "render/device/MxTextureMipLimiter.h"
#include "render/device/RenderingPerformanceManager.h"
#include "render/pipeline/MxRenderingConfig.h"
#include "trov/assets/client_telemetry/client/telemetry_config.pb.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/utils/SettingsPrefStoreKeys.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/toasts/ToastService.h"
#include "ui/foundation/tooltips/Tooltip.h"
#include "zek/telemetry/telemetry/client/v1/tooltips.pb.h"

namespace game {
namespace {

/// Provides the battery saver setting of the player.
class NorvuPrefStorePerformanceSettings
    : public platform::IDevicePerformanceManagerSettingsProvider {
public:
    // Reads the stored setting on every call and keeps no copy, so a change by the player counts
    // from the next query on.
    bool IsBatterySavingEnabled() const override {
        return ui::SettingsPrefStoreKeys::GetIsIntTrue(
            ui::SettingsPrefStoreKeys::BATTERY_SAVER_ON_INT);
    }
};

// Fetches the instance at each use, so the callbacks below can reach the store without capturing
// anything.
ui::GameUIManager& UI() { return ui::GameUIManager::Instance(); }

// Select takes the entities out of each published object, so the connector gets the plain
// collection. The same pattern is used for the tags further down.
void ZEKOnInit_AIProfiles(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<platform::AIProfilesManager>();
    subs.Add(ui::RootSelectors::AIProfilesConnector.RegisterForAddAll(
        UI().Store, manager.AIProfilesAsObservable().Select(
                        [](const auto& profiles) { return profiles.Entities(); })));
}

// Turns a review prompt of the manager into a UI message and carries the player's answer back.
// ObserveOnMainThread stands before Subscribe, so the message is sent from the main thread.
void ZEKOnInit_AppReview(platform::Root& root, base::DisposableCollection& subs) {
    using Response = ui::AppReviewTriggeredMessage::UserResponseType;
    using Prompt = pursuits::AppReviewManager::PromptAndAcknowledgeCallback;
    subs.Add(
        root.MustGetManagerOfType<pursuits::AppReviewManager>()
            .AppReviewPromptTriggeredObservable()
            .ObserveOnMainThread()
            .Subscribe([](const Prompt& prompt) {
                // The callback holds its own copy of the prompt, because the player may answer
                // long after this handler has returned.
                UI().SendUIMessage(ui::AppReviewTriggeredMessage(
                    "aska_base_pose", [prompt](Response response, const std::string& feedback) {
                        using namespace publishing::services::appreview::game::v1;
                        // Every response other than Accept is reported as a decline, and the
                        // feedback text goes along in both cases. Nothing here waits for the
                        // report, so its task is handed to FireAndForget.
                        base::FireAndForget(prompt(response == Response::Accept
                                                       ? PROMPT_ACKNOWLEDGEMENT_TYPE_ACCEPT_PROMPT
                                                       : PROMPT_ACKNOWLEDGEMENT_TYPE_DECLINE_PROMPT,
                                                   feedback));
                    }));
            }));
}

void ZEKOnInit_Backgrounds(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<missions::BackgroundsManager>();
    subs.Add(ui::RootSelectors::BackgroundsConnector.RegisterForAddAll(
        UI().Store, manager.BackgroundsAsObservable()));
}

// There is a single active battle pass and not a collection, so it's dispatched as an action
// instead of going through a connector.
void ZEKOnInit_Battlepasses(platform::Root& root, base::DisposableCollection& subs) {
    subs.Add(root.MustGetManagerOfType<pursuits::BattlepassesManager>()
                 .ActiveBattlepassAsObservable()
                 .Subscribe([](const pursuits::BattlepassPtr& active) {
                     UI().Store.Dispatch(ui::SetActiveBattlepass(active));
                 }));
}

void ZEKOnInit_BrokerageChoices(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<economy::BrokerageChoicesManager>();
    subs.Add(ui::RootSelectors::BrokerageChoicesConnector.RegisterForAddAll(
        UI().Store, manager.ChoicesAsObservable()));
}

void ZEKOnInit_Bulletin(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<engagement::BulletinManager>();
    subs.Add(ui::RootSelectors::BulletinConnector.RegisterForAddAll(
        UI().Store, manager.BulletinsAsObservable()));
}

// Books and campaigns arrive through two independent subscriptions. Store readers can't rely on
// both being updated in the same step.
void ZEKOnInit_Campaign(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<missions::campaigns::CampaignManager>();
    subs.Add(ui::RootSelectors::BooksConnector.RegisterForAddAll(UI().Store,
                                                                 manager.BooksAsObservable()));
    subs.Add(ui::RootSelectors::CampaignsConnector.RegisterForAddAll(
        UI().Store, manager.CampaignsAsObservable()));
}

void ZEKOnInit_Characters(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<heroes::CharactersManager>();
    subs.Add(ui::RootSelectors::CharactersConnector.RegisterForAddAll(
        UI().Store,
        // Update the store only if heroes are added or removed. Views observe changes of the heroes
        // themselves.
        manager.CharactersAsObservable().DistinctUntilChanged().Select([](const auto& heroes) {
            // Builds a vector of pointers, so the store refers to the heroes that the manager
            // publishes. That's why views can observe changes of a hero even though the list isn't
            // sent again.
            return std::vector<heroes::ICharacterPtr>(heroes.begin(), heroes.end());
        })));
}

void ZEKOnInit_ClientConfigs(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<platform::ClientConfigsManager>();
    subs.Add(ui::RootSelectors::ClientConfigsConnector.RegisterForAddAll(
        UI().Store, manager.ClientConfigsAsObservable()));
}

void ZEKOnInit_Dropbox(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<economy::DropboxManager>();
    subs.Add(ui::RootSelectors::DropboxConnector.RegisterForAddAll(UI().Store,
                                                                   manager.BoxesAsObservable()));
}

void ZEKOnInit_Entitlements(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<pursuits::EntitlementsManager>();
    subs.Add(ui::RootSelectors::EntitlementsConnector.RegisterForAddAll(
        UI().Store, manager.EntitlementsAsObservable()));
    // Held as a mutable reference because the subscription below changes the manager. The callback
    // captures this reference, so the subscription must end before the MissionManager is
    // destroyed.
    auto& missions = root.MustGetManagerOfType<missions::MissionManager>();
    // The callback passes on both states, so losing the entitlement during a session also switches
    // the override off again.
    subs.Add(manager.ObserveEntitlementIsActive("missions-requirements-override")
                 .Subscribe([&missions](bool isOn) { missions.SetRequirementsOverride(isOn); }));
}

void ZEKOnInit_Environments(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<platform::EnvironmentsManager>();
    subs.Add(ui::RootSelectors::EnvironmentsConnector.RegisterForAddAll(
        UI().Store, manager.EnvironmentsAsObservable()));
}

// Installs a function instead of subscribing to something, so there is nothing to add to the
// collection and its parameter stays unnamed.
void ZEKOnInit_Fighting(platform::Root& root, base::DisposableCollection&) {
    root.MustGetManagerOfType<modes::FightingManager>().SetFightSampler(SampleFightHealth);
}

void ZEKOnInit_Gears(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<heroes::GearsManager>();
    subs.Add(ui::RootSelectors::GearConnector.RegisterForAddAll(UI().Store,
                                                                manager.GearsAsObservable()));
}

void ZEKOnInit_HomeScreen(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<engagement::HomeScreenManager>();
    subs.Add(ui::RootSelectors::HomeScreenPanelsConnector.RegisterForAddAll(
        UI().Store, manager.PanelsAsObservable()));
    subs.Add(ui::RootSelectors::HomeSideNavsConnector.RegisterForAddAll(
        UI().Store, manager.SideNavsAsObservable()));
    // Panels and side navs are collections and use connectors. The layout is one object, so each
    // new one is dispatched as an action.
    subs.Add(manager.LayoutAsObservable().Subscribe([](const engagement::LayoutPtr& layout) {
        UI().Store.Dispatch(ui::SetHomeScreenLayout(layout));
    }));
}

void ZEKOnInit_Inventory(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<economy::InventoryManager>();
    subs.Add(ui::RootSelectors::InventoryItemsConnector.RegisterForAddAll(
        UI().Store, manager.ObserveItemsAll()));
    subs.Add(ui::RootSelectors::InventoryResourcesConnector.RegisterForAddAll(
        UI().Store, manager.ObserveResourcesAll()));
}

// Milestones are events and not a state. Each one reported leads to its own dispatch, with no
// filter for repeated ones.
void ZEKOnInit_Leaderboards(platform::Root& root, base::DisposableCollection& subs) {
    subs.Add(root.MustGetManagerOfType<pursuits::LeaderboardsManager>()
                 .MilestonesReachedAsObservable()
                 .Subscribe([](const pursuits::MilestoneReachedPtr& milestone) {
                     UI().Store.Dispatch(ui::EnqueueMilestoneReward(milestone));
                 }));
}

void ZEKOnInit_LevelRewards(platform::Root& root, base::DisposableCollection& subs) {
    using Manager = pursuits::LevelRewardsManager;
    subs.Add(root.MustGetManagerOfType<Manager>().PlayerLevelAsObservable().Subscribe(
        [](const Manager::PlayerLevelPtr& level) {
            UI().Store.Dispatch(ui::SetPlayerDataFromPlayerLevel(level));
        }));
}

// The root isn't needed, because the link manager is a singleton that is created here. This hook
// must have run before a logout, since EndSession uses LinkRoutingManager::Instance() without
// checking that it exists.
void ZEKOnInit_LinkRouting(platform::Root&, base::DisposableCollection& subs) {
    using engagement::LinkRoutingManager;
    // The last argument is a function and not an object: make_shared with its parameter types
    // spelled out. Initialize can thus create the manager itself. If the constructor of
    // LinkRoutingManager changes, this type list must change with it.
    auto& links = LinkRoutingManager::Initialize(
        engine::Device::Current().AppId, engine::Log::Error, {"com.marbolen.qtrov", "game"},
        std::make_shared<LinkRoutingManager, std::string, LinkRoutingManager::LogAction,
                         std::vector<std::string>>);
    // Passes the original text of the link to the device, not the parsed URL, and returns true for
    // every link.
    subs.Add(links.AddHttpHandler([](const std::string& link, const base::Url&) {
        engine::Device::Current().OpenUrl(link);
        return true;
    }));
}

/// If two players have invited each other at the same time, both wait in a lobby of their own. The
/// one with the lower ID then joins the other. Returns the invite to accept for that, or null.
modes::InvitePtr CrossedInvite(const modes::Invites& invites) {
    // The player's own invites can still be listed for a moment after the lobby has ended.
    const auto lobby = ManagerOf<modes::DuoLobbyManager2>().CurrentLobby();
    // Only a player who still waits alone has something to resolve. No lobby means that the player
    // isn't waiting, and a connected opponent means that the match has been made. An opponent who
    // is known but not connected doesn't stop the search.
    if (!lobby || (lobby->Opponent() && lobby->Opponent()->IsConnected())) return nullptr;
    const auto isPending = [](const modes::InvitePtr& invite) {
        return invite->State() == modes::InviteState::Pending;
    };
    for (const modes::InvitePtr& received : invites) {
        // Skips invites to others and those from a lower ID, so only one of the two devices acts.
        // Take players "a" and "b" who invited each other: on the device of "a", the invite from
        // "b" passes, as "b" isn't less than "a". On the device of "b", the invite from "a" is
        // skipped. Without this rule both would leave their lobbies to join the other.
        if (received->To() != LocalPlayerId() || received->From() < received->To()) continue;
        // Looks for the invite in the opposite direction, addressed to the sender of the received
        // one. It must still be pending; an earlier invite that has been settled doesn't count.
        const bool isCrossed = std::ranges::any_of(invites, [&](const modes::InvitePtr& sent) {
            return sent->To() == received->From() && isPending(sent);
        });
        // The received invite must be pending too, otherwise there is nothing left to accept. If
        // several players have crossed invites with this one, the first in list order wins.
        if (isCrossed && isPending(received)) return received;
    }
    return nullptr;
}

void ZEKOnInit_Invites(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<modes::IInvitesManager>();
    // The order of the steps matters. The list can be published repeatedly while the same invite
    // is crossed, and DistinctUntilChanged keeps it from being accepted again each time. Nulls are
    // removed only afterwards, so a null in between resets the comparison: the sequence A, A,
    // null, A leads to two responses, not one.
    subs.Add(manager.InvitesAsObservable()
                 .Select(CrossedInvite)
                 .DistinctUntilChanged()
                 .WhereNotNull()
                 .Subscribe([](const modes::InvitePtr& invite) {
                     ui::GameUIManager::SendUIMessage(ui::TrovRespondToInvite(invite, true));
                 }));
    // The store gets only the received invites, whereas CrossedInvite above needs the full list to
    // see both directions.
    subs.Add(ui::RootSelectors::InvitesConnector.RegisterForAddAll(
        UI().Store, manager.ReceivedInvitesAsObservable()));
    subs.Add(manager.InviteEventAsObservable().Subscribe(
        [](const modes::InvitePtr& invite) { UI().Store.Dispatch(ui::SetInviteEvent(invite)); }));
}

void ZEKOnInit_Mission(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<missions::MissionManager>();
    subs.Add(ui::RootSelectors::MissionsConnector.RegisterForAddAll(
        UI().Store, manager.MissionsAsObservable()));
}

void ZEKOnInit_Motd(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<engagement::MotdManager>();
    subs.Add(ui::RootSelectors::MotdMessagesConnector.RegisterForAddAll(
        UI().Store, manager.MessagesAsObservable()));
}

// Categories, groups and objectives are three separate collections in the store. They are updated
// independently, so an objective can arrive before its group or category.
void ZEKOnInit_Objectives(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<economy::objectives::ObjectivesManager>();
    subs.Add(ui::RootSelectors::ObjectiveCategoriesConnector.RegisterForAddAll(
        UI().Store, manager.CategoriesAsObservable()));
    subs.Add(ui::RootSelectors::ObjectiveGroupsConnector.RegisterForAddAll(
        UI().Store, manager.GroupsAsObservable()));
    subs.Add(ui::RootSelectors::ObjectivesConnector.RegisterForAddAll(
        UI().Store, manager.ObjectivesAsObservable()));
}

// The type argument selects the game's own profile type, so the store gets a TrovPlayerProfile and
// needs no cast.
void ZEKOnInit_PlayerProfile(platform::Root& root, base::DisposableCollection& subs) {
    using pursuits::TrovPlayerProfile;
    subs.Add(root.MustGetManagerOfType<platform::PlayerProfileManager>()
                 .GetLocalTypedPlayer<TrovPlayerProfile>()
                 .Subscribe([](const TrovPlayerProfile& profile) {
                     UI().Store.Dispatch(ui::SetPlayerProfile(profile));
                 }));
}

// RegisterAll receives the root in addition to the manager. No subscription is returned to this
// hook, so nothing is added to the collection.
void ZEKOnInit_RedDot(platform::Root& root, base::DisposableCollection&) {
    engagement::TrovRedDotSetup::RegisterAll(root.MustGetManagerOfType<engagement::RedDotManager>(),
                                             root, "enable_reddots");
}

/// Applies the server's rendering settings for this device immediately. The settings of other areas
/// aren't used.
void ZEKOnInit_RenderingPerformance(platform::Root& root, base::DisposableCollection& subs) {
    using Manager = render::RenderingPerformanceManager;
    const auto& manager = root.MustGetManagerOfType<Manager>();
    subs.Add(manager.PerformanceAsObservable<Manager::CharactersRendering>().Subscribe(
        [](const auto& characters) {
            // Without settings for this area, the budget that was set last stays in force. The
            // same holds for the environments below and for the post effects.
            if (!characters) return;
            render::MxTextureMipLimiter::sCharacterTextureMemoryBudget =
                characters->character_texture_memory_runtime();
        }));
    subs.Add(manager.PerformanceAsObservable<Manager::EnvironmentsRendering>().Subscribe(
        [](const auto& environments) {
            if (!environments) return;
            render::MxTextureMipLimiter::sSceneTextureMemoryBudget =
                environments->environment_texture_memory_runtime();
        }));
    subs.Add(manager.PerformanceAsObservable<Manager::PostEffectsRendering>().Subscribe(
        [](const auto& effects) {
            using enum render::MxPostFxFlags;
            if (!effects) return;
            // A reference to the global configuration, so each change below takes effect there
            // directly and needs no write back.
            auto& flags = render::MxRenderingConfig::Instance.postFxFlags;
            // Starts from an empty set, because the loop only adds flags. Without the reset, an
            // effect that the server has switched off would keep its bit from the previous update.
            flags = None;
            // Pairs each server switch with its flag. If only bloom and grain are on, the result
            // is Bloom | Grain. The first element names std::pair so that the type of the list can
            // be deduced; the others are converted to it.
            for (const auto& [isOn, flag] : {std::pair{effects->bloom(), Bloom},
                                             {effects->vignette(), Vignette},
                                             {effects->color_grading(), ColorGrading},
                                             {effects->depth_of_field(), DoF},
                                             {effects->lens_distortion(), LensDistortion},
                                             {effects->grain(), Grain},
                                             {effects->chromatic_aberration(), CromaticAb}}) {
                if (isOn) flags |= flag;
            }
        }));
}

void ZEKOnInit_Tags(platform::Root& root, base::DisposableCollection& subs) {
    const auto& manager = root.MustGetManagerOfType<platform::TagsManager>();
    subs.Add(ui::RootSelectors::TagsConnector.RegisterForAddAll(
        UI().Store,
        manager.TagMapAsObservable().Select([](const auto& tags) { return tags.Entities(); })));
}

/// Clears all session data that isn't owned by a manager, because the next login may be that of
/// another player.
void EndSession() {
    // Drops what waits in the operator first, before the store and the other session data are
    // cleared. UnansweredCalls::Decide hands its pending answer to this same operator.
    UIMessageOperator::Instance().DropWaiting();
    // A logout can come before the toast service has been created, so it's checked first. The
    // MultiplayerManager below is checked for the same reason.
    if (ui::ToastService::IsInitialized()) ui::ToastService::Instance().Clear();
    UI().Store.Dispatch(ui::EndSession());
    SetupConfig::Clear();
    // Kept links belong to the player who is logging out and mustn't carry over to the next one.
    engagement::LinkRoutingManager::Instance().ForgetKept();
    if (MultiplayerManager::IsInitialized()) MultiplayerManager::Instance().DropWaiting();
    DuelMultiplayerHandler::CancelWaiting();
}

void ZEKOnInit_Login(platform::Root& root, base::DisposableCollection& subs) {
    subs.Add(root.MustGetManagerOfType<platform::LoginManager>().OnLogout().Subscribe(
        [](const std::exception_ptr& error) {
            // Runs for every logout, with or without an error. It comes before the message, so the
            // message about this logout isn't among the things that are cleared.
            EndSession();
            // A null error means that there is nothing to explain to the player, so the session
            // just ends.
            if (error) ui::GameUIManager::SendUIMessage(ui::TrovZEKLoggedOut(error));
        }));
}

// The provider is stateless and shared, so the manager can keep it without depending on this hook
// or on the collection.
void ZEKOnInit_DevicePerformance(platform::Root& root, base::DisposableCollection&) {
    root.MustGetManagerOfType<platform::DevicePerformanceManager>().SetSettingsProvider(
        std::make_shared<NorvuPrefStorePerformanceSettings>());
}

/// Minimum time in seconds for which a tooltip must be visible to be reported; 0 disables the
/// reports.
double minVisibleSecondsThreshold = 3;

// Receives the dismissed tooltip from TooltipAnalytics and sends one event if it was visible long
// enough. With the initial threshold of 3, a tooltip shown for 2.9 seconds is dropped and one
// shown for exactly 3 seconds is reported.
void ReportTooltip(const std::string& screen, const std::string& tooltipId, double seconds) {
    // Looked up for each report and not captured, because the callback is installed globally and
    // can outlast the root. With no current root there is nothing to send through, so the report
    // is dropped.
    const auto root = ZEK::CurrentRoot();
    if (!root || minVisibleSecondsThreshold <= 0 || seconds < minVisibleSecondsThreshold) return;
    zek::telemetry::telemetry::client::v1::TooltipsEventData event;
    event.set_screen_i_d(screen);
    event.set_element_i_d(tooltipId);
    event.set_time_shown_seconds(seconds);
    root->MustGetManagerOfType<platform::ClientTelemetryManager>().SendEvent(event);
}

// Applies only the sections that the config contains; a missing one leaves the current values
// alone. For example, a config with just a tooltip section of 5 seconds raises the threshold from
// 3 to 5 and leaves the UIPerformanceManager switches as they are.
void ApplyTelemetryConfig(const trov::assets::client_telemetry::client::TelemetryConfig& config) {
    if (config.has_tooltip()) {
        minVisibleSecondsThreshold = config.tooltip().send_telemetry_after_secs();
    }
    if (config.has_ui_performance()) {
        UIPerformanceManager::Enabled = config.ui_performance().enabled();
        UIPerformanceManager::PerfStatsEnabled = config.ui_performance().perf_stats_enabled();
    }
}

void ZEKOnInit_TelemetryConfig(platform::Root& root, base::DisposableCollection& subs) {
    // These two callbacks are global and not part of the collection, so they stay installed when
    // the subscriptions end. They therefore capture nothing and look up what they need when
    // called. Without a ScreenManager the screen name is empty.
    ui::TooltipAnalytics::GetCurrentScreenName = [] {
        const auto* const screens = ui::ScreenManager::Instance();
        return screens ? screens->ActiveScreen() : "";
    };
    ui::TooltipAnalytics::OnTooltipDismissed = ReportTooltip;

    using trov::assets::client_telemetry::client::TelemetryConfig;
    using Configs = std::vector<std::shared_ptr<const platform::ClientConfig>>;
    // The settings are plain variables without a lock, so they're written on the main thread.
    subs.Add(root.MustGetManagerOfType<platform::ClientConfigsManager>()
                 .ClientConfigsAsObservable()
                 .ObserveOnMainThread()
                 .Subscribe([](const Configs& configs) {
                     // The projection compares the ID of each config with "telemetry", so the
                     // search needs no predicate of its own. If there is no such config, the
                     // settings in force stay unchanged.
                     const auto found = std::ranges::find(
                         configs, "telemetry", [](const auto& config) { return config->ID(); });
                     if (found == configs.end()) return;
                     // The result is null if the config can't be presented as a TelemetryConfig.
                     // It's then ignored like a missing one.
                     const auto config = (*found)->TryGetPresentable<TelemetryConfig>();
                     if (config) ApplyTelemetryConfig(*config);
                 }));
}

void ZEKOnInit_Toasts(platform::Root& root, base::DisposableCollection& subs) {
    ProduceToasts(root, subs);
}

void ZEKOnInit_UnansweredCalls(platform::Root& root, base::DisposableCollection&) {
    // SetOnUnanswered exists on the channel with an interceptor, so the root's invoker is cast to
    // that type. With another kind of invoker the cast yields null and the hook does nothing, so
    // unanswered calls don't reach Decide.
    const auto calls =
        std::dynamic_pointer_cast<platform::ChannelWithInterceptor>(root.CallInvoker());
    if (calls) calls->SetOnUnanswered(UnansweredCalls::Decide);
}

}  // namespace

// Returns a view and not a copy. The array is static, so the span stays valid after the return.
// The hooks above are local to this file, so a new one takes effect only when it's added to this
// table.
std::span<const ZEKOnInit> ZEKOnInits() {
    static constexpr ZEKOnInit hooks[] = {
        ZEKOnInit_AIProfiles,
        ZEKOnInit_AppReview,
        ZEKOnInit_Backgrounds,
        ZEKOnInit_Battlepasses,
        ZEKOnInit_BrokerageChoices,
        ZEKOnInit_Bulletin,
        ZEKOnInit_Campaign,
        ZEKOnInit_Characters,
        ZEKOnInit_ClientConfigs,
        ZEKOnInit_DevicePerformance,
        ZEKOnInit_Dropbox,
        ZEKOnInit_DuoLobby,
        ZEKOnInit_Entitlements,
        ZEKOnInit_Environments,
        ZEKOnInit_Fighting,
        ZEKOnInit_Gears,
        ZEKOnInit_HomeScreen,
        ZEKOnInit_Inventory,
        ZEKOnInit_Invites,
        ZEKOnInit_Leaderboards,
        ZEKOnInit_LevelRewards,
        ZEKOnInit_LinkRouting,
        ZEKOnInit_Login,
        ZEKOnInit_Mission,
        ZEKOnInit_Motd,
        ZEKOnInit_Objectives,
        ZEKOnInit_Ferrox,
        ZEKOnInit_PlayerProfile,
        ZEKOnInit_RedDot,
        ZEKOnInit_RenderingPerformance,
        ZEKOnInit_Tags,
        ZEKOnInit_TelemetryConfig,
        ZEKOnInit_Toasts,
        ZEKOnInit_UnansweredCalls,
    };
    return hooks;
}

}  // namespace game

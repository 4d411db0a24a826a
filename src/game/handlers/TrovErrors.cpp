/*
 * Decides what the player sees when a message or another task fails. TrovErrors registers a
 * handler per exception type with the ErrorOperator: simple cases map to a fixed title and text,
 * some choose the text by the reason in the error, and the rest run code that may open dialogs,
 * reload state or send messages. Handlers that also receive the failed message use it to find a
 * follow-up action or to send it again; it can be null. Errors that wrap others are unpacked and
 * go through ErrorOperator::Process again. Handlers for outages share one dialog, so that
 * simultaneous failures don't pile up.
 */
#include <cmath>

#include "base/Clock.h"
#include "economy/brokerage/BrokerageManager.h"
#include "economy/inventory/InventoryManager.h"
#include "economy/offers/OffersManager.h"
#include "economy/promocodes/PromoCodesManager.h"
#include "engagement/links/LinkRoutingManager.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/fight/MultiplayerHandlers.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/login/LoginStrings.h"
#include "game/operators/ErrorOperator.h"
#include "game/operators/UIMessageOperator.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersErrors.h"
#include "heroes/summoning/SummoningManager.h"
#include "missions/state/MissionManager.h"
#include "modes/invites/IInvite.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "multiplayer/assets/duo_lobbies/common/events.pb.h"
#include "platform/core/Root.h"
#include "platform/login/LoginErrors.h"
#include "platform/login/LoginManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "pursuits/battlepasses/BattlepassesManager.h"
#include "pursuits/username/TrovPlayerProfile.h"
#include "screens/battlepass/BattlePassScreen.h"
#include "screens/missions/map/LeavingMissions.h"
#include "screens/missions/map/MissionGridScreen.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/discord/DiscordExceptions.h"
#include "social/lists/ISocialListsManager.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/RefusalNotice.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "zek/assets/brokerage/common/errors.pb.h"

namespace game {
namespace {

namespace Log = engine::Log;
using ui::UIMessagePtr;
using ui::ModalUtils::Inform;

/// Returns the action that the failed message requests for after the error dialog, or an empty one.
template <class T>
ui::ModalUtils::Action Wish(const UIMessagePtr& message,
                            const std::function<void()>& (T::*wish)() const) {
    // The cast gives null for a null message as well as for one that doesn't implement T, so
    // callers can pass on whatever message they got.
    const auto context = std::dynamic_pointer_cast<const T>(message);
    return context ? (*context.*wish)() : nullptr;
}

// Platform

/// Called from within a catch block, so that the current exception can be logged.
void OnUnexpected(const std::exception&) {
    Log::Exception(std::current_exception());
    ui::ModalUtils::InformOfUnexpected();
}

/// The open dialog about a server that doesn't answer or refuses all calls. Then several calls fail
/// at the same time. One dialog is enough.
ui::ModalUtils::Question& Outage() {
    // Shared by OnFailedCall, OnMaintenance, OnOldVersion and OnFailedDiscordOperation, which
    // store their dialog here and skip a new one while it is open. The handler for failed pings
    // only checks it. The reference lets callers replace the dialog.
    static ui::ModalUtils::Question dialog;
    return dialog;
}

void OnFailedCall(const platform::RpcException& error, const UIMessagePtr& message) {
    Log::Error(std::string("RPC Exception: ") + error.what());
    // These two codes mean that no answer came, or not in time. With other codes the server did
    // reply, so the failure concerns this call alone and gets its own dialog.
    const bool isUnanswered =
        error.Code() == grpc::UNAVAILABLE || error.Code() == grpc::DEADLINE_EXCEEDED;
    const auto wish = Wish(message, &ui::IRPCErrorMessage::OnRPCError);
    // If three calls time out together, the first opens the dialog and the other two stop here. A
    // message with a follow-up action still gets a dialog, because its action would otherwise be
    // lost.
    if (isUnanswered && !wish && Outage().IsOpen()) return;
    const auto dialog = Inform(ui::ZEKErrorStrings::RpcErrorTitle,
                               isUnanswered ? ui::StoreStrings::SaveFailedDescription
                                            : ui::ZEKErrorStrings::RpcErrorDescription,
                               wish);
    // Other errors aren't stored, since they must not suppress the notice about a real outage.
    if (isUnanswered) Outage() = dialog;
}

void OnMaintenance(const platform::LoginException_Maintenance& error) {
    if (Outage().IsOpen()) return;
    // Only the title is fixed. The description comes with the error.
    Outage() = Inform(ui::RefusalStrings::MaintenanceTitle, error.LocalizedMessage);
}

void OnLocalizedError(const platform::LocalizedErrorException& error) {
    Log::Error(std::string("LocalizedErrorException: ") + error.what());
    const auto text = [](const std::string& id) { return ui::StringsBase::GetString(id, id); };
    // A missing title and an empty one both lead to the general title. The dereference below is
    // reached only if the title is present and not empty.
    const std::string title = error.LocalizedTitle.value_or("").empty()
                                  ? std::string(ui::ZEKErrorStrings::RpcErrorTitle)
                                  : text(*error.LocalizedTitle);
    // Without a link there is nothing to choose, so a plain notice is enough. With one, confirming
    // the dialog opens the link.
    if (error.CtaLink.empty()) {
        Inform(title, text(error.LocalizedMessage));
        return;
    }
    // The link is copied into the action, because the player may confirm long after the error
    // object is gone.
    ui::ModalUtils::Confirm(
        title, text(error.LocalizedMessage),
        [link = error.CtaLink] { engagement::LinkRoutingManager::Instance().ProcessURL(link); }, {},
        error.CtaLocalizedText.empty() ? "" : text(error.CtaLocalizedText));
}

void OnOldVersion(const platform::LoginException_MinVersion& error) {
    if (Outage().IsOpen()) return;
    // Stored as the outage dialog, because without an update further calls are refused for the
    // same reason and would each open another one. The store's URL is copied, as the dialog
    // outlives the error.
    Outage() = ui::ModalUtils::Confirm(
        ui::RefusalStrings::VersionTitle, ui::RefusalStrings::VersionDescription,
        [url = error.StoreURL] { engine::Device::Current().OpenUrl(url); }, {},
        LoginErrorStrings::UpdateAppButton);
}

/// Offers to buy the missing amount. After the purchase, the message is sent again.
base::Task<> OnInsufficientFunds(const economy::NonSufficientFundsException& error,
                                 UIMessagePtr message) {
    // The asset is built from a shared message, so the broker entry is copied out of the error
    // first.
    const auto broker = std::make_shared<economy::BrokerageEntryAsset::Message>();
    *broker = error.Details().broker();
    const economy::BrokerageEntryAsset missing(broker);
    // The entry holds the full price, not the gap: with a price of 100 and a balance of 30, 70 are
    // missing.
    const double needed = missing.Q() - error.Details().balance();
    Log::Information(base::CompositeFormat("NsfError: {0}, {1} of {2}/{3} are missing",
                                           std::string(error.what()), needed, missing.Type(),
                                           missing.ID()));
    // Only messages marked as INsfReplayable are sent again after the purchase. For others, and if
    // there is no message, the player has to repeat the action.
    const bool canReplay = std::dynamic_pointer_cast<const ui::INsfReplayable>(message) != nullptr;
    // The first callback holds the message itself, which keeps it alive until the player has
    // decided. The second is the message's own action for a canceled purchase, if it has one.
    co_await UIMessageOperator::Process(ui::TrovZEKMessageShowNsf(
        missing.Type(), missing.ID(), needed,
        [message, canReplay] {
            if (canReplay) UIMessageOperator::Instance().Enqueue({message});
        },
        Wish(message, &ui::INsfErrorMessage::OnNSFCancel)));
}

/// Handles several errors. If one of them is a lack of funds, only that one is handled.
base::Task<> OnErrors(const platform::MultiErrorException& error, UIMessagePtr message) {
    // This pass only searches. Other errors are swallowed here without loss, because the loop
    // further down handles them if no lack of funds turns up.
    for (const std::exception_ptr& each : error.Errors()) {
        try {
            std::rethrow_exception(each);
        } catch (const economy::NonSufficientFundsException&) {
            // Leaves at the first match: of a failed call, a lack of funds and another failed
            // call, only the second is processed.
            return ErrorOperator::Instance().Process(each, message);
        } catch (...) {
        }
    }
    // The lambda captures nothing and takes its data as parameters. A coroutine keeps its own
    // copies of parameters, whereas captures would be destroyed with the temporary lambda while
    // the coroutine is still suspended.
    return [](std::vector<std::exception_ptr> errors, UIMessagePtr message) -> base::Task<> {
        // One after the other, so the next error is processed only when the handler of the
        // previous one has finished.
        for (auto& each : errors) co_await ErrorOperator::Instance().Process(each, message);
    }(error.Errors(), std::move(message));
}

// Features

const ui::Text& GearText(const heroes::GearsEquipException& error) {
    using Error = heroes::GearsEquipException::GearsEquipError;
    // GearText and the three functions after it choose a description by the reason in the error.
    // TrovErrors passes them to Inform in place of a fixed text. They return references, so the
    // texts must outlive the call.
    switch (error.Reason) {
        case Error::REASON_CANNOT_EQUIP_DUPLICATE:
            return ui::GearStrings::EquipFailedDuplicate;
        case Error::REASON_TAG_REQUIREMENT_NOT_MET:
            return ui::GearStrings::EquipFailedTagRequirement;
        default:
            return ui::GearStrings::EquipFailedDefault;
    }
}

const ui::Text& InventoryText(const economy::InventoryFullException& error) {
    using Error = economy::InventoryFullException::InventoryFullError;
    // All reasons other than a failed mandatory delivery share the text about missing space.
    return error.Reason == Error::REASON_MUST_DELIVER_FAILED
               ? ui::InventoryStrings::InventoryFullMustDeliver
               : ui::InventoryStrings::OverflowModalNoSpaceDescription;
}

const ui::Text& CodeText(const economy::PromoCodeException& error) {
    using namespace economy::assets::promocodes::common;
    switch (error.ErrorType) {
        case ERROR_TYPE_LIMIT_REACHED:
            return ui::PromoCodeStrings::LimitReached;
        case ERROR_TYPE_ALREADY_REDEEMED:
            return ui::PromoCodeStrings::AlreadyRedeemed;
        // Also covers error types that have no case here, so a new one needs its own case to get
        // its own text.
        default:
            return ui::PromoCodeStrings::InvalidOrExpired;
    }
}

const ui::Text& LobbyText(const modes::DuoLobbyException& error) {
    using namespace multiplayer::assets::duo_lobbies::common;
    switch (error.LobbyErrorType) {
        case LOBBY_ERROR_TYPE_APP_VERSION_MISMATCH:
            return ui::MultiplayerStrings::AppVersionMismatch;
        case LOBBY_ERROR_TYPE_NOT_LOBBY_MEMBER:
            return ui::MultiplayerStrings::NotMember;
        case LOBBY_ERROR_TYPE_LOBBY_FULL:
            return ui::MultiplayerStrings::LobbyFullDescription;
        case LOBBY_ERROR_TYPE_LOBBY_NOT_FOUND:
            return ui::MultiplayerStrings::NotFoundDescription;
        // As with the codes above, unlisted types get a general text instead of none.
        default:
            return ui::MultiplayerStrings::GenericMultiplayerErrorDescription;
    }
}

void OnListRefused(const social::ListException& error) {
    using namespace ui::FriendsStrings;
    const auto root = ZEK::CurrentRoot();
    // Only a full list is announced; other refusals end here without a dialog. The root can be
    // null, and without it neither the local player nor a profile can be looked up.
    if (error.Error != social::assets::lists::common::LISTS_ERROR_TYPE_LIST_FULL || !root) return;
    // WhoId tells whose list is full. If it's the local player's own, the text says so; otherwise
    // it names the other player.
    if (error.WhoId == root->MustGetManagerOfType<platform::LoginManager>().LocalPlayerID()) {
        Inform(MaxFriendsReachedTitle, MaxFriendsReachedDescription);
        return;
    }
    const auto profile =
        root->MustGetManagerOfType<platform::PlayerProfileManager>().GetPlayer(error.WhoId);
    // The text needs the other player's name, so without a profile nothing is shown.
    if (!profile) return;
    Inform(MaxFriendListReachedTitle,
           ui::StringUtils::Format(MaxFriendListReachedDescription,
                                   pursuits::TrovPlayerProfile::Map(*profile).DisplayName));
}

void OnFailedDiscordOperation(const social::DiscordOperationFailedException& error,
                              const UIMessagePtr& message) {
    // Logged before the checks below, so that failures the player doesn't see leave a trace too.
    Log::Error(base::CompositeFormat("Discord Operation Failed: {0}, Code: {1}",
                                     std::string(error.what()),
                                     std::string(base::TextOf(error.Result.Type))));
    // Without a message, the player isn't waiting for the operation.
    const bool isOffline = error.Result.Type == social::DiscordErrorType::NetworkError;
    if (!isOffline || !message || Outage().IsOpen()) return;
    // Uses the same dialog as failed server calls, since a lost connection makes both fail at
    // once.
    Outage() = Inform(ui::ZEKErrorStrings::RpcErrorTitle, ui::StoreStrings::SaveFailedDescription);
}

void OnDiscordRateLimit(const social::DiscordRateLimitedException& error) {
    // A duration in double keeps fractions of a second, which the rounding below needs.
    const double seconds = std::chrono::duration<double>(error.RetryAfter).count();
    Log::Warning(base::CompositeFormat("Discord rate limited: {0}, retry after {1:F0}s",
                                       error.Operation, seconds));
    // Rounds up so that the player isn't told to retry too early, and shows at least 1: 12.3
    // seconds become 13, while 0.2 and 0 become 1.
    Inform(ui::ZEKErrorStrings::RateLimitedTitle,
           ui::StringUtils::Format(ui::ZEKErrorStrings::RateLimitedDescription,
                                   std::max(1, static_cast<int32_t>(std::ceil(seconds)))));
}

void OnSummonGone(const heroes::SummonNotFoundException&, const UIMessagePtr& message) {
    // If the failed message brings an action for this case, it is attached to the dialog.
    // Otherwise the dialog only informs.
    Inform(ui::SummoningStrings::SummonNotFoundTitle,
           ui::SummoningStrings::SummonNotFoundDescription,
           Wish(message, &ui::ISummonNotAvailableErrorMessage::OnSummonNotAvailableError));
}

/// Handles a claim or purchase that came too late for the season. The battle pass screen announces
/// the end of the season itself.
void OnSeasonOver(const pursuits::NoActiveBattlepassException& error) {
    Log::Warning(std::string("The season has ended: ") + error.what());
    const auto* const screens = ui::ScreenManager::Instance();
    // Without a screen manager the check fails and the notice is requested as usual.
    if (screens && screens->IsShowing<ui::BattlePassScreen>()) return;
    Inform(ui::BattlePassStrings::SeasonEndTitleText, ui::BattlePassStrings::SeasonEndDescText);
}

/// If a mission map is open, returns to it, or to the mission selection if the mission is no longer
/// active.
void ReturnToMap(const missions::MissionWithState& mission) {
    auto* const screens = ui::ScreenManager::Instance();
    // Looks at the whole stack, because the map may lie beneath other screens. If the player has
    // left it, nothing is changed.
    if (!screens || !screens->StackContains<ui::MissionGridScreen>()) return;
    screens->CloseAllOverlays();  // they show the outdated state
    // A completed mission also counts as active here and keeps its map. Only one that is neither
    // started nor complete leads back to the selection.
    if (!mission.IsStarted() && !mission.IsComplete()) {
        ui::MissionMapUtils::GoToMissionTypeSelect(mission.ID(), mission.MissionType());
    } else if (!screens->IsShowing<ui::MissionGridScreen>()) {
        // Needed only if another screen covers the map. A map that is already on top stays as it
        // is.
        screens->ClearToScreen<ui::MissionGridScreen>();
    }
}

/// Reloads the state of the mission from the server. The notice stays open long enough to be read.
base::Task<> Refresh(std::string missionId) {
    // The ID is a parameter by value, because this coroutine goes on after the exception that held
    // it may be gone.
    const auto root = ZEK::CurrentRoot();
    if (!root) co_return;
    const auto notice = ui::ModalUtils::Blocker(ui::ErrorStrings::OutOfSyncTitle,
                                                ui::ErrorStrings::OutOfSyncDescription);
    // Started before the request, so both run side by side: a reload of half a second keeps the
    // notice open for 2 seconds, one of 3 seconds for 3.
    const auto isRead = base::Delay(std::chrono::seconds(2));
    const auto refreshed =
        root->MustGetManagerOfType<missions::MissionManager>().RefreshMission(missionId);
    // Waits for the end without throwing, so the notice is closed even if the reload failed.
    co_await refreshed.Ended();
    co_await isRead;
    notice.Close();
    // Get throws the error of a failed reload. By then the notice is closed, and the map isn't
    // touched with a state that never arrived.
    ReturnToMap(*refreshed.Get());
}

base::Task<> OnMissionOutOfSync(const missions::MissionOutOfSyncException& error) {
    // Not a coroutine itself: it copies the ID into Refresh and returns that task. Without an ID
    // there is no mission to reload, so the general notice has to do.
    if (!error.MissionID.empty()) return Refresh(error.MissionID);
    ui::ModalUtils::InformOfUnexpected();
    return base::Task<>::FromResult();
}

}  // namespace

// Handlers can take the error alone or the failed message as well, and can return a task if they
// have to wait. A new exception type needs an entry here to get its own text.
void TrovErrors(ErrorOperator& errors) {
    using namespace ui;

    errors.Inform<platform::LoginException_AlreadyLinked>(
        ZEKErrorStrings::AlreadyLinkedTitle, ZEKErrorStrings::AlreadyLinkedDescription);
    // These errors occur if the server refuses to renew the session, for example when the player
    // returns to the game during maintenance.
    errors.On<platform::LoginException_Maintenance>(OnMaintenance);
    errors.On<platform::LoginException_MinVersion>(OnOldVersion);
    // Says only that a renewal failed; the cause is in Reason. Processing that instead leads to
    // the cause's own handler, for example OnMaintenance, with the same message.
    errors.On<platform::RenewalException>(
        [](const platform::RenewalException& error, const UIMessagePtr& message) {
            return ErrorOperator::Instance().Process(error.Reason, message);
        });
    errors.On<platform::RpcException>(OnFailedCall);
    errors.On<platform::LocalizedErrorException>(OnLocalizedError);
    errors.On<platform::MultiErrorException>(OnErrors);
    errors.On<economy::NonSufficientFundsException>(OnInsufficientFunds);
    // These errors aren't shown: the player already knows, or nothing has gone wrong.
    errors.On<platform::LoginException_AuthFailed>([](const auto&) {});
    errors.On<platform::LoginException_LoggedOut>(
        [](const platform::LoginException_LoggedOut& error) {
            Log::Warning(std::string("A call was dropped because the player logged out: ") +
                         error.what());
        });
    errors.On<base::CancelledError>([](const base::CancelledError& error) {
        Log::Warning(std::string("Task was canceled: ") + error.what());
    });

    errors.Inform<heroes::CharacterLockedException>(HeroStrings::ErrorLegendInMissionTitle,
                                                    HeroStrings::ErrorLegendInMissionDesc);
    errors.Inform<heroes::SameSpecialMovesEquippedException>(
        HeroStrings::ErrorSameSpecialMovesEquippedTitle,
        HeroStrings::ErrorSameSpecialMovesEquippedDesc);
    errors.Inform<heroes::SpecialMoveIsLockedException>(HeroStrings::ErrorSpecialMoveLockedTitle,
                                                        HeroStrings::ErrorSpecialMoveLockedDesc);
    errors.Inform<heroes::CharacterKillswitchedException>(
        HeroStrings::ErrorCharacterKillswitchedTitle, HeroStrings::ErrorCharacterKillswitchedDesc);
    errors.Inform<heroes::DuplicateCharacterNameException>(HeroStrings::ErrorDuplicateLegendTitle,
                                                           HeroStrings::ErrorDuplicateLegendDesc);
    errors.Inform<heroes::GearsRunesFullException>(
        InventoryStrings::OverflowModalTitle, InventoryStrings::OverflowModalNoSpaceDescription);
    // GearText is passed as a function, so the description is chosen for each error, while the
    // title stays the same.
    errors.Inform<heroes::GearsEquipException>(GearStrings::EquipFailedTitle, GearText);
    errors.On<heroes::SummonNotFoundException>(OnSummonGone);

    errors.Inform<economy::InventoryFullException>(InventoryStrings::OverflowModalTitle,
                                                   InventoryText);
    errors.Inform<economy::PromoCodeException>(PromoCodeStrings::RedeemFailedTitle, CodeText);
    errors.Inform<economy::OfferSoldOutException>(StoreStrings::PurchaseFailedTitle,
                                                  StoreStrings::OfferNoLongerAvailable);

    errors.On<social::ListException>(OnListRefused);
    errors.Inform<social::DiscordAccountAlreadyLinkedException>(
        FriendsStrings::AccountLinkingFailedTitle, FriendsStrings::AccountLinkingFailedDescription);
    errors.On<social::DiscordOperationFailedException>(OnFailedDiscordOperation);
    errors.On<social::DiscordRateLimitedException>(OnDiscordRateLimit);

    errors.On<pursuits::NoActiveBattlepassException>(OnSeasonOver);

    errors.Inform<modes::DuoLobbyException>(MultiplayerStrings::MultiplayerErrorTitle, LobbyText);
    // During an outage the open dialog already explains the failed measurement. This notice isn't
    // stored as the outage dialog, so it doesn't hold back a later one.
    errors.On<MultiplayerPingException>([](const auto&) {
        if (Outage().IsOpen()) return;
        Inform(MultiplayerStrings::MultiplayerErrorTitle,
               MultiplayerStrings::ConnectionMeasureFailed);
    });
    errors.Inform<modes::InviteExpiredException>(MultiplayerStrings::DuelInviteExpiredTitle,
                                                 MultiplayerStrings::DuelInviteExpiredDescription);
    errors.On<missions::MissionOutOfSyncException>(OnMissionOutOfSync);

    // The base class serves as the fallback: what arrives here is logged and shown as unexpected.
    // It is registered after all the more specific types.
    errors.On<std::exception>(OnUnexpected);
}

}  // namespace game

/*
 * Answers questions about the player's social standing from the managers registered with
 * GameUIManager, and starts the linking or unlinking of a Discord account. The queries look up
 * their manager on each call and fall back to a neutral answer when there is none. Link and unlink
 * requests go out as UI messages, while the name of the linked account is read from the account
 * observable.
 */
#include "ui/modals/SocialHelpers.h"

#include "platform/notifications/PlayerProfileManager.h"
#include "pursuits/username/TrovPlayerProfile.h"
#include "social/discord/DiscordManager.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SettingsStrings.h"
#include "ui/modals/ModalUtils.h"

namespace ui::SocialHelpers {

bool IsSocialAgeRestricted() {
    // A missing lists manager counts as not restricted.
    const auto* const lists = GameUIManager::ManagerOfType<social::ISocialListsManager>();
    return lists && lists->IsAgeRestricted();
}

std::optional<social::MemberActions> GetActions(const social::MemberPtr& member,
                                                const std::string& playerId) {
    const auto* const discord = GameUIManager::ManagerOfType<social::DiscordManager>();
    if (!discord || (!member && playerId.empty())) return std::nullopt;
    return member ? discord->GetActions(member) : discord->GetActions(playerId);
}

std::string NameOf(const std::string& playerId) {
    const auto* const profiles = GameUIManager::ManagerOfType<platform::PlayerProfileManager>();
    // A missing manager and an unknown profile both end in the same fallback name.
    const auto profile = profiles ? profiles->GetPlayer(playerId) : nullptr;
    return profile ? pursuits::TrovPlayerProfile::Map(*profile).DisplayName
                   : std::string(CommonStrings::Player);
}

void AttemptDiscordLink() {
    GameUIManager::SendUIMessage(TrovDiscordAccountLinkMessage(DiscordAccountLinkOp::Link));
}

void AttemptDiscordUnlink() {
    // The message is sent from the callback given to Confirm, so calling this function doesn't
    // unlink anything by itself.
    ModalUtils::Confirm(SettingsStrings::DiscordUnlinkConfirmTitle,
                        SettingsStrings::DiscordUnlinkConfirmDescription, [] {
                            GameUIManager::SendUIMessage(
                                TrovDiscordAccountLinkMessage(DiscordAccountLinkOp::Unlink));
                        });
}

base::Subscription SubscribeToDiscordAccountLinkage(
    std::function<void(const std::string& name)> onLinked) {
    const auto* const discord = GameUIManager::ManagerOfType<social::DiscordManager>();
    // With the empty subscription onLinked is never called, not even with an empty name.
    if (!discord) return {};
    return discord->LocalAccountObservable().ObserveOnMainThread().Subscribe(
        [onLinked = std::move(onLinked)](const social::DiscordUserPtr& account) {
            // A null account and an account of any type but FullAccount both count as not linked.
            const bool isLinked = account && account->ExternalAccountType() ==
                                                 social::ExternalAccountType::FullAccount;
            onLinked(isLinked ? account->ExternalName() : "");
        });
}

}  // namespace ui::SocialHelpers

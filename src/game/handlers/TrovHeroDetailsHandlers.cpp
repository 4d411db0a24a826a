/*
 * Shows heroes on the front-end stage and plays the event that fits the current screen. Details
 * messages go to one long-lived object that remembers its last request, so it can skip repeated
 * ones and recognize a load that has been overtaken. Preview messages are handled by a function
 * without such a memory. Both take the model's address from the hero's cosmetic and then either
 * stage the hero or only change the pose of the one already there.
 */
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/frontstage/FrontEndCharacterController.h"
#include "game/frontstage/FrontEndDirector.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "game/scenes/HomeStage.h"
#include "heroes/roster/CharactersManager.h"
#include "platform/core/Root.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "ui/core/messages/HeroMessages.h"

namespace game {
namespace {

using engine::Log::Error;
using ui::TrovHeroDetailsMessage, ui::TrovHeroPreviewMessage;

// Looked up on each call instead of being stored, because the handlers are registered once but
// should reach the manager of the current root.
const heroes::CharactersManager& Roster() {
    return ZEK::Instance().Root()->MustGetManagerOfType<heroes::CharactersManager>();
}

// Needs only a template and a cosmetic, not a hero the player owns. The result may be null, so
// callers check it.
heroes::ICharacterPtr CreateProxy(const std::string& templateId, const std::string& cosmeticId) {
    return Roster().CreateCharacterProxy(templateId, cosmeticId, {1, 0, 0});
}

FrontEndDirectorConfigs::Character ModelOf(const heroes::ICharacter& hero) {
    const auto cosmetic = hero.Cosmetic();
    // A hero without a cosmetic yields an empty address, which `Show` takes as a sign to clear the
    // stage.
    if (!cosmetic) return {};
    return {cosmetic->f_e_object_template().object_template(), cosmetic->pose()};
}

// Without options there is neither a completion callback nor a check whether the request is still
// wanted. `LoadModel` and the preview use it that way.
void Stage(const std::string& eventId, const heroes::ICharacter& hero,
           const FrontEndDirectorConfigs::Options& options = {}) {
    FrontEndDirectorConfigs::ApplyDirectorConfig(eventId, {ModelOf(hero)}, options);
}

/// Shows the hero of a details screen on the stage. If the hero is already there, only the pose
/// changes; otherwise he replaces the current one.
class HeroDetails : public std::enable_shared_from_this<HeroDetails> {
public:
    // The pages of the details screen go through `Show`, which reuses a hero who is already on the
    // stage. `OnHeroSet` and the gacha reveals stage the hero anew through `LoadModel`.
    void OnMessage(const TrovHeroDetailsMessage& message) {
        using enum TrovHeroDetailsMessage::HeroDetailsType;
        switch (message.Type) {
            case OnHeroSet:
                return LoadModel(message, "idle");
            case OnSkinSet:
                return LoadSkinModel(message);
            case OnHome:
                // The home screen selects its own hero. Cancel one that is still loading for
                // another screen.
                _last = {};
                return ChangeState(message, "idle");
            case OnOverviewSet:
                return Show(message, "inspect", message.OnHeroModelReady);
            case OnOverview:
                return Show(message, "inspect");
            case OnGear:
                return Show(message, "inspect_gear");
            case OnSkins:
                return Show(message, "inspect_skins", message.OnHeroPoseReady);
            case OnBio:
                return Show(message, "inspect_bio", message.OnHeroPoseReady);
            case OnFullBodyInspect:
                return Show(message, "inspect_full_body");
            case OnEnterUpgradeScreen:
                return Show(message, "inspect_upgrade_idle");
            case OnUpgrade:
                // Two upgrades in a row produce equal requests. Without the restart, `Show` would
                // skip the second one and its animation wouldn't play.
                return Show(message, "inspect_upgrade", {}, true);
            case OnUpgradeAndLevelUp:
                return Show(message, "inspect_level_up", {}, true);
            case OnGachaReveal:
                return LoadModel(message, "gacha_reveal");
            case OnGachaRevealLegendary:
                return LoadModel(message, "gacha_reveal_legendary");
            case OnHide:
            case OnAbilitiesPageSet:
                return Clear();
        }
    }

private:
    // Describes what the stage should show. Both parts count in the comparison, so the same hero
    // with "inspect" and with "inspect_gear" makes two different requests.
    struct Request {
        std::string Address, EventId;
        bool operator==(const Request&) const = default;
    };

    void Clear() {
        // Emptying the stage isn't enough. A hero still being loaded must also fail his
        // confirmation, or he would appear afterwards.
        FrontEndDirector::UnstageCharacters();
        _last = {};
    }

    // Returns one of the player's heroes, or a proxy created from the template.
    static heroes::ICharacterPtr ResolveCharacter(const TrovHeroDetailsMessage& message) {
        // The player's own hero takes precedence over the template. An id that isn't in the roster
        // falls through to the template, and without one the result is null.
        if (!message.HeroId.empty()) {
            if (auto own = Roster().TryGetCharacter(message.HeroId)) return own;
        }
        return message.TemplateID.empty() ? nullptr
                                          : CreateProxy(message.TemplateID, message.CosmeticId);
    }

    static void LoadModel(const TrovHeroDetailsMessage& message, const std::string& eventId) {
        const auto hero = ResolveCharacter(message);
        if (hero) return Stage(eventId, *hero);
        Error("LoadHeroDetailsFE3DModel: failed to create character configuration. Aborting...");
    }

    void LoadSkinModel(const TrovHeroDetailsMessage& message) {
        if (message.TemplateID.empty()) {
            return Error(
                "Home - templateID is null or empty. Aborting LoadHeroDetailsSkinModel()...");
        }
        // Uses a proxy even if the message names one of the player's heroes, because that hero
        // would come with his own cosmetic instead of the one to be shown.
        const auto hero = CreateProxy(message.TemplateID, message.CosmeticId);
        if (hero) Show(*hero, message, "inspect_skins", {}, false);
    }

    void Show(const TrovHeroDetailsMessage& message, const std::string& eventId,
              const std::function<void()>& completion = {}, bool restart = false) {
        // A message without a hero refers to the one on the stage.
        if (message.HeroId.empty() && message.TemplateID.empty()) {
            const auto* const staged = FrontEndDirector::TryGetFirstCharacter();
            // Changes the request only if it describes the hero on the stage. Suppose A is staged
            // while B is loading, so `_last` is B with "inspect". A message for "inspect_gear"
            // then changes A's pose, but `_last` must stay as it is, or B would fail his
            // confirmation.
            if (staged && staged->Name() == _last.Address) _last.EventId = eventId;
            return ChangeState(message, eventId, restart);
        }
        if (const auto hero = ResolveCharacter(message)) {
            return Show(*hero, message, eventId, completion, restart);
        }
        Error("LoadHeroDetailsOverviewModel: no character for heroID '" + message.HeroId +
              "' / templateId '" + message.TemplateID + "'. Aborting...");
    }

    void Show(const heroes::ICharacter& hero, const TrovHeroDetailsMessage& message,
              const std::string& eventId, const std::function<void()>& completion, bool restart) {
        const Request request{ModelOf(hero).Address, eventId};
        if (request.Address.empty()) return Clear();  // the hero has no model
        const auto* const staged = FrontEndDirector::TryGetFirstCharacter();
        // While a hero is being created, an earlier request would replace the pose afterwards.
        if (staged && staged->IsModelLoaded() && staged->Name() == request.Address) {
            // With "inspect" as the last request, another "inspect" for the same hero changes
            // nothing, while "inspect_gear" switches the pose.
            if (_last != request || restart) ChangeState(message, eventId, restart);
            // Assigned after the comparison, which needs the previous value. This also makes a
            // pending load of another hero fail its confirmation.
            _last = request;
            // The model is already there, so the callback runs before this function returns. In
            // the other case it runs once loading has ended.
            if (completion) completion();
            return;
        }
        // Has to be set before `Stage`, because the confirmation compares against it and could be
        // asked for during that call.
        _last = request;
        // The callbacks outlive this call, so they hold copies and a shared pointer to this
        // object. If the player moves from A to B while A is loading, `_last` names B and the
        // confirmation for A returns false.
        Stage(eventId, hero,
              {.Completion =
                   [completion](bool) {
                       if (completion) completion();
                   },
               .ConfirmStageCharacter = [self = shared_from_this(),
                                         request] { return self->_last == request; },
               .OnModelLoadRequestId = message.OnHeroModelLoadId,
               .SkipToEnd = true});
    }

    static void ChangeState(const TrovHeroDetailsMessage& message, const std::string& eventId,
                            bool restart = false) {
        // An empty stage isn't an error here, there is just nothing to pose.
        if (auto* const staged = FrontEndDirector::TryGetFirstCharacter()) {
            FrontEndDirectorConfigs::ApplyCharacterConfig(eventId, *staged, restart,
                                                          message.SkipToEnd);
        }
    }

    // The last request made through `Show`, whether it is already on the stage or still loading.
    // The empty value matches no request for a model, since `Show` returns early without an
    // address.
    Request _last;
};

void OnHeroPreviewMessage(const TrovHeroPreviewMessage& message) {
    using enum TrovHeroPreviewMessage::HeroPreviewType;
    // The message arrives late if the player goes straight home, which has its own hero by then.
    if (message.Type == OnHeroPreviewHide && HomeStage::IsCurrent()) return;
    if (message.Type == OnHeroPreviewHide || message.Type == OnSpecialsPageSet) {
        return FrontEndDirector::UnstageCharacters();
    }
    if (message.TemplateID.empty()) {
        return Error("LoadHeroFrontEnd3DModel: 'templateId' is unspecified.");
    }
    const auto hero = CreateProxy(message.TemplateID, message.CosmeticId);
    if (!hero) {
        return Error("LoadHeroFrontEnd3DModel: failed to create character configuration.");
    }
    const std::string eventId = message.Type == OnCostumesPageSet ? "inspect_skins" : "inspect";
    // Only an overview message that finds a hero on the stage continues below. In the other cases
    // the event can be played together with the staging.
    if (message.Type != OnOverviewPageSet || !FrontEndDirector::TryGetFirstCharacter()) {
        return Stage(eventId, *hero);
    }
    // Replace the hero on the stage first, and then play the event.
    FrontEndDirector::LoadAndStageCharacter(
        {.Address = ModelOf(*hero).Address,
         .LocatorIndex = 0,
         .OnCharacterInitialized = [eventId](FrontEndCharacterController* staged) {
             // Runs when the new hero has been created, possibly after this function has returned,
             // so the event id is captured by value. Null means there is no one to pose.
             if (!staged) return;
             FrontEndDirectorConfigs::ApplyCharacterConfig(eventId, *staged, false, false);
         }});
}

}  // namespace

void TrovHeroDetailsHandlers(Operator& registry) {
    // Created once and owned by the registered lambda, so the last request survives from one
    // message to the next. `shared_from_this` also requires that a shared pointer owns the object.
    registry.On<TrovHeroDetailsMessage>(
        [details = std::make_shared<HeroDetails>()](const TrovHeroDetailsMessage& message) {
            details->OnMessage(message);
        });
    registry.On<TrovHeroPreviewMessage>(OnHeroPreviewMessage);
}

}  // namespace game

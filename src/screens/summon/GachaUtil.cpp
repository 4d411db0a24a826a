/*
 * Turns the outcome of a summon into the pages that reveal it, and helps the summon screens look
 * up heroes, read the running summons and move between screens. For each pulled hero, the
 * conversion takes the player's own copy or a proxy, then attaches the special moves gathered from
 * the summons that haven't ended. Managers are fetched anew on each call and nothing is cached
 * here, so a missing manager leads to a null hero or fewer moves rather than a crash. Leaving the
 * results can first pass through the overflow modal, whose closing then continues the way to the
 * stage.
 */
#include "screens/summon/GachaUtil.h"

#include <algorithm>

#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/drops/WeightedPickManager.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "heroes/roster/CharactersManager.h"
#include "heroes/summoning/SummonUtils.h"
#include "screens/herodetails/HeroInfoDataBuilder.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/tween/MarbolenTween.h"
#include "ui/modals/InventoryFullModal.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace ui::GachaUtil {

namespace {

using trov::assets::trovpresentables::client::GearTemplatePresentable;
using zek::assets::presentables::common::TryGetPresentable;

/// Preference with which developers replace all received heroes by one template.
constexpr const char* Override = "Summon.Override";

// Returns null rather than an empty list, because the conversion below tests the pointer to decide
// whether to fall back from moves to tokens.
template <class Entries>
economy::BrokerageListPtr ListOf(const Entries& entries) {
    if (entries.empty()) return nullptr;
    return std::make_shared<economy::SimpleBrokerageList>(
        std::vector<economy::BrokerageEntryPtr>(entries.begin(), entries.end()));
}

// Besides the two broker types, an entry of type "ger" counts if its id starts with "move":
// "move_a" would pass, "ring_a" wouldn't.
bool IsSpecialMove(const economy::BrokerageEntryAsset::Message& entry) {
    return entry.type() == heroes::CharactersManager::SpecialMoveBrokerType ||
           entry.type() == heroes::CharactersManager::SpecialMoveAddLevelBrokerType ||
           (entry.type() == "ger" && entry.i_d().starts_with("move"));
}

}  // namespace

heroes::ICharacterPtr CreateProxy(const std::string& templateId) {
    const auto* const roster = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    if (!roster) return nullptr;
    try {
        return roster->CreateCharacterProxy(templateId, "", {1, 0, 0});
    } catch (const std::exception&) {
        // A creation that throws ends here as a log entry and null, so one bad template can't
        // abort a caller that loops over many heroes.
        engine::Log::Exception(std::current_exception(), "Showing the hero " + templateId);
        return nullptr;
    }
}

heroes::ICharacterPtr FindHero(const std::string& templateId) {
    const auto* const roster = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    if (!roster) return nullptr;
    // The owned heroes are searched first, since a proxy would show level 1 instead of the
    // player's progress. The first match wins.
    for (const auto& hero : roster->Characters()) {
        if (hero->TemplateID() == templateId) return hero;
    }
    return CreateProxy(templateId);
}

GachaOpenDataPtr ExchangeResultToGachaOpenData(const economy::ExchangeResultPtr& result) {
    const auto root = GameUIManager::Instance().Store.State()->ZEKRoot.lock();
    if (!root) return nullptr;
    // Replaces only the hero. The duplicate, surge and currency details below still come from the
    // real pull.
    const std::string instead = engine::Preferences::GetString(Override);
    const auto moves = GetAvailableSpecialMoveIdsForSummons();
    const auto data = std::make_shared<GachaOpenData>();
    for (const auto& pull : heroes::SummonUtils::ExtractCharacterPulls(*root, result)) {
        const auto hero = FindHero(instead.empty() ? pull.CharacterTemplateID() : instead);
        if (!hero) {
            // A hero that can't be shown gets no page, but the flag records that the pages are
            // fewer than the pulls.
            data->HasHiddenHeroes = true;
            continue;
        }
        GachaHeroData shown(hero);
        shown.IsDupe = pull.IsDupe;
        shown.IsOverSurgeUpgrade = pull.HasOverTypeChanged();
        shown.OverSurgeOldLevel = pull.OldOverSurge;
        shown.OverSurgeNewLevel = pull.NewOverSurge;
        shown.SpecialMoveOrToken = ListOf(pull.AssignedSpecialMoves);
        // Tokens are a fallback: they are shown only if the pull assigned no special move.
        if (!shown.SpecialMoveOrToken) shown.SpecialMoveOrToken = ListOf(pull.SpecialMoveTokens);
        shown.DupeCurrency = ListOf(pull.DupeCurrencies);
        data->GachaOpenPages.push_back({std::move(shown), moves});
    }
    return data;
}

// Moves come from two places, the gear that a summon presents and the secondary entries of its
// weighted pick. The set merges those that several summons share.
std::set<std::string> GetAvailableSpecialMoveIdsForSummons() {
    std::set<std::string> ids;
    const auto* const summoning = GameUIManager::ManagerOfType<heroes::SummoningManager>();
    const auto* const picks = GameUIManager::ManagerOfType<economy::WeightedPickManager>();
    if (!summoning) return ids;
    for (const auto& summon : summoning->Summons()) {
        if (HasEnded(*summon)) continue;
        const auto gear = TryGetPresentable<GearTemplatePresentable>(summon->Data->presentables());
        if (gear) ids.insert(gear->gear_template_id());
        // Without the pick manager, the presented gear still counts; only the secondaries are
        // skipped.
        const auto pick = picks ? picks->PickMap().Find(summon->Data->classify_i_d()) : nullptr;
        if (!pick) continue;
        for (const auto& entry : pick->secondaries()) {
            if (IsSpecialMove(entry)) ids.insert(entry.i_d());
        }
    }
    return ids;
}

void ShowHeroInfo(const std::string& templateId, const std::set<std::string>& specialMoveIds,
                  const std::vector<std::string>& exclusiveSpecialMoveIds) {
    const auto hero = FindHero(templateId);
    if (!hero) return;
    HeroInfoScreen::Open(HeroInfoDataBuilder::BuildPreview(
        hero, specialMoveIds, {exclusiveSpecialMoveIds.begin(), exclusiveSpecialMoveIds.end()}));
}

void GoToSummons() {
    ScreenManager::Instance()->EnsureScreen("GachaScreen", std::make_shared<GachaScreenData>());
}

void DumpLedgerEntries(const economy::ExchangeResult& result) {
    const auto gives = result.Gives();
    for (const auto& line : gives->TransactionEntries()) {
        // ShortDebugString puts a whole message on one line, so each entry stays one log line.
        engine::Log::Information("[Gacha] " + line->Line().ShortDebugString());
    }
}

// When this returns false, `onClose` is never called and the caller has to carry on itself, as
// SummonAgain does.
bool TryShowOverflowModal(const GachaOpenData& heroes, std::function<void()> onClose) {
    if (heroes.OverflowRewards.empty()) return false;
    const auto data = std::make_shared<InventoryFullModalData>(
        InventoryOverflowType::OverflowWithWarning, heroes.OverflowRewards);
    data->OnModalClosed = std::move(onClose);
    ScreenManager::Instance()->ShowOverlay<InventoryFullModal>(data);
    return true;
}

void SummonAgain(ScreenBase& results, const GachaOpenData& heroes, float delay) {
    // Runs either at once or when the overflow modal closes. By then the results may be gone,
    // hence WhileAlive around the captured reference.
    const auto leave = WhileAlive(results, [&results, delay] {
        const auto scrim = std::make_shared<toolkit::Element>();
        scrim->AddClass("layer");
        scrim->AddClass("summon__scrim");
        results.Add(scrim);
        // The fade takes 0.35 seconds after the delay, so with a delay of 0.2 the scrim is opaque
        // at 0.55. The change of screen is requested right away, not at the end of the fade.
        MarbolenTween::FadeFromTo(*scrim, 0, 1, 0.35f, engine::Ease::OutCirc, delay);
        ScreenManager::Instance()->ClearToScreen("GachaSummonsScreen");
    });
    if (!TryShowOverflowModal(heroes, leave)) leave();
}

bool HasEnded(const heroes::SummonWithState& summon) {
    // A summon without an end date never ends, and one whose end is exactly now is still running.
    return summon.EndDate && *summon.EndDate < AvailabilityWindow::ServerNow();
}

}  // namespace ui::GachaUtil

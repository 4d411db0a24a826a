/*
 * Sends gear changes to the service client and computes what screens show about gears. The equip,
 * unequip and XP calls fill a request and await the client, and they don't change the manager's
 * own gears here. The previews build on one another: PreviewFeedGear turns food into XP,
 * PreviewNewLevel adds the buffs, and EvaluateNewLevelXP beneath them yields the level and the
 * stats. The template lookups read the configuration, and the last two methods answer brokerage
 * questions about how a gear is shown and which quantity its state gives.
 */
#include <algorithm>
#include <numeric>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/DebugBrokerageManager.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/gears/GearsTemplateSourceProvider.h"
#include "heroes/gears/GearsUtils.h"
#include "platform/assets/Curves.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"
#include "trov/services/gears/game/v1/gears.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace heroes {

using namespace trov::services::gears::game::v1;
using economy::ExchangeResult;
using economy::ExchangeResultPtr;
using zek::assets::brokerage::common::NewBrokerageEntry;
namespace TrovInventory = economy::TrovInventory;

// Checks the gear, the socket and the tag locally, so a mismatch throws before the client is
// called. The strings are taken by value because a coroutine keeps its own copies of such
// parameters, which stay valid across the await.
base::Task<> GearsManager::EquipGear(std::string gearId, std::string equipId, std::string socketId,
                                     bool payBindCost) {
    const GearPtr gear = TryGetGear(gearId);
    if (!gear) throw base::Exception("Gear not found: " + gearId);
    const auto socket = std::ranges::find(_config.Sockets, socketId, &Socket::i_d);
    if (socket == _config.Sockets.end()) {
        throw base::Exception("Trying to equip gear into an invalid socket id: " + socketId);
    }
    const std::string& tag = (*socket)->tag();
    // The tags must be equal: a gear whose template has the tag "m" fits a socket tagged "m" but
    // not one tagged "r".
    if (tag != gear->Now()->Template->socket_tag()) {
        throw base::Exception("Trying to equip gear into an invalid socket tag: " + tag);
    }
    // A locked socket skips the duplicate check. The exception carries a reason code, so a caller
    // can tell this refusal from the plain exceptions above.
    if (!(*socket)->locked() && IsWornBeside(*gear, equipId, **socket)) {
        throw GearsEquipException(
            "Trying to equip duplicate special moves into equipper " + equipId +
                " with socket tag " + tag,
            GearsEquipException::GearsEquipError::REASON_CANNOT_EQUIP_DUPLICATE);
    }
    // The ids are moved only from here on, because the checks and their messages above still read
    // them.
    EquipGearRequest request;
    request.set_gear_i_d(std::move(gearId));
    request.set_equip_i_d(std::move(equipId));
    request.set_socket_i_d(std::move(socketId));
    request.set_pay_bind_cost(payBindCost);
    co_await _client.EquipGear(std::move(request));
}

/// Returns true if the hero wears another gear of the same template in the other socket with the
/// same tag.
bool GearsManager::IsWornBeside(const GearWithState& gear, const std::string& equipId,
                                const Socket& socket) const {
    // Takes the first other socket with the same tag, so at most one other socket is compared.
    const auto twin = std::ranges::find_if(_config.Sockets, [&socket](const auto& other) {
        return other->tag() == socket.tag() && other->i_d() != socket.i_d();
    });
    if (twin == _config.Sockets.end()) return false;
    const EquipInfo place{equipId, (*twin)->i_d()};
    // The gear itself doesn't count, so it can move over from the twin socket. If it sits in the
    // twin socket alone, the result is false; if a second gear of its template sits there, the
    // result is true.
    return std::ranges::any_of(_gears, [&](const auto& entry) {
        const auto other = entry.second->Now();
        return other->Equip == place && entry.first != gear.ID() &&
               other->TemplateID == gear.Now()->TemplateID;
    });
}

// Needs no wearer or socket and checks nothing locally, so an unknown gear id is passed on to the
// client.
base::Task<> GearsManager::UnequipGear(std::string gearId) {
    UnequipGearRequest request;
    request.set_gear_i_d(std::move(gearId));
    co_await _client.UnequipGear(std::move(request));
}

base::Task<ExchangeResultPtr> GearsManager::UseXPItems(std::string gearId,
                                                       std::vector<UseXPItem> xpItems,
                                                       int32_t expectedLevel, int32_t expectedXP) {
    UseXPItemsRequest request;
    request.set_gear_i_d(std::move(gearId));
    // Fills in the items together with the level and XP that the caller expects. This has to
    // happen before the request is moved into the call.
    TrovInventory::SetXPItems(request, xpItems, expectedLevel, expectedXP);
    const auto result = co_await _client.UseXPItems(std::move(request));
    co_return std::make_shared<const ExchangeResult>(result);
}

// Returns null if no debug manager is registered. Otherwise one entry with quantity 1 is
// requested, and the template's id serves as the entry's id.
base::Task<ExchangeResultPtr> GearsManager::Debug_CreateGear(std::string templateId) {
    auto* const debug = Root().GetManagerOfType<economy::DebugBrokerageManager>();
    if (!debug) co_return nullptr;
    co_return co_await debug->DEBUG_GiveMeItems({NewBrokerageEntry(GearBrokerType, templateId, 1)});
}

base::Task<ExchangeResultPtr> GearsManager::Debug_AddXP(GearPtr gear, int32_t xp) {
    auto* const debug = Root().GetManagerOfType<economy::DebugBrokerageManager>();
    if (!debug) co_return nullptr;
    // The entry carries only the socket tag and the amount, so the gear that is to get the XP has
    // to be named in the context.
    google::protobuf::Struct context;
    (*context.mutable_fields())[BrokerContextGearID].set_string_value(gear->ID());
    co_return co_await debug->DEBUG_GiveMeItems(
        {NewBrokerageEntry(GearXPBrokerType, gear->Now()->Template->socket_tag(), xp)},
        std::move(context));
}

int32_t GearsManager::CalculateXPFromItems(const std::vector<UseXPItem>& xpItems) const {
    return TrovInventory::CalculateXPFromItems(xpItems, _xpPriceItems.Value());
}

// Picks the items that bring the gear up to its level cap. The list is empty if the gear is
// unknown or not ready, if its level profile has no id, or if no XP is missing.
std::vector<GearsManager::UseXPItem> GearsManager::CalculateAutoLevelXPItems(
    const std::string& gearId) const {
    const GearPtr gear = TryGetGear(gearId);
    if (!gear) return {};
    const auto now = gear->Now();
    const LevelProfile& profile = *now->LevelProfile;
    if (!now->IsReady || profile.i_d().empty()) return {};
    // Starts from the XP already gained within the current level, so only the remainder up to the
    // cap is requested.
    const auto missing = TrovInventory::CalculateXPToLevelCap(
        profile.level_curve(), now->LevelXP.Level, now->LevelXP.XP, profile.max_level());
    if (!missing || *missing <= 0) return {};
    return TrovInventory::CalculateAutoXPItems(
        Root().MustGetManagerOfType<economy::InventoryManager>(), *missing, _xpPriceItems.Value(),
        GearsUtils::GetXPItemPrefix(*gear));
}

// Works out the level, XP and stats after a gain of XP, without changing the gear. The result is
// empty if the gear has no id or isn't ready, or if the level or any stat can't be calculated.
std::optional<PreviewGearResult> GearsManager::EvaluateNewLevelXP(const GearWithState& gear,
                                                                  int32_t xp) const {
    const auto now = gear.Now();
    if (gear.ID().empty() || !now->IsReady) return std::nullopt;
    const LevelProfile& profile = *now->LevelProfile;
    const auto next = TrovInventory::CalculateNewLevelXP(profile.level_curve(), now->LevelXP.Level,
                                                         now->LevelXP.XP, xp, profile.max_level());
    if (!next) return std::nullopt;
    PreviewGearResult result{next->Level, next->XP, next->LevelXP, {}, {}};
    // The new stats follow the order of StatIDs, so both lists can be read by the same index. One
    // unknown stat discards the whole result, as a gap would shift the stats after it.
    for (const std::string& id : now->StatIDs) {
        const auto stat = _config.Stats.Find(id);
        const auto total =
            stat ? Evaluate(stat->level_curve(), base::FP(next->Level)) : std::nullopt;
        if (!total) return std::nullopt;
        result.NewStats.push_back(total->ToFloat());
    }
    return result;
}

// Extends the evaluation with the buffs at the new level. An empty evaluation is passed on as
// empty, but a failure to resolve buffs is thrown.
std::optional<PreviewGearResult> GearsManager::PreviewNewLevel(const GearWithState& gear,
                                                               int32_t xp) const {
    auto result = EvaluateNewLevelXP(gear, xp);
    if (!result) return std::nullopt;
    const auto now = gear.Now();
    // The same buff templates are resolved against two contexts that differ in the gear's level.
    // Both levels must be applied before the resolution, because the source provider reports an
    // error without them.
    platform::BuffTemplateResolutionContext present, proposed;
    GearsTemplateSourceProvider::ApplyGearLevelToContext(present, now->LevelXP.Level);
    GearsTemplateSourceProvider::ApplyGearLevelToContext(proposed, result->NewLevel);
    auto [buffs, error] = Root()
                              .MustGetManagerOfType<platform::BuffsManager>()
                              .ResolvePreviewBuffTemplateContainerToBuffInstanceContainer(
                                  present, proposed, *now->BuffTemplates);
    if (error) std::rethrow_exception(error);
    // The buffs move into a shared container first, since the presentations are given the
    // container along with its buffs.
    const auto container = std::make_shared<const decltype(buffs)>(std::move(buffs));
    result->NewBuffPresentables = platform::BuffPresentations(container, container->buffs());
    return result;
}

// Previews feeding gears of the same template to this one. Unlike PreviewNewLevel, it throws when
// no result can be calculated. An empty list of food is accepted and previews a gain of 0 XP.
PreviewGearResult GearsManager::PreviewFeedGear(const GearWithState& gear,
                                                const Gears& foodGears) const {
    const auto now = gear.Now();
    if (now->LevelProfile->special_move_cost() == 0) {
        throw base::InvalidOperationError("Gear cannot be fed");
    }
    int64_t xp = 0;
    for (const GearPtr& food : foodGears) {
        if (food->Now()->TemplateID != now->TemplateID) {
            throw base::InvalidOperationError(
                "Food gear by the same template as the gear to be fed");
        }
        // Each food gear is worth its level in XP, and its own progress within that level is
        // ignored. Three gears at levels 1, 1 and 3 give 5 XP.
        xp += food->Now()->LevelXP.Level;
    }
    if (gear.ID().empty()) throw base::InvalidOperationError("Invalid gear");
    auto result = PreviewNewLevel(gear, economy::WholeQuantity(static_cast<double>(xp)));
    if (!result) {
        throw base::InvalidOperationError("Failed to calculate new xp after feeding");
    }
    return *std::move(result);
}

// Lists the ownable templates that a wearer with these tags can equip in such a socket.
std::vector<GearsManager::TemplatePtr> GearsManager::GetGearTemplatesByTagRequirement(
    const std::string& socketTag, const std::vector<std::string>& equipperTags) const {
    std::vector<TemplatePtr> fitting;
    std::ranges::copy_if(_config.Templates.Entities(), std::back_inserter(fitting),
                         [&](const TemplatePtr& gear) {
                             return gear->ownable() && CanEquip(*gear, socketTag, equipperTags);
                         });
    return fitting;
}

// Compares the required tag literally instead of asking CanEquip, and includes templates that
// aren't ownable.
std::vector<GearsManager::TemplatePtr> GearsManager::GetGearTemplatesByTagRequirement(
    const std::string& socketTag, const std::string& tag) const {
    std::vector<TemplatePtr> fitting;
    std::ranges::copy_if(
        _config.Templates.Entities(), std::back_inserter(fitting), [&](const TemplatePtr& gear) {
            return gear->socket_tag() == socketTag && gear->tag_requirement() == tag;
        });
    return fitting;
}

std::optional<GearPresentable> GearsManager::GetGearPresentableByTemplateId(
    const std::string& templateId, const Wearer& wearer) const {
    const auto gear = _config.Templates.Find(templateId);
    if (!gear) return std::nullopt;
    return GetPresentableForCharacter(*gear, wearer);
}

// The template must not be null, as it is dereferenced to choose the wearer's buffs.
GearsManager::BuffPresentations GearsManager::GetBuffPresentablesByTemplate(
    const TemplatePtr& gear, const Wearer& wearer) const {
    return platform::BuffPresentations(gear, GetBuffsForCharacter(*gear, wearer).templates());
}

GearsManager::BuffPresentations GearsManager::GetBuffPresentablesByTemplateId(
    const std::string& templateId, const Wearer& wearer) const {
    const auto gear = _config.Templates.Find(templateId);
    return gear ? GetBuffPresentablesByTemplate(gear, wearer) : BuffPresentations();
}

base::Task<std::optional<economy::PresentationEntries>> GearsManager::TryGetPresentationEntry(
    economy::BrokerageEntryPtr entry, double quantity) {
    // For entries of the gear type the id is a template's id, not that of an owned gear. Other
    // types and unknown templates give no presentation.
    const auto gear =
        entry->Type() == GearBrokerType ? _config.Templates.Find(entry->ID()) : nullptr;
    if (!gear) co_return std::nullopt;
    const GearPresentable shown = Present(*gear);
    co_return economy::PresentationEntries{std::make_shared<economy::StandardPresentationEntry>(
        entry, shown.Icon, quantity, shown.Name, shown.Description)};
}

// Evaluates the entry's quantity curve at a value taken from the gear that the context names.
// Without a gear id, a known gear or a curve there is no quantity, and the same holds for
// parameters other than the two below.
std::optional<double> GearsManager::TryGetQuantity(const economy::IBrokerageEntry& entry,
                                                   const economy::BrokerageContext& context,
                                                   const std::string& parameter) {
    const auto id = context.find(BrokerContextGearID);
    const GearPtr gear = id == context.end() ? nullptr : TryGetGear(id->second);
    if (!gear || !entry.QCurve()) return std::nullopt;
    const auto now = gear->Now();
    // The parameter chooses the curve's input: a gear at level 10 that was bound twice is looked
    // up at 10 here and at 2 for the binding parameter.
    if (parameter == GearLevelParameterProviderType) {
        return Calculate(*entry.QCurve(), static_cast<float>(now->LevelXP.Level));
    }
    if (parameter == GearBindingParameterProviderType) {
        return Calculate(*entry.QCurve(), static_cast<float>(now->Binding.Count));
    }
    return std::nullopt;
}

}  // namespace heroes

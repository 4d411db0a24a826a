/*
 * Builds the argument lists of the messages that tell scripts about special attacks and hits.
 * OfHit starts from what OfSpecial returns, appends the values read from the hit result, and takes
 * the tag list from GetHitTags. That list joins the tags of the hit's effect data with tags chosen
 * from the result flags. Components and assets are read through the frame and nothing is kept
 * between calls. A missing special only shortens the list, while missing effect data throws.
 */
#include "simulation/fight/messages/HitArguments.h"

#include "base/Exception.h"
#include "simulation/core/Log.h"
#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/StatisticsComponents.h"
#include "simulation/variables/TagConstants.h"

namespace simulation::HitArguments {

using namespace GameMessageConstants;

// The component is looked up before the type is tested, but a null pointer is harmless because
// both conditions lead to an empty list.
Arguments OfSpecial(const Frame& f, EntityRef attacker, AttackType type, int32_t index) {
    const auto* specials = f.TryGet<SpecialsComponent>(attacker);
    if (type != AttackType::Special || !specials) return {};
    // Only two slots exist: index 0 reads Special1 and index 1 reads Special2. Index 2 would log
    // an error and give no arguments, and OfHit would still add its generic ones.
    if (index != 0 && index != 1) {
        Log::Error("Invalid attack index for special attack: " + std::to_string(index));
        return {};
    }
    const SpecialAttack* special =
        f.FindAsset(index == 0 ? specials->Special1 : specials->Special2);
    if (!special) return {};
    return {{ARG_OnHit_SpecialId, special->Guid},
            {ARG_SocketedSpecial_Cost, FP(special->CostInBars)}};
}

VariableArrayPtr GetHitTags(Frame& f, const HitResult& result) {
    using enum HitResultFlags;
    using namespace TagConstants;
    // Throws when the asset can't be found, so OfHit throws as well.
    const HitEventEffectData* data = f.FindAsset(result.HitData.OriginalStaticData);
    if (!data) throw base::InvalidOperationError("A hit has no effect data");
    const bool isHit = result.Has(Hit);
    // Block, hit and miss exclude each other, while the later rows are tested independently of
    // them. A result with Hit, Blocked and Crit gets Tag_Hit_IsBlock and Tag_Hit_IsCrit, but not
    // Tag_Hit_IsHit. A knock-up counts as a knockdown unless the damage tags mark it as an aerial
    // launcher.
    const std::pair<bool, AssetRef<Tag>> extra[] = {
        {isHit && result.Has(Blocked), Tag_Hit_IsBlock},
        {isHit && !result.Has(Blocked), Tag_Hit_IsHit},
        {!isHit && result.Has(Missed), Tag_Hit_IsMiss},
        {result.Has(Crit), Tag_Hit_IsCrit},
        {result.Has(KnockedUp) && !TagUtils::Contains(result.DamageTags, Tag_Hit_IsAerialLauncher),
         Tag_Hit_IsKnockdown},
        {result.Has(Trade), Tag_Hit_IsTrade},
        {result.Has(Punish), Tag_Hit_IsPunish},
        {result.Has(Counter), Tag_Hit_IsCounter},
        {result.Has(Teched), Tag_Hit_IsTeched},
    };
    // Has room for every row of the table, so the loop can't overflow it. Only the first `count`
    // entries are passed on, which keeps the unused ones out of the result.
    std::array<TrovVariable, std::size(extra)> added;
    size_t count = 0;
    for (const auto& [applies, tag] : extra) {
        if (applies) added[count++] = tag;
    }
    return data->Tags.Load(f, {}, std::span(added).first(count));
}

// Special arguments come first, then the generic ones, then the optional statistics. For an attack
// that isn't a special, the list begins with the damage.
Arguments OfHit(Frame& f, const HitResult& result, FP preMitigationDamage, bool withStatistics) {
    Arguments arguments = OfSpecial(f, result.Attacker, result.AttackType, result.AttackIndex);
    const GameMessageArgument generic[] = {
        {ARG_OnHit_Damage, result.Damage},
        {ARG_OnHit_AttackType, FP(static_cast<int32_t>(result.AttackType))},
        {ARG_OnHit_AttackIndex, FP(result.AttackIndex)},
        {ARG_OnHit_IsLastHit, result.HitData.IsLastHit},
        {ARG_OnHit_IsFirstHit, result.HitData.IsFirstHit},
        {ARG_OnHit_AttackSource, result.AttackSource},
        {ARG_OnHit_Defender, result.Defender},
        {ARG_OnHit_HitPositionX, result.HitPosition.X},
        {ARG_OnHit_HitPositionY, result.HitPosition.Y},
        {ARG_OnHit_Tags, GetHitTags(f, result)},
        {ARG_OnBlock_IsParry, result.Has(HitResultFlags::Parried)},
        {ARG_OnHit_PreMitigationDamage, preMitigationDamage},
    };
    arguments.insert(arguments.end(), std::begin(generic), std::end(generic));
    if (!withStatistics) return arguments;
    // Progression belongs to the attacker, but the streak is read from the attacker's team. If
    // either component is absent, its argument is still sent, with the value 0.
    const auto* combo = f.TryGet<ComboProgressionTrackerComponent>(result.Attacker);
    const auto* streak = f.TryGet<HitStreakComponent>(result.AttackerTeam);
    arguments.push_back({ARG_OnHit_HitProgression, FP(combo ? combo->Progression : 0)});
    arguments.push_back({ARG_OnHit_ComboCount, FP(streak ? streak->Streak : 0)});
    return arguments;
}

}  // namespace simulation::HitArguments

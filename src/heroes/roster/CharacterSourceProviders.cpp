/*
 * Carries a hero's levels through the resolution of buffs. The static methods pack the template id
 * and levels into the context under one key, and each `FillSources` unpacks them there and adds
 * one value per requested key. Inside the providers, failure is reported by throwing; `Fill` turns
 * that into a returned exception_ptr, so callers have to check the result instead of catching.
 */
#include "heroes/roster/CharacterSourceProviders.h"

#include <algorithm>

#include "base/Exception.h"
#include "platform/assets/Fixed.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/services/characters/common/v1/characters.pb.h"

namespace heroes {

using platform::BuffTemplateResolutionContext;
using trov::services::characters::common::v1::Character;
using zek::assets::proto2any::common::Pack;

namespace {

/// Calls `fill` with the context's hero. Returns the exception if one is thrown, otherwise null.
template <class F>
std::exception_ptr Fill(const BuffTemplateResolutionContext& context, F fill) {
    // Covers the lookup as well as `fill`. Nothing is rolled back: values that `fill` added before
    // it threw stay in the context.
    try {
        const auto hero = context.TryGetContextData<Character>(
            CharactersTemplateSourceProvider::CHARACTER_EXTRA_DATA_KEY);
        // Also reached when the hero was applied with an empty template id, because nothing is
        // stored in the context then.
        if (!hero) {
            throw base::ArgumentError(
                "Character extra data of type Character not found in template resolution context");
        }
        fill(*hero);
        return nullptr;
    } catch (...) {
        return std::current_exception();
    }
}

}  // namespace

void CharactersTemplateSourceProvider::ApplyCharacterToContext(
    BuffTemplateResolutionContext& context, const ICharacter& character) {
    const auto now = character.Now();
    ApplyCharacterLevelToContext(context, now->TemplateID, now->Progression());
}

void CharactersTemplateSourceProvider::ApplyCharacterLevelToContext(
    BuffTemplateResolutionContext& context, const std::string& templateId,
    const CharacterProgression& progression) {
    if (templateId.empty()) return;
    Character hero;
    hero.set_template_i_d(templateId);
    hero.mutable_level()->set_level(progression.Level);
    hero.set_sig_ability_level(progression.OversurgeLevel);
    for (const auto& [id, level] : progression.SpecialMoves) {
        (*hero.mutable_special_moves()->mutable_progression())[id] = level;
    }
    // Only the fields set above reach the providers; the rest of the message keeps its defaults.
    context.AddContextData(CHARACTER_EXTRA_DATA_KEY, Pack(hero));
}

std::exception_ptr CharactersTemplateSourceProvider::FillSources(
    BuffTemplateResolutionContext& context, const std::vector<std::string>& sourceKeys) const {
    return Fill(context, [&](const Character& hero) {
        for (const std::string& key : sourceKeys) {
            // Keys are handled in order and the first unknown one ends the call. For
            // {"character_level", "other"}, the level is added before the error is returned.
            if (key != CHARACTER_LEVEL_KEY && key != SIG_ABILITY_LEVEL_KEY) {
                throw base::NotFoundError("Unsupported source key for " +
                                          std::string(PROVIDER_TYPE) + ": " + key);
            }
            context.AddSourceValue(
                PROVIDER_TYPE, key,
                {Pack(hero),
                 key == CHARACTER_LEVEL_KEY ? hero.level().level() : hero.sig_ability_level()});
        }
    });
}

std::exception_ptr CharactersUIAttributesSourceProvider::FillSources(
    BuffTemplateResolutionContext& context, const std::vector<std::string>& sourceKeys) const {
    return Fill(context, [&](const Character& hero) {
        // Looks the template up in the map as it is at this call, so the provider follows config
        // updates without being rebuilt.
        const auto config = _templates.Value().Find(hero.template_i_d());
        if (!config) {
            throw base::ArgumentError("Character template not found for template ID: " +
                                      hero.template_i_d());
        }
        const auto& attributes = config->ui_attributes().attributes();
        for (const std::string& key : sourceKeys) {
            // If the template repeats a key, the first attribute with it is used.
            const auto found = std::ranges::find_if(
                attributes, [&key](const auto& attribute) { return attribute.key() == key; });
            if (found == attributes.end()) {
                throw base::NotFoundError("Attribute not found for key: " + key +
                                          " in character template: " + config->i_d());
            }
            // An attribute that exists but holds something other than a number can't serve as a
            // source, and fails like an unknown key.
            if (!found->has_number()) {
                throw base::NotFoundError("Unsupported source key for " +
                                          std::string(PROVIDER_TYPE) + ": " + key);
            }
            context.AddSourceValue(PROVIDER_TYPE, key, {Pack(*config), ToFP(found->number())});
        }
    });
}

std::exception_ptr SpecialMovesTemplateSourceProvider::FillSources(
    BuffTemplateResolutionContext& context, const std::vector<std::string>& sourceKeys) const {
    return Fill(context, [&](const Character& hero) {
        const auto& levels = hero.special_moves().progression();
        for (const std::string& key : sourceKeys) {
            // Unlike the other two providers, this one rejects no key: any id that isn't in the
            // map, even a misspelt one, resolves to 0.
            const auto level = levels.find(key);
            context.AddSourceValue(PROVIDER_TYPE, key,
                                   {Pack(hero), level == levels.end() ? 0 : level->second});
        }
    });
}

}  // namespace heroes

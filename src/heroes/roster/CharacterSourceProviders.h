#pragma once

#include <string>
#include <vector>

#include "heroes/roster/ICharacter.h"
#include "platform/buffs/BuffTemplateResolutionContext.h"
#include "platform/buffs/IBuffProvider.h"
#include "platform/statestore/EntityState.h"

/// Sources on which the values of heroes' buffs can depend. Before the buffs are resolved, their
/// hero must be added to the context.
namespace heroes {

/// Provides the hero's level and its Oversurge level.
class CharactersTemplateSourceProvider : public platform::ITemplateSourceProvider {
public:
    static constexpr const char* PROVIDER_TYPE = "buffs:source:characters";
    static constexpr const char* CHARACTER_EXTRA_DATA_KEY = "buffs:ctx:characters:character";
    static constexpr const char* CHARACTER_LEVEL_KEY = "character_level";
    static constexpr const char* SIG_ABILITY_LEVEL_KEY = "sig_ability_level";

    static void ApplyCharacterToContext(platform::BuffTemplateResolutionContext& context,
                                        const ICharacter& character);
    /// Does nothing if `templateId` is empty.
    static void ApplyCharacterLevelToContext(platform::BuffTemplateResolutionContext& context,
                                             const std::string& templateId,
                                             const CharacterProgression& progression);

    std::exception_ptr FillSources(platform::BuffTemplateResolutionContext& context,
                                   const std::vector<std::string>& sourceKeys) const override;
};

/// Provides the numbers among the UI attributes of the hero's template.
class CharactersUIAttributesSourceProvider : public platform::ITemplateSourceProvider {
public:
    static constexpr const char* PROVIDER_TYPE = "characters:ui_attrib";
    using Template = trov::assets::characters::common::Template;
    using Templates = platform::EntityState<std::string, Template>;

    explicit CharactersUIAttributesSourceProvider(base::BehaviorSubject<Templates> templates)
        : _templates(std::move(templates)) {}

    std::exception_ptr FillSources(platform::BuffTemplateResolutionContext& context,
                                   const std::vector<std::string>& sourceKeys) const override;

private:
    const base::BehaviorSubject<Templates> _templates;
};

/// Provides the hero's level of each special move, or 0 if the hero doesn't own it. The keys are
/// the ids of the moves.
class SpecialMovesTemplateSourceProvider : public platform::ITemplateSourceProvider {
public:
    static constexpr const char* PROVIDER_TYPE = "char:smlvl";

    std::exception_ptr FillSources(platform::BuffTemplateResolutionContext& context,
                                   const std::vector<std::string>& sourceKeys) const override;
};

}  // namespace heroes

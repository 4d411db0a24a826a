#pragma once

#include "platform/buffs/BuffProvider.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/characters/common/characters_buffs.pb.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"

/// The types of buffs that heroes can have.
namespace heroes {

/// Buffs that change stats.
class CharactersStatBuffProvider
    : public platform::BuffProvider<trov::assets::characters::common::StatBuff> {
public:
    static constexpr const char* PROVIDER_TYPE = "characters:stat";

protected:
    trov::assets::characters::common::StatBuff Resolve(
        const platform::BuffTemplateResolutionContext& context,
        const trov::assets::characters::common::StatBuff& data,
        std::vector<std::exception_ptr>& errors) const override;
};

/// Buffs that increase the multipliers of the ratings.
class CharactersPowerIndexBuffProvider
    : public platform::BuffProvider<trov::assets::characters::common::PowerIndexConfiguration> {
public:
    static constexpr const char* PROVIDER_TYPE = "characters:power_index";

protected:
    trov::assets::characters::common::PowerIndexConfiguration Resolve(
        const platform::BuffTemplateResolutionContext& context,
        const trov::assets::characters::common::PowerIndexConfiguration& data,
        std::vector<std::exception_ptr>& errors) const override;
};

/// Buffs that have no effect except to show numbers in their own texts, as {value0}, {value1} and
/// so on.
class CharactersPresentableBuffProvider
    : public platform::BuffProvider<trov::assets::characters::common::PresentableBuffSources,
                                    trov::assets::characters::common::PresentableBuffValues> {
public:
    static constexpr const char* PROVIDER_TYPE = "characters:presentable";

    CharactersPresentableBuffProvider() : BuffProvider(true) {}

protected:
    trov::assets::characters::common::PresentableBuffValues Resolve(
        const platform::BuffTemplateResolutionContext& context,
        const trov::assets::characters::common::PresentableBuffSources& data,
        std::vector<std::exception_ptr>& errors) const override;
    bool ShowsValues() const override { return true; }
    void AddFormatting(const trov::assets::characters::common::PresentableBuffValues& data,
                       LocalizedFormatting& formatting) const override;
};

/// Buffs that give the hero more tags.
class CharactersGrantTagsBuffProvider
    : public platform::BuffProvider<trov::assets::characters::common::GrantTagsBuff> {
public:
    static constexpr const char* PROVIDER_TYPE = "characters:grant_tags";
};

}  // namespace heroes

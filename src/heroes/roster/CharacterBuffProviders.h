#pragma once

#include "platform/buffs/BuffProvider.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/characters/common/characters_buffs.pb.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"

/// The types of buffs that heroes know.
namespace heroes {

/// Changes stats.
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

/// Adds to what multiplies the ratings.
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

/// Only shows numbers in its own texts: {value0}, {value1} and so on.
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

/// Gives the hero tags.
class CharactersGrantTagsBuffProvider
    : public platform::BuffProvider<trov::assets::characters::common::GrantTagsBuff> {
public:
    static constexpr const char* PROVIDER_TYPE = "characters:grant_tags";
};

}  // namespace heroes

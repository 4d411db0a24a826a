#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// What screens show of the fight's assets, without knowing the fight.
namespace ui {

/// The tags of a fighter's basic attacks, each once.
struct BasicAttackInfoAsset {
    using Tags = std::vector<std::string>;
    Tags LightAttackTags, LightAttackEnderTags, MediumAttackTags, MediumAttackEnderTags,
        HeavyAttackTags, AerialAttackTags, AerialAttackLightEnderTags, AerialAttackMediumEnderTags,
        TagInAttackTags;
};

struct SpecialAttackAsset {
    std::vector<std::string> Tags;
    int TotalHits = 0;
};

/// Finds assets by their identifiers, as the server writes them. None where there is no such asset.
class ILattixAssetLoader {
public:
    virtual ~ILattixAssetLoader() = default;
    /// The basic attacks of the character with that identifier.
    virtual std::optional<BasicAttackInfoAsset> FindBasicAttackInfo(std::string_view guid) = 0;
    virtual std::optional<SpecialAttackAsset> FindSpecialAttack(std::string_view guid) = 0;
};

namespace LattixAssetLoader {

void SetLoader(std::shared_ptr<ILattixAssetLoader> loader);
/// Null until the game has one.
ILattixAssetLoader* Instance();

}  // namespace LattixAssetLoader
}  // namespace ui

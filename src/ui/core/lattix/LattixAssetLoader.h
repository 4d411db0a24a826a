#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Data of the fight's assets for screens, which don't depend on the fight's code.
namespace ui {

/// The tags of a fighter's basic attacks, without duplicates.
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

/// Finds assets by their identifiers, in the form that the server uses. Returns `std::nullopt` if
/// there is no such asset.
class ILattixAssetLoader {
public:
    virtual ~ILattixAssetLoader() = default;
    /// Finds the basic attacks of the character with that identifier.
    virtual std::optional<BasicAttackInfoAsset> FindBasicAttackInfo(std::string_view guid) = 0;
    virtual std::optional<SpecialAttackAsset> FindSpecialAttack(std::string_view guid) = 0;
};

namespace LattixAssetLoader {

void SetLoader(std::shared_ptr<ILattixAssetLoader> loader);
/// Null until the game has set a loader.
ILattixAssetLoader* Instance();

}  // namespace LattixAssetLoader
}  // namespace ui

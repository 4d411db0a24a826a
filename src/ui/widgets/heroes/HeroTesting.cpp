/*
 * Builds heroes for tests without loading game data. MakeHero fills a character template and a
 * cosmetic with keys derived from the name, so "aska" gets "aska_hero_logo" and "aska_base_pose",
 * and wraps them in a character that a test can still change.
 */
#include "ui/widgets/heroes/HeroTesting.h"

#include "platform/assets/Any.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

TestHeroPtr MakeHero(const std::string& name, Rarity rarity, const std::string& heroClass,
                     int level, int power) {
    trov::assets::characters::common::Template hero;
    hero.set_i_d(name);
    hero.set_class_(heroClass);
    hero.mutable_presentable()->mutable_name()->set_translated(name);
    hero.mutable_presentable()->set_logo(name + "_hero_logo");
    zek::assets::presentables::common::presentables::RarityPresentable presentable;
    // The enum's number is stored as it is, so the values of Rarity must agree with those that
    // readers of the presentable expect.
    presentable.set_rarity(static_cast<int>(rarity));
    *hero.mutable_presentables()->add_sources()->mutable_data() =
        zek::assets::proto2any::common::Pack(presentable);
    trov::assets::cosmetics::common::presentables::CosmeticPresentable cosmetic;
    cosmetic.set_portrait(name + "_base_pose");
    cosmetic.set_card_pose(name + "_base_pose");

    auto made = std::make_shared<heroes::LivePreviewCharacter>(
        std::make_shared<const decltype(hero)>(std::move(hero)),
        std::make_shared<const trov::assets::characters::common::StatProfile2>(), level, 1,
        platform::StatTypesManager::StatTypeMap());
    // The stat profile and the stat map are empty, so the power is set directly. The function
    // moves the cosmetic away and so must run only once.
    made->Change([&](heroes::CharacterValues& now) {
        now.Cosmetic = std::make_shared<const decltype(cosmetic)>(std::move(cosmetic));
        now.PowerLevel = power;
    });
    return made;
}

}  // namespace ui

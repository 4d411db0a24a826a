#include "ui/widgets/items/BuffUtils.h"

#include <gtest/gtest.h>

#include "modes/fighting/FightBuffsPreview.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"

namespace ui {
namespace {

TEST(BuffUtils, EachBuffIsListedOnceByWhomItIsFor) {
    platform::TestClient client({platform::CreateManager<platform::BuffsManager>});
    const auto buff = [](const std::string& name) {
        return platform::Parse<zek::assets::buffs::common::BuffInstancesContainer>(
            "buffs {presentable {name_localized {translated: '" + name + "'}}}");
    };
    modes::FightBuffsPreview preview;
    preview.FightBuffs = buff("storm");
    preview.RightTeamBuffs.ActiveTeamBuffs.push_back(
        std::make_shared<const platform::ActiveBuffs::Buff>(
            platform::Parse<platform::ActiveBuffs::Buff>(
                "buff_instance {presentable {name_localized {translated: 'drink'}}}"
                "duration {value {duration_remaining: 2}}")));
    preview.LeftTeamBuffs.TeamBuffs = buff("banner");
    preview.LeftTeamBuffs.BenchCharacterBuffs.GearBuffs = buff("banner");
    const auto all = BuffUtils::ConvertPreviewToBuffDataCollection(
        preview, client.Get<platform::BuffsManager>());
    std::string text;
    for (const auto* const list : {&all.BothTeamBuffs, &all.LeftTeamBuffs, &all.RightTeamBuffs}) {
        for (const BuffItemData& item : *list) {
            text += item.Name + " " + std::to_string(int(item.Target.TeamTarget)) +
                    std::to_string(int(item.Target.CharacterTarget)) +
                    (item.Duration ? " lasts, " : ", ");
        }
        text += "| ";
    }
    EXPECT_EQ(text, "storm 00, | banner 10, banner 12, | drink 20 lasts, | ");
}

}  // namespace
}  // namespace ui

/*
 * Checks how profiles are read and how the username manager works with a local server. `Show`
 * turns a profile into one line of text, so that a single comparison covers nearly all of its
 * fields. The fixture puts two players, Maya and Mayor, on the server, whose names serve as search
 * results and as a name already taken. Changes of the own profile arrive through
 * `PlayerProfileManager`, so the test waits for them.
 */
#include "pursuits/username/UsernameManager.h"

#include <google/protobuf/util/json_util.h>

#include "base/Text.h"
#include "economy/testing/EconomyTest.h"
#include "localserver/ProfileService.h"
#include "localserver/UsernameService.h"
#include "localserver/profiles.pb.h"
#include "player/services/username/game/v1/username.pb.h"
#include "zek/assets/profile/common/playerprofile.pb.h"

namespace pursuits {
namespace {

using namespace player::services::username::game::v1;
using platform::Parse;
using platform::PlayerProfileManager;
using zek::assets::profile::common::PlayerProfile;

// The order is name, username, display name, image, frame and level, then the keys of the
// decorations. An empty profile gives '|||||1', as the level defaults to 1.
std::string Show(const TrovPlayerProfile& profile) {
    std::string text = base::Join(
        std::vector{profile.Name, profile.Username, profile.DisplayName, profile.ProfileImage,
                    profile.Frame(), std::to_string(profile.Level)},
        "|");
    // The map is sorted, so the keys appear in alphabetical order, however they were sent.
    for (const auto& [key, value] : profile.Decorations) text += " " + key;
    return text + (profile.Blocked ? " blocked" : "");
}

// Fills just the details, so the player id stays empty. Unreadable JSON fails the test but doesn't
// stop it.
PlayerProfile WithDetails(const std::string& json) {
    PlayerProfile profile;
    const auto read = google::protobuf::util::JsonStringToMessage(json, profile.mutable_details());
    EXPECT_TRUE(read.ok()) << json;
    return profile;
}

TEST(TrovPlayerProfile, IgnoresValuesOfUnexpectedTypes) {
    // A wrong kind counts as missing: the name 5 leaves the username with only the tag, '42', the
    // level '7' as text keeps the default 1, and the number 1 doesn't set the blocked flag. Of the
    // decorations, the nested struct c and the null d are dropped.
    const std::pair<const char*, const char*> cases[] = {
        {"{}", "|||||1"},
        {R"({"name": "Ann", "tag": "42", "displayName": ""})", "Ann|Ann42|Ann42|||1"},
        {R"({"name": 5, "tag": "42", "displayName": "Annie"})", "|42|Annie|||1"},
        {R"({"xp_level": 7.9, "blocked": true})", "|||||7 blocked"},
        {R"({"xp_level": 1e99, "blocked": 1})", "|||||2147483647"},
        {R"({"xp_level": "7"})", "|||||1"},
        {R"({"decorations": {"frame": "gold", "a": 3, "b": false, "c": {}, "d": null}})",
         "||||gold|1 a b frame"},
        {R"({"decorations": "gold"})", "|||||1"}};
    for (const auto& [details, expected] : cases) {
        EXPECT_EQ(Show(TrovPlayerProfile::Map(WithDetails(details))), expected) << details;
    }
}

class UsernameManagerTest : public economy::EconomyTest {
protected:
    UsernameManagerTest()
        : EconomyTest({platform::CreateManager<PlayerProfileManager>,
                       platform::CreateManager<UsernameManager>}) {
        client.Server.Get<localserver::UsernameService>();
        PutPlayer("maya", "Maya");
        PutPlayer("mayor", "Mayor");
    }
    void PutPlayer(const std::string& id, const std::string& name,
                   const std::string& discordId = "7") {
        // The JSON is joined without escaping, so the arguments must not contain quotes or
        // backslashes. Putting the same id again replaces the player's data.
        client.Assets.Put("server-players", id,
                          WithDetails(R"({"tag": "#1", "name": ")" + name +
                                      R"(", "discord_id": ")" + discordId + "\"}"));
    }

    UsernameManager& names = client.Get<UsernameManager>();
};

TEST_F(UsernameManagerTest, ANewNameUpdatesTheProfile) {
    auto& profiles = client.Get<PlayerProfileManager>();
    Login();
    profiles.OnLogin().Get();
    // Declared before the subscription, so it is destroyed after it; the callback writes to it.
    std::string shown;
    const auto sub = profiles.GetLocalTypedPlayer<TrovPlayerProfile>().Subscribe(
        [&](const TrovPlayerProfile& profile) { shown = Show(profile); });
    names.ValidateUsername("Zoe2").Get();
    names.SetUsername("Zoe2").Get();
    names.SetProfileImage("face").Get();
    names.SetDecorations({{"frame", "gold"}, {"n", 3.0}, {"b", true}}).Get();
    // Waits for the image and the decorations, which were sent last, so that the name can be
    // checked without another wait.
    WaitFor([&] { return shown.ends_with("|face|gold|1 b frame n"); });
    // The server chooses the tag, so the comparison ends at the number sign.
    EXPECT_TRUE(shown.starts_with("Zoe2|Zoe2#"));

    // The player doesn't own a name change item yet, so there is nothing to pay with.
    EXPECT_ANY_THROW(names.SetUsernameWithItem("Ann").Get());
    PutItem("general/namechange/base");
    client.LoadAssets();
    Give("itm", "general/namechange/base", 1);
    names.SetUsernameWithItem("Ann").Get();
    WaitFor([&] { return shown.starts_with("Ann|"); });
    // The change uses up the item: the quantity goes from 1 back to 0.
    WaitFor([&] { return ItemQuantity("general/namechange/base") == 0; });
}

// Other players' games would download it.
TEST_F(UsernameManagerTest, AWebAddressCannotBeAPicture) {
    Login();
    EXPECT_ANY_THROW(names.SetProfileImage("http://example.com/a.png").Get());
    // The same rule holds for a text inside the decorations, here the frame.
    EXPECT_ANY_THROW(names.SetDecorations({{"frame", "http://example.com/a.png"}}).Get());
}

TEST_F(UsernameManagerTest, ReportsWhyANameIsRejected) {
    client.Assets.Put("server-players", "names",
                      Parse<localserver::NameRules>("restricted_words: 'damn'"));
    // Makes 'Ann' the current name, which the case of an unchanged name relies on. It also shows
    // that 3 characters are enough.
    names.SetUsername("Ann").Get();
    // 'Zo' has 2 characters and 'Ann4567890123456' has 16. The restricted word is also found
    // inside 'Goddamn', and 'MAYA' collides with the player Maya, because case is ignored.
    const std::pair<const char*, UsernameError> cases[] = {
        {"Zo", USERNAME_ERROR_TOO_SHORT},      {"Ann4567890123456", USERNAME_ERROR_TOO_LONG},
        {"Zoë", USERNAME_ERROR_INVALID_CHARS}, {"Ann B", USERNAME_ERROR_INVALID_CHARS},
        {"Goddamn", USERNAME_ERROR_FILTERED},  {"Ann", USERNAME_ERROR_NOT_CHANGED},
        {"MAYA", USERNAME_ERROR_EXHAUSTED}};
    for (const auto& [name, reason] : cases) {
        try {
            names.ValidateUsername(name).Get();
            ADD_FAILURE() << name;
        } catch (const UsernameException& error) {
            EXPECT_EQ(error.Error, reason) << name;
            // The message is the name of the enum value, so the text and the reason must agree.
            EXPECT_EQ(error.what(), UsernameError_Name(reason));
        }
    }
}

TEST_F(UsernameManagerTest, FindsPlayersByTheirNames) {
    const auto search = [&](const char* name) {
        std::string found;
        for (const auto& profile : names.SearchWithTypedProfiles<TrovPlayerProfile>(name).Get()) {
            found += profile.PlayerID + " " + profile.Username + " ";
        }
        return found;
    };
    EXPECT_EQ(search("may"), "maya Maya#1 mayor Mayor#1 ");
    // The search also covers the tag and ignores case, so 'maya#1' leaves out Mayor.
    EXPECT_EQ(search("maya#1"), "maya Maya#1 ");
    EXPECT_EQ(search("nobody"), "");
    // Pages count from 0. Both players fit on the first, so page 1 is empty.
    EXPECT_EQ(names.Search("may", 1).Get().results_size(), 0);
    PutPlayer("maya", "Mayflower");  // already cached, and requested again
    // Matches in the middle of a name, and shows the new name although the earlier searches have
    // cached the old one.
    EXPECT_EQ(search("flower"), "maya Mayflower#1 ");
    PutPlayer("maya", "Mayflower", "");
    EXPECT_EQ(search("flower"), "") << "she can't be befriended";
    // An empty reason is accepted, but the player has to exist.
    names.ReportUsername("maya", "").Get();
    EXPECT_ANY_THROW(names.ReportUsername("nobody", "").Get());
}

}  // namespace
}  // namespace pursuits

/*
 * Logs a guest in against an in-memory keychain and checks the claims in the token that comes
 * back. Claims builds a new Root and DeviceAuthenticator for each call, so an identity passes from
 * one login to the next through the shared keychain. Tests prepare that keychain and the
 * process-wide engine::Device first. The test clock stands still unless it is advanced, which
 * keeps the expiry equal between calls.
 */
#include "platform/login/device/DeviceAuthenticator.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Encoding.h"
#include "base/Json.h"
#include "base/Text.h"
#include "engine/device/Device.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/login/device/EntityId.h"

namespace platform {
namespace {

using namespace std::chrono_literals;
using zek::assets::entity::common::ENTITY_TYPE_ANONDEVICE;
using zek::assets::entity::common::ENTITY_TYPE_PLAYER;

constexpr auto account = KeychainScope::Account;
constexpr auto device = KeychainScope::Device;

class DeviceAuthenticatorTest : public testing::Test {
protected:
    // Current is shared by the whole process. Without this, later tests would see the changes,
    // even a callback that refers to a local variable of its test.
    ~DeviceAuthenticatorTest() override { engine::Device::Current() = before; }

    /// Returns the claims of a new token as JSON.
    std::string Claims(bool waitsForAdvertisingId = false) {
        Config config;
        config.URL = "https://127.0.0.1:1";
        config.Keychain = keychain;
        config.AdditionalPlatformIds = additionalIds;
        config.ManagerTypes = {CreateManager<ClockManager>};
        const auto root = Root::Create(config);
        DeviceAuthenticator authenticator(*root);
        const auto authenticating = authenticator.Authenicate(false);
        if (waitsForAdvertisingId) {
            // The timer must be pending before the clock moves, because a timer started after the
            // advance would not fire.
            clock.WaitForTimers(1);
            clock.Advance(3s);
        }
        const std::string token = authenticating.Get();
        root->Shutdown().Get();
        // Cuts up header.payload.signature. For aa.bbb.cc, start is 3 and the last dot is at 6, so
        // the payload is bbb.
        const size_t start = token.find('.') + 1;
        EXPECT_EQ(base::FromBase64Url(token.substr(0, start - 1)),
                  R"({"alg":"RS256","typ":"JWT"})");
        return base::FromBase64Url(token.substr(start, token.rfind('.') - start));
    }

    base::TestClock clock;
    const engine::Device before = engine::Device::Current();
    const std::shared_ptr<MemoryKeychain> keychain = std::make_shared<MemoryKeychain>();
    std::map<std::string, std::string> additionalIds;
};

TEST_F(DeviceAuthenticatorTest, CreatesItsIdentityOnceAndMigratesAnOldOne) {
    const DeviceKey keys[] = {DeviceKey::Generate(), DeviceKey::Generate()};
    const std::string id = "018CC251-F400-7000-8000-06AAAAAAAAAA";
    const auto publicKey = [](const DeviceKey& key) { return base::ToBase64(key.PublicKey()); };
    struct Case {
        std::optional<std::string> AccountKey, DeviceKey, InstanceId;
        std::string ExpectedKey, ExpectedId;  // empty if a new one is expected
    };
    // In order: with nothing stored both are new; an old device_key is adopted; account_key wins
    // over device_key and a valid id is kept. The last three ids are replaced: one has 35
    // characters, one ends in g, which isn't a hex digit, and one belongs to a player.
    const Case cases[] = {
        {{}, {}, {}, "", ""},
        {{}, keys[1].Blob(), "", publicKey(keys[1]), ""},
        {keys[0].Blob(), keys[1].Blob(), id, publicKey(keys[0]), id},
        {keys[0].Blob(), {}, id.substr(1), publicKey(keys[0]), ""},
        {keys[0].Blob(), {}, "018cc251-f400-7000-8000-06aaaaaaaaag", publicKey(keys[0]), ""},
        {keys[0].Blob(), {}, NewEntityId(ENTITY_TYPE_PLAYER), publicKey(keys[0]), ""},
    };
    for (const Case& test : cases) {
        const std::pair<const char*, std::optional<std::string>> entries[] = {
            {"account_key", test.AccountKey},
            {"device_key", test.DeviceKey},
            {"device_instance_id", test.InstanceId}};
        for (const auto& [key, value] : entries) {
            if (value) {
                keychain->Write(key, *value, account).Get();
            } else {
                keychain->Delete(key, account).Get();
            }
        }
        const std::string claims = Claims();
        const base::Json json = base::ParseJson(claims);
        const std::string newId = json["Inst"]["Id"];
        if (!test.ExpectedKey.empty()) EXPECT_EQ(json["Pub"], test.ExpectedKey);
        if (test.ExpectedId.empty()) {
            EXPECT_EQ(TryGetEntityType(newId), ENTITY_TYPE_ANONDEVICE);
            EXPECT_NE(newId, test.InstanceId);
        } else {
            EXPECT_EQ(newId, test.ExpectedId);
        }
        // The second login finds the stored key and id, so even a newly created identity stays the
        // same.
        EXPECT_EQ(Claims(), claims);
        EXPECT_EQ(keychain->Read("device_key", device).Get(), test.DeviceKey);
    }

    for (const char* const name : {"account_key", "device_key"}) {
        // Without this, the account_key made at the end of the first round would win and the
        // damaged device_key would not matter.
        keychain->Delete("account_key", account).Get();
        keychain->Write(name, "no key", account).Get();
        // The second attempt shows that a failed login leaves the damaged entry in place instead
        // of replacing it.
        for (int login = 0; login < 2; ++login) {
            EXPECT_THROW(Claims(), DamagedKeychainException);
            EXPECT_EQ(keychain->Read(name, account).Get(), "no key");
        }
        try {
            Claims();
        } catch (const DamagedKeychainException& error) {
            error.SetAside().Get();
        }
        EXPECT_NO_THROW(Claims());
    }
}

TEST_F(DeviceAuthenticatorTest, SendsTheDevicesProperties) {
    engine::Device& current = engine::Device::Current();
    current.Model = "M\"1";
    current.Name = "Zoë's";
    current.UniqueId = "u";
    current.OperatingSystem = "OS";
    current.Processor = "CPU";
    current.GraphicsName = "GPU";
    current.SystemMemory = 3999;
    current.AppId = "app";
    current.AppVersion = "1.2";
    current.GetAdvertisingId = [] { return base::Task<std::string>::FromResult("a"); };
    additionalIds = {{"gaid", "g"}, {"uid", "better"}};
    const std::string id = NewEntityId(ENTITY_TYPE_ANONDEVICE);
    keychain->Write("device_instance_id", id, device).Get();

    const std::string claims = Claims();
    const std::string key = base::ParseJson(claims)["Pub"];
    // The 2048-bit modulus and the exponent take 270 bytes in DER, and Base64 makes 4 characters
    // of 3 bytes: 270 / 3 * 4 = 360.
    EXPECT_EQ(key.size(), 360);
    // Compares the text itself, so the order and format of the fields count too. The additional
    // uid replaces UniqueId, 3999 of memory becomes 3.0, and the expiry is 300 seconds after the
    // clock's 1704067200.
    EXPECT_EQ(claims, R"({"Ver":1,"Pub":")" + key +
                          R"(","Inst":{"Gv":"1.2","Osv":"OS","Bun":"app","Ids":[)"
                          R"({"Id":"sdk","Value":"norvu"},{"Id":"aid","Value":"a"},)"
                          R"({"Id":"gaid","Value":"g"},{"Id":"uid","Value":"better"}],)"
                          R"("Bn":1,"Bh":"dev","Id":")" +
                          id +
                          R"("},"Dev":{"Mod":"M\"1","Nam":"Zoë's","Pla":1,"Cpu":"CPU",)"
                          R"("Gpu":"GPU","Mem":3.0,"Caps":null},)"
                          R"("Exp":{"Seconds":1704067500,"Nanos":0}})");
}

TEST_F(DeviceAuthenticatorTest, DoesNotWaitForeverForTheAdvertisingId) {
    const base::TaskCompletionSource<std::string> never;
    engine::Device::Current().GetAdvertisingId = [&] { return never.Task(); };
    EXPECT_EQ(Claims(true).find("\"aid\""), std::string::npos);
}

TEST(DeviceKey, IsStoredAsAnRsaPrivateKeyBlob) {
    const std::string blob = DeviceKey::Generate().Blob();
    // 20 bytes of header, 256 for the modulus, 5 * 128 for the primes and the values derived from
    // them, and 256 for the private exponent make 1172.
    EXPECT_EQ(blob.size(), 1172);
    EXPECT_EQ(base::ToHex(blob.substr(0, 20)), "0702000000a40000525341320008000001000100");
}

}  // namespace
}  // namespace platform

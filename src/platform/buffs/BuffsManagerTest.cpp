/*
 * Runs the buffs manager inside a test client and checks what callers can observe: resolved names,
 * combined error messages, preview values, provider registration and the set of active buffs. The
 * fixture creates its client and registers the sample providers anew for each test, and its
 * helpers build templates and turn results into strings that are easy to compare. One test also
 * controls when the server answers, so that fetches, a push and a logout overlap in a chosen way.
 */
#include "platform/buffs/BuffsManager.h"

#include <gtest/gtest.h>

#include <mutex>

#include "base/MainThread.h"
#include "base/Unhandled.h"
#include "localserver/BuffsService.h"
#include "localserver/NotificationsService.h"
#include "platform/assets/Fixed.h"
#include "platform/buffs/Buffs.h"
#include "platform/buffs/BuffsErrors.h"
#include "platform/buffs/BuffsTestUtils.h"
#include "platform/buffs/DebugBuffsManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/testing/TestClient.h"
#include "zek/services/buffs/game/v1/buffs.methods.h"

namespace platform {
namespace {

using namespace zek::assets::buffs::common;

class BuffsManagerTest : public testing::Test {
protected:
    BuffsManagerTest() { BuffsTestUtils::RegisterTestProviders(_buffs); }

    /// Returns a template whose value is ten times that of its source. For the test source, that is
    /// the length of the key.
    static BuffTemplate Template(const std::string& id, const std::string& key,
                                 const std::string& type = "buffs:test",
                                 const std::string& source = "buffs:source:test") {
        // Only one coefficient is set, and it multiplies the source's value. With the test source,
        // the key "one" has length 3, so the value is 3 * 10 = 30.
        BuffTemplateCurveWithSource data;
        *data.mutable_curve()->add_segments()->mutable_polynomial()->mutable_d() =
            zek::assets::fixedpoint::common::ToFixed(base::FP(10));
        data.mutable_source_for_x()->set_source(source);
        data.mutable_source_for_x()->set_key(key);
        BuffTemplate buff;
        buff.set_template_i_d(id);
        // `{0}` takes the first formatting field, so a value of 30 is shown as "+30".
        buff.mutable_presentable()->mutable_name_localized()->set_translated("+{0}");
        buff.mutable_buff_data()->set_type(type);
        *buff.mutable_buff_data()->mutable_type_data()->mutable_data() =
            zek::assets::proto2any::common::Pack(data);
        return buff;
    }
    // Puts a space after each name, so the expected string for a non-empty result ends with one.
    static std::string Names(const BuffInstancesContainer& instances) {
        std::string names;
        for (const auto& buff : instances.buffs()) names += Name(buff) + " ";
        return names;
    }

    TestClient _client{{CreateManager<NotificationsManager>, CreateManager<BuffsManager>,
                        CreateManager<DebugBuffsManager>}};
    // Must stay below `_client`, because members are initialised in order of declaration and this
    // one is taken from it.
    BuffsManager& _buffs = _client.Get<BuffsManager>();
};

// Templates "a" and "c" share a type and thus a group, so their instances come out together. The
// other two are each reported twice, once while sources are gathered and once when their group is
// resolved, without stopping the rest.
TEST_F(BuffsManagerTest, ResolvesKnownBuffsAndListsTheOthers) {
    BuffTemplatesContainer templates;
    *templates.add_templates() = Template("a", "one");
    *templates.add_templates() = Template("b", "key", "unknown");
    *templates.add_templates() = Template("c", "four");
    auto& damaged = *templates.add_templates();
    damaged = Template("d", "key", "damaged");
    // Keeps the declared payload type but replaces its bytes, so unpacking fails although a
    // provider for "damaged" gets registered.
    damaged.mutable_buff_data()->mutable_type_data()->mutable_data()->set_value("\x07");
    _buffs.TryRegisterBuffProvider("damaged", std::make_shared<BuffsTestUtils::TestBuffProvider>());

    BuffTemplateResolutionContext context;
    const auto [instances, error] =
        _buffs.ResolveBuffTemplateContainerToBuffInstanceContainer(context, templates);
    EXPECT_EQ(Names(instances), "+30 +40 ");
    EXPECT_EQ(base::MessageOf(error),
              "Buff provider not found for type: unknown; "
              "Failed to unpack template provider data for type: damaged; "
              "Buff provider not found for buff type: unknown; "
              "Failed to resolve templates for buff type: damaged");
}

TEST_F(BuffsManagerTest, PreviewsContainTheOldAndTheNewValue) {
    /// Provides the level from the context as the value of every key.
    class Level : public ITemplateSourceProvider {
        // Ignores the key's text, so the context alone decides the value. Both contexts need their
        // "level" data before they are resolved.
        std::exception_ptr FillSources(BuffTemplateResolutionContext& context,
                                       const std::vector<std::string>& keys) const override {
            const auto level = context.TryGetContextData<google::protobuf::Int32Value>("level");
            for (const auto& key : keys) context.AddSourceValue("level", key, {{}, level->value()});
            return nullptr;
        }
    };
    _buffs.TryRegisterTemplateSourceProvider("level", std::make_shared<Level>());
    BuffTemplateResolutionContext contexts[2];
    // Level 1 is the current state and level 2 the proposed one. The template's factor of 10 turns
    // them into 10 and 20.
    for (int level = 1; level <= 2; ++level) {
        google::protobuf::Int32Value data;
        data.set_value(level);
        contexts[level - 1].AddContextData("level", zek::assets::proto2any::common::Pack(data));
    }
    BuffTemplatesContainer templates;
    *templates.add_templates() = Template("a", "any", "buffs:test", "level");

    const auto [instances, error] =
        _buffs.ResolvePreviewBuffTemplateContainerToBuffInstanceContainer(contexts[0], contexts[1],
                                                                          templates);
    EXPECT_FALSE(error);
    const auto& value = instances.buffs(0).presentable().formatting().fields(0).value();
    // Ends the test here if the list isn't a pair, because the next lines index into it.
    ASSERT_EQ(value.list_value().values_size(), 2);
    EXPECT_EQ(value.list_value().values(0).number_value(), 10);
    EXPECT_EQ(value.list_value().values(1).number_value(), 20);
}

TEST_F(BuffsManagerTest, RejectsASecondProvider) {
    const auto provider = std::make_shared<BuffsTestUtils::TestBuffProvider>();
    // The fixture registered another object for this type, and providers are compared by pointer
    // rather than by class.
    EXPECT_EQ(base::MessageOf(_buffs.TryRegisterBuffProvider("buffs:test", provider)),
              "IBuffProvider buffs:test already registered with a different provider");
    EXPECT_FALSE(_buffs.TryRegisterBuffProvider("mine", provider));
    EXPECT_EQ(base::MessageOf(_buffs.TryRegisterBuffProvider("mine", provider)),
              "IBuffProvider mine already registered");
    EXPECT_FALSE(_buffs.TryUnregisterBuffProvider("mine"));
    EXPECT_EQ(base::MessageOf(_buffs.TryUnregisterBuffProvider("mine")),
              "IBuffProvider mine is not registered");
}

TEST_F(BuffsManagerTest, KeepsTheNewestSetOfBuffs) {
    const auto set = [](const char* id) {
        ActiveBuffs::Message message;
        auto& buff = *message.add_activated_buff_instances();
        buff.mutable_buff_instance()->set_instance_i_d(id);
        buff.mutable_duration()->mutable_endless();
        return message;
    };
    const auto present = [&] {
        const auto all = _buffs.ActiveBuffs()->All();
        return all.empty() ? "" : all[0]->buff_instance().instance_i_d();
    };
    // Whoever holds this mutex keeps the server from answering `GetActiveBuffs`.
    std::mutex answering;
    auto& server = _client.Server;
    server.Handle(zek::services::buffs::game::v1::BuffsServiceMethods::GetActiveBuffs,
                  [&](const auto&, auto&) {
                      const std::lock_guard lock(answering);
                      zek::services::buffs::game::v1::GetActiveBuffsResponse response;
                      *response.mutable_active_buffs() = set("fetched");
                      return response;
                  });
    _buffs.GetActiveBuffs().Get();
    EXPECT_EQ(present(), "fetched");

    const auto push = [&](const char* id) {
        NotificationsManager::Notification notification;
        localserver::Pack(set(id), notification);
        _client.Get<NotificationsManager>().InternalNotify(notification);
        base::MainThread::Pump();
    };
    // This fetch begins before the push but is awaited after it. Its answer must not replace the
    // pushed set.
    const auto overtaken = _buffs.GetActiveBuffs();
    push("pushed");
    overtaken.Get();
    EXPECT_EQ(present(), "pushed");

    // Holding the mutex makes the answer arrive after the logout has finished. It must be released
    // before `late.Get()`, which would otherwise wait forever for the handler.
    std::unique_lock notYet(answering);
    const auto late = _buffs.GetActiveBuffs();
    _buffs.OnLogout().Get();
    notYet.unlock();
    late.Get();
    EXPECT_EQ(present(), "pushed");
}

TEST_F(BuffsManagerTest, FetchesBuffsThatDevelopersActivate) {
    _client.Server.Add<localserver::BuffsService>();
    for (const char* const id : {"bonus", "malus"}) {
        // The container and the template are stored under the same id, as assets of different
        // types.
        ActivatableBuffTemplatesContainer container;
        container.add_template_i_ds(id);
        _client.Assets.Put("buffs", id, container);
        _client.Assets.Put("buffs", id, Template(id, "key"));
    }
    auto& debug = _client.Get<DebugBuffsManager>();
    // An empty container id is refused, and the failure arrives as the typed exception.
    EXPECT_THROW(debug.Debug_ActivateBuffs("", "hero", "").Get(),
                 BuffsException_ActivateBuffsError);
    debug.Debug_ActivateBuffs("bonus", "hero", "").Get();
    debug.Debug_ActivateBuffs("malus", "hero", "").Get();
    const auto active = _buffs.GetActiveBuffs().Get()->All();
    ASSERT_EQ(active.size(), 2);
    EXPECT_EQ(active[0]->buff_instance().template_i_d(), "bonus");
    EXPECT_TRUE(TryUnpack<BuffTemplateCurveWithSource>(*active[0]));

    // Takes the instance id, not the template id. Removing "bonus" leaves one active buff.
    debug.Debug_DeactivateBuffs({active[0]->buff_instance().instance_i_d()}).Get();
    EXPECT_EQ(_buffs.GetActiveBuffs().Get()->All().size(), 1);
}

}  // namespace
}  // namespace platform

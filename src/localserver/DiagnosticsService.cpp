/*
 * Registers calls for debugging and testing. Those for heroes change the calling player's heroes
 * through the same services as the rest of the server, `BrokerageService` and `CharactersService`.
 * The others produce errors, pushes, streams and echoes on request, so that a client can check how
 * it handles them. Handlers with a `Player` act for that player; those with a `Call` need none.
 */
#include "localserver/DiagnosticsService.h"

#include <algorithm>
#include <atomic>
#include <memory>

#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/CharactersService.h"
#include "localserver/Server.h"
#include "trov/services/characters/common/v1/characters.pb.h"
#include "trov/services/characters/diagnostic/characters.methods.h"
#include "trov/services/trovdebug/diagnostic/trovdebug.methods.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/test/common/test.methods.h"

namespace localserver {

using namespace trov::services::characters::diagnostic;
using namespace trov::services::trovdebug::diagnostic;
namespace test = zek::services::test::common;

DiagnosticsService::DiagnosticsService(Server& server) {
    HandleHeroes(server);
    HandleTests(server);
}

// The handlers keep references to the services, which must therefore live as long as the handlers.
void DiagnosticsService::HandleHeroes(Server& server) {
    auto& heroes = server.Get<CharactersService>();
    auto& brokerage = server.Get<BrokerageService>();
    auto& assets = server.Get<AssetsService>();
    // The return type is written out because the body only throws, so it would be deduced as void.
    server.Handle(DebugCharactersServiceMethods::DebugGetPowerLevel,
                  [](const DebugGetPowerLevelRequest&, Player&) -> DebugGetPowerLevelResponse {
                      throw BadRequest("the server doesn't calculate the power of heroes");
                  });
    server.Handle(DebugCharactersServiceMethods::DebugCreateCharacters,
                  [&brokerage](const DebugCreateCharactersRequest& request, Player& player) {
                      // Collects all heroes first and gives them in one step, whose result is the
                      // reply. An id that is requested twice becomes two entries.
                      BrokerageService::Entries entries;
                      for (const std::string& id : request.template_i_ds()) {
                          auto& hero = *entries.add_entries();
                          hero.set_type("chr");
                          hero.set_i_d(id);
                          hero.set_quantity("1");
                      }
                      return brokerage.Give(player, entries);
                  });
    server.Handle(
        DebugCharactersServiceMethods::DebugGrantAllCharacters,
        [&brokerage, &assets](const DebugGrantAllCharactersRequest& request, Player& player) {
            // The group "x" is the asset "debug-heroes/x" in the config data. An unknown group is
            // refused before anything is given.
            const auto group =
                assets.Find<BrokerageService::Entries>("debug-heroes/" + request.group());
            if (!group) throw BadRequest("there is no such group: " + request.group());
            // Skip heroes that the player already has: giving them again would only raise their
            // level.
            for (const auto& hero : group->entries()) {
                // Read anew for each entry, after the previous hero has been given, so the check
                // also covers what this loop has done.
                if (brokerage.Balance(player, hero.type(), hero.i_d()) > 0) continue;
                BrokerageService::Entries one;
                *one.add_entries() = hero;
                brokerage.Give(player, one);
            }
            return DebugGrantAllCharactersResponse();
        });
    server.Handle(DebugCharactersServiceMethods::DebugAddSigAbilityLevels,
                  [&heroes](const DebugAddSigAbilityLevelsRequest& request, Player& player) {
                      // A reference, so the new level is written to the hero itself. With level 2
                      // and 3 more requested, both the push and the reply say 5.
                      auto& hero = heroes.Find(player, request.character_i_d());
                      hero.set_sig_ability_level(hero.sig_ability_level() + request.levels());
                      // Contains only the id and the new level, not the rest of the hero.
                      CharactersService::Hero push;
                      push.set_i_d(hero.i_d());
                      push.set_sig_ability_level(hero.sig_ability_level());
                      player.Push(push);
                      DebugAddSigAbilityLevelsResponse reply;
                      reply.set_new_sig_ability_level(hero.sig_ability_level());
                      return reply;
                  });
}

void DiagnosticsService::HandleTests(Server& server) {
    server.Handle(DebugTrovDebugServiceMethods::TestMetadataLength,
                  [](const TestMetadataLengthRequest& request, Player& player) {
                      TestNotificationPayload push;
                      // A negative length would turn into a huge size, so it counts as 0. The
                      // reply gives the length of the padding, not of the whole message.
                      push.set_padding(std::string(std::max(request.length(), 0), 'x'));
                      player.Push(push);
                      TestMetadataLengthResponse reply;
                      reply.set_success(true);
                      reply.set_actual_length(static_cast<int32_t>(push.padding().size()));
                      return reply;
                  });
    // Makes a handler that fails with this many details, with codes from 1: `fail(2)` attaches 1
    // and 2, `fail(0)` none. The error is built anew for each call.
    const auto fail = [](int details) {
        return [details](const test::Empty&, Call&) -> test::Empty {
            Error error(grpc::FAILED_PRECONDITION, "as asked");
            for (int code = 1; code <= details; ++code) {
                test::TestDetails detail;
                detail.set_code(code);
                error.With(detail);
            }
            throw error;
        };
    };
    server.Handle(test::TestServiceMethods::TestError, fail(0));
    server.Handle(test::TestServiceMethods::TestErrorDetails, fail(1));
    server.Handle(test::TestServiceMethods::TestMultiErrorDetails, fail(2));
    server.HandlePush(test::TestServiceMethods::TestStream, [](const auto& stream) {
        // The client gets exactly three empty messages, then the end of the stream.
        for (int message = 0; message < 3; ++message) stream->Send(test::Empty());
        stream->Close();
    });
    server.Handle(test::TestServiceMethods::TestNotification,
                  [](const test::TestStruct& request, Player& player) {
                      // The name comes back as a push, while the reply itself is empty.
                      test::TestNotification push;
                      push.set_name(request.name());
                      player.Push(push);
                      return test::Empty();
                  });
    // Fails `succeed_after` times, then succeeds and starts over: with 2, the first two calls get
    // UNAVAILABLE and the third succeeds, and with 0 the first one does. The count belongs to the
    // handler, so all clients share it. It's behind a shared pointer because an atomic can't be
    // copied or moved along with the lambda.
    server.Handle(test::TestServiceMethods::TestRetry,
                  [tries = std::make_shared<std::atomic<int>>(0)](
                      const test::TestRetryRequest& request, Call&) {
                      if (++*tries <= request.succeed_after()) {
                          throw Error(grpc::UNAVAILABLE, "not yet");
                      }
                      *tries = 0;
                      return test::Empty();
                  });
    server.Handle(test::TestServiceMethods::TestNonce, [](const test::Empty&, Call& call) {
        test::TestNonceResponse reply;
        // The nonce comes from the call's header, since the request is empty.
        reply.set_nonce(call.Header("zek-nonce"));
        return reply;
    });
    server.Handle(test::TestServiceMethods::TestTool,
                  [](const test::TestToolRequest& request, Call&) {
                      test::TestToolResponse reply;
                      // Returns the input unchanged.
                      reply.set_output(request.input());
                      return reply;
                  });
}

}  // namespace localserver

#include <csignal>
#include <cstdlib>
#include <iostream>

#include "base/Files.h"
#include "localserver/ContentServer.h"
#include "localserver/DiscordNetwork.h"
#include "localserver/Features.h"
#include "localserver/FerroxService.h"
#include "localserver/RelayServer.h"
#include "localserver/Server.h"
#include "localserver/World.h"

/// localserverd AUTHORITY_FILE [CONTENT_FOLDER [PLAYERS_FOLDER [PORT [CONTENT_PORT]]]]
///
/// Keeps the players in their folder. Writes its authority's certificate, prints the platform's and
/// the content's address, one a line, and serves until it is told to end.
int main(int argc, char** argv) {
    if (argc < 2) {
        std::cerr << "usage: localserverd AUTHORITY_FILE [CONTENT_FOLDER [PLAYERS_FOLDER [PORT "
                     "[CONTENT_PORT]]]]\n";
        return 2;
    }
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // inherited by the servers' threads
    try {
        const std::filesystem::path folder = argc > 2 ? argv[2] : "";
        localserver::ContentServer content(folder, argc > 5 ? std::atoi(argv[5]) : 0);
        localserver::Server server(argc > 4 ? std::atoi(argv[4]) : 0);
        if (argc > 3) {
            server.Players.Open(argv[3]);
            server.Get<localserver::World>().Open(argv[3]);
        }
        localserver::AddFeatures(server, content, folder);
        if (argc > 3) {
            server.Get<localserver::DiscordNetwork>().Open(std::filesystem::path(argv[3]) /
                                                           "discord");
        }
        // Clients look for it at the platform's address.
        auto& tokens = server.Get<localserver::FerroxService>();
        const localserver::RelayServer relay(
            "127.0.0.1", server.Port(),
            [&tokens](const std::string& token) { return tokens.Redeem(token); });

        base::WriteFile(argv[1], server.Authority());
        std::cout << server.Url() << "\n" << content.Url("") << std::endl;

        int signal = 0;
        sigwait(&ends, &signal);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "localserverd: " << error.what() << "\n";
        return 1;
    }
}

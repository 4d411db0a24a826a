#include <fcntl.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <iostream>
#include <thread>

#include "base/Exception.h"
#include "base/Files.h"
#include "localserver/AssetsService.h"
#include "localserver/ContentServer.h"
#include "localserver/DiscordNetwork.h"
#include "localserver/Features.h"
#include "localserver/FerroxService.h"
#include "localserver/RelayServer.h"
#include "localserver/Server.h"
#include "localserver/World.h"

namespace {

/// Ends this program as soon as nobody else holds a lock on the file.
void EndWithLastUserOf(const char* file) {
    const int lock = open(file, O_RDONLY | O_CREAT | O_CLOEXEC, 0600);
    if (lock < 0) throw base::Exception("cannot open " + std::string(file));
    std::thread([lock] {
        while (flock(lock, LOCK_EX) != 0 && errno == EINTR) continue;
        kill(getpid(), SIGTERM);
    }).detach();
}

/// Allows as many open files as the system does. Each connection takes one, and without a free one
/// no player can be loaded or stored.
void AllowManyConnections() {
    rlimit files{};
    if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

}  // namespace

///     localserverd [--while FILE] [--open ADDRESS] AUTHORITY_FILE
///                  [CONTENT_FOLDER [PLAYERS_FOLDER [PORT [CONTENT_PORT]]]]
///
/// Writes the certificate of its authority to AUTHORITY_FILE, prints the addresses of the platform
/// and the content server, one per line, and serves until it is terminated. Stores the players in
/// PLAYERS_FOLDER. The authority's key is kept next to its certificate, so that programs that trust
/// this server also trust later ones on the same ports.
///
/// With --while, the server also ends once nobody else holds a lock on FILE.
///
/// With --open, other machines can connect; ADDRESS is the one by which they know this machine.
/// They find the platform's address and the authority's certificate in the content "/join".
int main(int argc, char** argv) {
    const char* used = nullptr;
    std::string address = localserver::Loopback;
    for (; argc > 2 && argv[1][0] == '-'; argc -= 2, argv += 2) {
        if (std::string_view(argv[1]) == "--while") used = argv[2];
        if (std::string_view(argv[1]) == "--open") address = argv[2];
    }
    if (argc < 2) {
        std::cerr << "usage: localserverd [--while FILE] [--open ADDRESS] AUTHORITY_FILE "
                     "[CONTENT_FOLDER [PLAYERS_FOLDER [PORT [CONTENT_PORT]]]]\n";
        return 2;
    }
    AllowManyConnections();
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // inherited by the servers' threads
    try {
        const std::filesystem::path folder = argc > 2 ? argv[2] : "";
        localserver::ContentServer content(folder, argc > 5 ? std::atoi(argv[5]) : 0, address);
        // Clients of an earlier server on the same port reconnect as soon as this one listens.
        const auto prepare = [&](localserver::Server& server) {
            if (argc > 3) {
                server.Players.Open(argv[3]);
                server.Get<localserver::World>().Open(argv[3]);
            }
            localserver::AddFeatures(server, content, folder);
            server.Get<localserver::AssetsService>().PublishAll();
            if (argc > 3) {
                server.Get<localserver::DiscordNetwork>().Open(std::filesystem::path(argv[3]) /
                                                               "discord");
            }
        };
        localserver::Server server(argc > 4 ? std::atoi(argv[4]) : 0, address,
                                   std::filesystem::path(argv[1]).replace_extension("key"),
                                   prepare);
        const auto& world = server.Get<localserver::World>();
        // Clients look for the relay at the platform's address and port.
        auto& tokens = server.Get<localserver::FerroxService>();
        const bool isOpen = address != localserver::Loopback;
        std::vector<std::string> addresses{localserver::Loopback};
        if (isOpen) addresses.push_back(address);
        const localserver::RelayServer relay(
            addresses, server.Port(),
            [&tokens](const std::string& token) { return tokens.Redeem(token); });

        base::WriteFile(argv[1], server.Authority());
        if (isOpen) {
            content.Put("/join", "https://" + address + ":" + std::to_string(server.Port()) + "\n" +
                                     server.Authority());
        }
        std::cout << server.Url() << "\n" << content.Url("") << std::endl;

        if (used) EndWithLastUserOf(used);
        const timespec minute{60, 0};
        while (sigtimedwait(&ends, nullptr, &minute) < 0) world.StoreTime();
        world.StoreTime();
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "localserverd: " << error.what() << "\n";
        return 1;
    }
}

#pragma once

#include <grpcpp/generic/async_generic_service.h>

#include "localserver/Server.h"

namespace localserver {

/// Receives every call to the server and passes it to its handler.
class Service : public grpc::CallbackGenericService {
public:
    explicit Service(Server& server) : _server(server) {}
    grpc::ServerGenericBidiReactor* CreateReactor(
        grpc::GenericCallbackServerContext* context) override;

private:
    Server& _server;
};

}  // namespace localserver

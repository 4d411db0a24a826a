/*
 * Gets Discord tokens from the game's server, passes them to the Discord client, and links or
 * unlinks the player's account. FetchToken sends the request, and HandleTokenResult applies the
 * response: it creates the client if needed, then updates the token or asks the player to
 * authorize again. Authenticate gets that authorization and returns to FetchToken with its code. A
 * session can end while a step waits, hence the repeated checks of session->IsOver.
 */
#include "base/ScopeGuard.h"
#include "platform/core/Root.h"
#include "social/discord/DiscordExceptions.h"
#include "social/discord/DiscordManager.h"
#include "social/services/discord/game/v1/discord.pb.h"

namespace social {

using namespace services::discord::game::v1;
using platform::LogLevel;

base::Task<> DiscordManager::FetchToken(DiscordSessionPtr session,
                                        DiscordAuthorization authorization) {
    const auto hold = Hold();
    // Must be read before the next lines move the code away. Without a code, a failure is only
    // logged.
    const bool isLinking = !authorization.Code.empty();
    try {
        GetTokenRequest request;
        request.set_code(std::move(authorization.Code));
        request.set_code_verifier(std::move(authorization.CodeVerifier));
        request.set_redirect_uri(std::move(authorization.RedirectUri));
        const auto response = co_await _service.GetToken(std::move(request));
        HandleTokenResult(session, response);
    } catch (const std::exception& error) {
        if (isLinking) throw;  // the player expects a result
        Logger().Logf(LogLevel::Warn, "Failed to fetch discord token {0}", error);
    }
}

void DiscordManager::HandleTokenResult(const DiscordSessionPtr& session,
                                       const GetTokenResponse& response) {
    // The settings below belong to the manager, so a late response mustn't change them for the
    // next session.
    if (session->IsOver) return;
    _isAgeRestricted.SetValue(response.age_restricted());
    if (response.age_restricted()) {
        Logger().Log(LogLevel::Info,
                     "player is age restricted, discord sdk will not be initialized");
        return;
    }
    if (!session->Client) {
        session->AppId = response.app_id();
        session->Client = NewClient(session);
        if (!session->Client) {
            Logger().Log(LogLevel::Info, "Discord isn't available on this device");
            return;
        }
        _clientSession.OnNext(session);
        // An observer of the new client may have ended the session.
        if (session->IsOver) return;
    }
    if (!response.id_prefix().empty()) _players.SetPlayerIDPrefix(response.id_prefix());
    if (response.has_rich_presence_update_interval()) {
        _presence.SetInterval(base::ToTicks(response.rich_presence_update_interval()));
    }
    // The token in this response is left unused; the FetchToken call at the end of Authenticate
    // brings the next one.
    if (response.reauth_required()) {
        Logger().Log(LogLevel::Info, "We need to reauth with discord");
        // Don't block the queue, because the player may never answer.
        base::FireAndForget(Authenticate(session), [hold = Hold(), this](const auto& error) {
            Logger().Logf(LogLevel::Warn, "The player hasn't authorized the game again: {0}",
                          error);
        });
        return;
    }
    _lists.SetMaxFriends(response.max_friends());
    base::FireAndForget(UpdateToken(session, response.token()));
}

base::Task<> DiscordManager::UpdateToken(DiscordSessionPtr session, std::string token) {
    const auto hold = Hold();
    const DiscordResult result = co_await session->Client->UpdateToken(std::move(token));
    if (session->IsOver) co_return;
    if (!_results.HandleResult("OnDiscordTokenUpdated", result)) {
        Logger().Logf(LogLevel::Error, "failed to get token {1}:{0}", result.Error,
                      result.ErrorCode);
        co_return;
    }
    Logger().Log(LogLevel::Info, "connecting");
    session->Client->Connect();
    // Connect may already have changed the session. The user and the relationships are read only
    // if the client is ready at this point.
    if (session->IsOver || !session->IsReady) co_return;
    FetchLocalUser();
    _lists.SyncRelationships();
}

base::Task<> DiscordManager::LinkAccount() {
    const auto session = RequireSession();
    if (LocalAccountLinked()) co_return;
    co_await Authenticate(session);
}

base::Task<> DiscordManager::Authenticate(DiscordSessionPtr session) {
    const auto hold = Hold();
    const base::TaskCompletionSource<> askedAgain;
    // Completes the source of an earlier call that is still waiting, which then ends with
    // CancelledError. Only the latest request to the player counts.
    std::exchange(session->AskedAgain, askedAgain).TrySetResult();
    const auto authorization = session->Client->Authorize(session->AppId);
    co_await base::WhenAny(authorization, askedAgain.Task());
    if (session->IsOver || askedAgain.Task().IsDone()) throw base::CancelledError();
    const auto answer = co_await authorization;
    // The code is secret and mustn't be logged.
    Logger().Logf(LogLevel::Info, "authorization ended: {0}, {1}", answer.Result.Error,
                  answer.Value.RedirectUri);
    if (!_results.HandleResult("Authorize", answer.Result)) {
        // HandleResult has logged the failure. A network error is reported as a failed operation,
        // anything else as a cancellation.
        if (answer.Result.Type != DiscordErrorType::NetworkError) throw base::CancelledError();
        throw DiscordOperationFailedException(answer.Result);
    }
    // FetchToken would take an empty code for a request without linking and hide its errors.
    if (answer.Value.Code.empty()) throw base::CancelledError("authorization returned no code");
    _presence.Pause();
    // Runs on exceptions too. A session that is over mustn't restart the timer that
    // DiscordPresence shares with the next one.
    const base::ScopeGuard resume([&] {
        if (!session->IsOver) _presence.Resume();
    });
    co_await FetchToken(session, answer.Value);
}

base::Task<> DiscordManager::UnlinkAccount() {
    const auto hold = Hold();
    const auto session = RequireSession();
    if (!LocalAccountLinked()) co_return;
    _presence.Pause();
    const base::ScopeGuard resume([&] {
        if (!session->IsOver) _presence.Resume();
    });
    const auto unlinked = _service.UnlinkAccount({}).Response();
    // Waits for the end without throwing; the co_await below passes an error on to the caller.
    co_await unlinked.Ended();
    if (unlinked.Error()) {  // only the response may have been lost
        RunAsyncTask([this, session] { return FetchToken(session, {}); });
    }
    HandleTokenResult(session, co_await unlinked);
}

}  // namespace social

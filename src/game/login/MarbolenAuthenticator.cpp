/*
 * Obtains an access token from an OAuth account service, either by renewing a stored refresh token
 * or by opening a web view and exchanging the code that it returns. Both ways send their
 * parameters through RequestTokens, which repeats Post after transient failures, and then through
 * StoreLoginResult, which saves the refresh token for later silent logins. Settings come from the
 * configuration first and can be replaced in Init, which therefore has to run before a login that
 * depends on them. An empty token means that nobody was logged in, while a failed code exchange
 * throws.
 */
#include "game/login/MarbolenAuthenticator.h"

#include <google/protobuf/struct.pb.h>

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/HttpClient.h"
#include "base/Json.h"
#include "base/MainThread.h"
#include "base/Text.h"
#include "base/Unhandled.h"
#include "engine/device/Log.h"
#include "game/login/WebView.h"
#include "game/util/Extensions.h"
#include "platform/core/Root.h"

namespace game {

using namespace std::chrono_literals;
using base::CompositeFormat;
using engine::Log::Error;
using engine::Log::Information;
using platform::KeychainScope;

namespace {

// Applies to one attempt. If all three time out, the waits of 500 ms and 1000 ms between them
// bring a token request to about 91.5 s.
constexpr base::Ticks RequestTimeout = 30s;
constexpr int MaxRequestAttempts = 3;
constexpr base::Ticks BaseRetryDelay = 500ms;
// Reading, storing and logging out must use the same key and scope. Changing either would leave
// existing sign-ins unfound.
constexpr const char* RefreshTokenKey = "mx_refresh_token";

// Serves both the query of the authorization URL and the form body of token requests. Only the
// values are escaped, so keys must not contain reserved characters.
std::string ToQueryParams(const std::vector<std::pair<std::string, std::string>>& parameters) {
    std::vector<std::string> parts;
    for (const auto& [key, value] : parameters) {
        parts.push_back(key + "=" + base::EscapeQuery(value));
    }
    return base::Join(parts, "&");
}

/// Returns the parameters of the URL's query. They are empty if it has none.
base::Json ParseQuery(const std::string& url) {
    base::Json parameters = base::Json::object();
    const size_t query = url.find('?');
    if (query == std::string::npos) return parameters;
    // A part without an equals sign gets an empty value, and the last of several equal names wins.
    // For example, "?code=a+b&x" gives "a+b" for code and an empty text for x.
    for (const std::string_view part : base::Split(std::string_view(url).substr(query + 1), '&')) {
        const size_t equals = part.find('=');
        std::string value;
        if (equals != std::string_view::npos) {
            // Preserve plus signs, which don't stand for spaces here.
            value = base::UnescapeQuery(base::ReplaceAll(part.substr(equals + 1), "+", "%2B"));
        }
        parameters[std::string(part.substr(0, equals))] = value;
    }
    return parameters;
}

// Creates the PKCE secret for one login. 128 characters is the longest verifier that PKCE allows.
std::string GenerateCodeVerifier() {
    constexpr std::string_view alphabet =
        "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ01234567890";
    std::string verifier;
    while (verifier.size() < 128) {
        // The alphabet has 63 entries and 256 / 63 * 63 is 252, so bytes from 252 to 255 are
        // dropped and the loop draws again.
        const auto random = static_cast<unsigned char>(base::RandomBytes(1)[0]);
        // Skip the remaining values, because they would make the first characters more likely.
        if (random < 256 / alphabet.size() * alphabet.size()) {
            verifier += alphabet[random % alphabet.size()];
        }
    }
    return verifier;
}

// A missing member and one that isn't a string both give an empty text, so callers check for
// emptiness instead of catching exceptions.
std::string Text(const base::Json& json, const char* member) {
    const auto found = json.find(member);
    return found != json.end() && found->is_string() ? found->get<std::string>() : "";
}

// A missing setting gives an empty text. The value must be stored as a std::string, because
// any_cast throws for another type, even a string literal's pointer.
std::string Setting(platform::Root& root, const char* name) {
    const auto& settings = root.Config().CustomData;
    const auto found = settings.find(name);
    return found == settings.end() ? "" : std::any_cast<std::string>(found->second);
}

}  // namespace

MarbolenAuthenticator::MarbolenAuthenticator(platform::Root& root)
    : _root(root),
      _baseUrl(Setting(root, BaseUrlSetting)),
      _clientSecret(Setting(root, ClientSecretSetting)) {}

base::Task<> MarbolenAuthenticator::Init(google::protobuf::Struct data) {
    // An absent field keeps the current value. A field that is present but isn't a string gives an
    // empty text and so clears the setting.
    const auto take = [&](const char* name, std::string& setting) {
        const auto found = data.fields().find(name);
        if (found != data.fields().end()) setting = found->second.string_value();
    };
    take("base_url", _baseUrl);
    take("client_id", _clientId);
    take("client_secret", _clientSecret);
    co_return;
}

base::Task<> MarbolenAuthenticator::Logout() {
    const auto keychain = _root.Config().Keychain;
    co_await keychain->Delete(RefreshTokenKey, KeychainScope::Account);
}

base::Task<std::string> MarbolenAuthenticator::Authenicate(bool silent) {
    if (silent) {
        const RefreshResult renewed = co_await TryRefreshTokenLogin();
        // Without a stored token the silent login ends here with an empty result, so a new player
        // doesn't see the page unasked. Any failed renewal of a stored token, transient or not,
        // goes on to the page.
        if (!renewed.Token.empty() || !renewed.HadStoredToken) co_return renewed.Token;
        Information(
            "MX: silent refresh failed for an existing session; escalating to interactive login.");
    }
    co_return co_await InteractiveLogin();
}

base::Task<MarbolenAuthenticator::RefreshResult> MarbolenAuthenticator::TryRefreshTokenLogin() {
    const auto keychain = _root.Config().Keychain;
    const auto refresh = co_await keychain->Read(RefreshTokenKey, KeychainScope::Account);
    if (!refresh || refresh->empty()) co_return RefreshResult{};
    // Set before the request, so that every failure below still reports that a sign-in existed.
    // Authenicate relies on this to choose the interactive login.
    RefreshResult result{.HadStoredToken = true};
    try {
        LoginResponseData response = co_await RequestTokens({{"grant_type", "refresh_token"},
                                                             {"client_id", _clientId},
                                                             {"client_secret", _clientSecret},
                                                             {"refresh_token", *refresh},
                                                             {"redirect_uri", kRedirectUrl}});
        // Saved before the token is handed out, since the service may have replaced the refresh
        // token. If saving throws, the token stays empty and the renewal counts as failed.
        co_await StoreLoginResult(response);
        result.Token = std::move(response.AccessToken);
    } catch (const AuthRequestException& error) {
        if (error.IsTransient) {
            Error(CompositeFormat("Failed to login with refresh token {0}", error));
        } else {
            // The stored token is neither deleted nor changed here. A later login that brings a
            // new refresh token overwrites it.
            Error(
                CompositeFormat("MX refresh token rejected (code {0}): {1}. Keeping token; "
                                "escalating to interactive login.",
                                error.ResponseCode, error.Body));
        }
    } catch (const std::exception& error) {
        Error(CompositeFormat("Failed to login with refresh token {0}", error));
    }
    co_return result;
}

base::Task<std::string> MarbolenAuthenticator::InteractiveLogin() {
    if (_baseUrl.empty()) throw base::InvalidOperationError("No account service is configured");
    // The page's URL carries only the SHA-256 hash of the verifier. The verifier itself follows in
    // the token request, which lets the service check that the same client started the login.
    const std::string verifier = GenerateCodeVerifier();
    const std::string code = co_await OpenInWebview(
        _baseUrl + "/authorize?" +
        ToQueryParams({{"client_id", _clientId},
                       {"response_type", "code"},
                       {"redirect_uri", kRedirectUrl},
                       {"code_challenge_method", "S256"},
                       {"code_challenge", base::ToBase64Url(base::Sha256(verifier))}}));
    // The player cancelled or the page failed. This isn't treated as an exception, and no tokens
    // are requested.
    if (code.empty()) co_return "";
    LoginResponseData response = co_await RequestTokens({{"grant_type", "authorization_code"},
                                                         {"client_id", _clientId},
                                                         {"client_secret", _clientSecret},
                                                         {"code_verifier", verifier},
                                                         {"code", code},
                                                         {"redirect_uri", kRedirectUrl}});
    Information("MX: login returned");
    co_await StoreLoginResult(response);
    co_return response.AccessToken;
}

base::Task<std::string> MarbolenAuthenticator::OpenInWebview(std::string url) {
    Information(std::string("Open ").append(WithoutQuery(url)));
    co_await base::SwitchToMainThread();
    // The handler captures a copy that completes the same task as this object.
    const base::TaskCompletionSource<std::string> code;
    base::Subscription events = WebView::Get().Urls().Subscribe([code](const std::string& url) {
        Information(std::string("url:").append(WithoutQuery(url)));
        // A redirect without a code, for instance after a refusal, also completes the task, but
        // with an empty text. Otherwise the login would wait forever.
        if (url.starts_with(kRedirectUrl)) {
            base::Json parameters = base::Json::object();
            try {
                parameters = ParseQuery(url);
            } catch (const base::FormatError& error) {
                Error(error.what());
            }
            if (!parameters.contains("code")) {
                Error("Failed to get access code " + base::WriteJson(parameters));
            }
            code.TrySetResult(Text(parameters, "code"));
        } else if (url.starts_with(WebView::kErrUrl) || url.starts_with(WebView::kCloseUrl)) {
            Information(std::string("webview err ").append(WithoutQuery(url)));
            // Closing the page must complete the task too, since no redirect will follow.
            code.TrySetResult("");
        }
    });
    // Started only after subscribing, so that no early URL is missed.
    WebView::Get().StartWebView(url, kRedirectUrl);
    const std::string result = co_await code.Task();
    // Ends the subscription first, so URLs reported during closing no longer reach the handler.
    events.End();
    WebView::Get().Close();
    co_return result;
}

base::Task<MarbolenAuthenticator::LoginResponseData> MarbolenAuthenticator::RequestTokens(
    Parameters parameters) {
    const std::string url = _baseUrl + "/token";
    const std::string data = ToQueryParams(parameters);
    for (int attempt = 1;; ++attempt) {
        const auto request = Post(url, data);
        // Waits for the end without throwing. The outcome is then taken inside the try block, and
        // the error remains available for the warning below.
        co_await request.Ended();
        try {
            co_return co_await request;
        } catch (const AuthRequestException& error) {
            // Only transient service failures are repeated. A malformed response raises another
            // exception type and leaves the loop at once.
            if (!error.IsTransient || attempt == MaxRequestAttempts) throw;
        }
        // Doubles with each attempt: 500 ms after the first and 1000 ms after the second. The wait
        // stands outside the handler because C++ doesn't allow co_await in a catch block.
        const base::Ticks delay = BaseRetryDelay * (1 << (attempt - 1));
        engine::Log::Warning(
            CompositeFormat("MX Auth transient failure (attempt {0}/{1}); retrying in {2}ms: {3}",
                            attempt, MaxRequestAttempts, delay / 1ms, request.Error()));
        co_await base::Delay(delay);
    }
}

base::Task<MarbolenAuthenticator::LoginResponseData> MarbolenAuthenticator::Post(std::string url,
                                                                                 std::string data) {
    Information("MX Auth: " + url);
    std::string answer;
    try {
        answer = (co_await base::SendHttp(
                      {.Url = url,
                       .Method = "POST",
                       .Headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
                       .Body = data,
                       .Timeout = RequestTimeout}))
                     .Body;
    } catch (const base::HttpError& error) {
        // Failures without a status, such as a lost connection, count as transient, as do 429 and
        // everything from 500. A 400 or 401 is final, because the same request would be refused
        // again.
        const bool transient =
            error.Failure != base::HttpFailure::Status || error.Status == 429 || error.Status > 499;
        // Don't log the body of a successful response, because it may contain tokens.
        const std::string body = error.Status < 400 ? "" : error.Body;
        Error(CompositeFormat("MX Auth request failed ({0}, code {1}, transient={2}): {3}", error,
                              error.Status, transient, body));
        throw AuthRequestException(error.what(), error.Status, transient, body);
    }
    const base::Json json = base::ParseJson(answer);
    if (!json.is_object())
        throw base::FormatError("The account service's response isn't a JSON object");
    // Missing tokens become empty texts here rather than errors.
    co_return LoginResponseData{Text(json, "access_token"), Text(json, "refresh_token")};
}

base::Task<> MarbolenAuthenticator::StoreLoginResult(LoginResponseData response) {
    // A response may omit the refresh token, in which case the one already stored stays valid for
    // the next renewal.
    if (response.RefreshToken.empty()) co_return;
    const auto keychain = _root.Config().Keychain;
    co_await keychain->Write(RefreshTokenKey, response.RefreshToken, KeychainScope::Account);
}

}  // namespace game

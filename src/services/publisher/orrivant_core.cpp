/*
 * Runs the game's connection to its publisher. The constructor reads the stored files and connects
 * the callbacks; Init then opens a session and starts the work of each frame, the health checks
 * and StartUp. StartUp gets an open response or falls back to the stored one, raises its signals
 * in a fixed order and ends in BecomeReady, after which RunFrames begins to process the queue.
 * Records wait in the queue until PostQueued sends them, or go out directly through PostJson.
 * Losing and regaining focus ends and starts sessions. An offline player skips the server's part
 * and is ready at once.
 */
#include "services/publisher/orrivant_core.h"

#include "engine/device/device.h"
#include "engine/frame/engine.h"
#include "engine/store/store.h"
#include "services/publisher/ad_constants.h"
#include "services/publisher/counters.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_log.h"
#include "services/publisher/parent_publisher.h"

namespace {

// The absence of this file is what marks the first open.
constexpr std::string_view FirstOpenTimeFile = "ORRIVANT_FIRST_OPEN_TIME";
constexpr std::string_view FirstOpenTimestampFile = "FIRST_OPEN_TS";
constexpr std::string_view InstallTimeForCvFile = "INSTALL_TIME_FOR_CV";
constexpr std::string_view UserIdFile = "USER_DB_ID";
constexpr std::string_view OfflineFlagFile = "OFFLINE_FLAG";
constexpr std::string_view TimeSpendFile = "Time_Spend";
constexpr std::string_view TcStringFile = "ORRIVANT_TC_STRING";

constexpr double OpenTimeOutSeconds = 10;
constexpr double FirstHealthCheckSeconds = 1;
// The wait doubles up to its limit: 0.5, 1, 2, 4, 5, 5 seconds and so on.
constexpr double StartingWaitTime = 0.5, MaxWaitTime = 5;

// Nothing if the file is missing or holds no plausible number of milliseconds.
std::optional<std::int64_t> ReadLongFromFile(std::string_view name) {
    constexpr std::int64_t Year9999 = 253'402'300'800'000;
    const std::optional<std::string> text = The<Store>().ReadFile(name);
    if (!text) return {};
    // Zero is accepted; a negative number or one at the limit is not. The caller cannot tell a
    // damaged file from a missing one, except by the error in the log.
    if (std::int64_t value = 0; FromText(*text, value) && value >= 0 && value < Year9999) return value;
    const char* const problem = Trimmed(*text).empty() ? "is null/empty/whitespace" : "contains invalid long";
    OrrivantLog::LogError("ReadLongFromFile", fmt::format("File '{}' {}. Raw: '{}'", name, problem, *text));
    return {};
}

// An id is printable ASCII. Anything else is a damaged file, and would make every record unreadable.
std::string ReadIdFromFile(std::string_view name) {
    const std::string id(Trimmed(The<Store>().ReadFile(name).value_or("")));
    // The test holds whether char is signed or not: a byte above 127 is either negative and below
    // the space, or above the tilde. An empty id passes and stays empty, which callers read as "no
    // user" or "no session".
    return std::ranges::all_of(id, [](char letter) { return letter >= ' ' && letter <= '~'; }) ? id : "";
}

// Any JSON object reads as an OpenResponse, but a real one names the user.
bool HasOpenResponse(const GenericResponse<OpenResponse>& response) {
    return response.ResponseCode == 200 && response.Data && !response.Data->UserId.empty();
}

void SendVersions() {
    const Device& device = The<Device>();
    const VersionData versions{.AppVersion = std::string(device.App.Version),
                               .SdkVersion = std::string(OrrivantSdkVersion),
                               .OsVersion = device.System,
                               .StageVersion = std::string(device.App.Version),  // the engine is part of the game
                               .FendralVersion = std::string(FENDRAL_VERSION)};
    Orrivant::Event("orrivant_sdk_versions_info", -1, Params().CustomString(WriteJson(versions)));
}

// Counts something for as long as it lives, also in a task that ends early.
class ScopedCount {
public:
    explicit ScopedCount(int& count) : count(++count) {}
    ~ScopedCount() { --count; }
    // A copy would count down a second time for a single count up.
    ScopedCount(const ScopedCount&) = delete;
    ScopedCount& operator=(const ScopedCount&) = delete;

private:
    // The counter must outlive this object. PostJson passes a member of the core.
    int& count;
};

}  // namespace

// Members are initialised in the order of their declaration in the class, not in the order written
// here. The last three use bridge, so the class must declare it before them. A missing
// publisher.json leaves the default settings.
OrrivantCore::OrrivantCore(Engine& engine)
    : settings(ReadPublisherSettings(engine.Options().Folders.Data / "publisher.json").value_or(PublisherSettings{})),
      remote(ReadRemoteValues(engine.Options().Folders.Data / "remote.json")),
      queue([this](Scope& scope, const OrrivantRequest& request) { return PostQueued(scope, request); }),
      idfa(bridge->FetchAdId()),
      buildNumber(bridge->GetBuildNumber()),
      firstInstallTime(bridge->GetFirstInstallTime()) {
    // Set first, before the constructor connects anything that could lead to a request.
    The<Network>().TrustedCertificate = settings.TrustedCertificate;
    ReadStoredFiles();
    ConnectCallbacks();
    // A game that is paused and then quits triggers LoseFocus twice. Its check of hasFocus lets
    // only the first through, so the session is reported once.
    engine.Pausing.Connect(Life, [this] { LoseFocus(false); });
    engine.Quitting.Connect(Life, [this] { LoseFocus(true); });
    engine.Resumed.Connect(Life, [this] { GainFocus(); });
}

// Ends the callbacks and tasks bound to Life while all members still exist. They hold a pointer to
// this object and would otherwise outlast the members that they use.
OrrivantCore::~OrrivantCore() { Life.End(); }

// All files are read here, so that no frame waits for the disk.
void OrrivantCore::ReadStoredFiles() {
    Store& store = The<Store>();
    timeSpend = ReadLongFromFile(TimeSpendFile).value_or(0);
    tcString = store.ReadFile(TcStringFile);

    // A damaged file counts as missing here: the start is treated as a first open, and the current
    // time is written as the new install time.
    const std::optional<std::int64_t> firstOpenTime = ReadLongFromFile(FirstOpenTimeFile);
    remote.IsFirstOpen = !firstOpenTime;
    installTime = firstOpenTime.value_or(Timestamp());
    if (!firstOpenTime) {
        store.WriteFile(FirstOpenTimestampFile, ToText(installTime));
        store.WriteFile(InstallTimeForCvFile, ToText(The<Clock>().UtcNow()));
        store.WriteFile(FirstOpenTimeFile, ToText(installTime));
    }

    // An offline player sends nothing, so the stored response, the user's id and the queue stay
    // unread.
    if (IsOnline()) {
        responses.ReadFiles();
        // The user's id has a file of its own, written by SetUserId. The copy in the response is
        // set with it, so that both agree from the start.
        userId = responses.Current.UserId = ReadIdFromFile(UserIdFile);
        // Names a session of an earlier run that lost its connection. SendStartEvents reports it.
        offlineSessionId = ReadIdFromFile(OfflineFlagFile);
        queue.RebuildQueue();
    }
}

void OrrivantCore::ConnectCallbacks() {
    // Binds each handler to Life, so the bridge cannot call into a core that is gone.
    const auto on = [this](const char* name, std::function<void(const std::string&)> run) {
        bridge->Callback(name).Connect(Life, std::move(run));
    };
    const auto sendStatus = [](std::string_view type, const std::string& status) {
        Orrivant::Event(type, -1, Params().Set("status", status));
    };

    on("OnDeepLink", [this](const std::string& url) { OnDeepLink.Raise(url); });
    on("OnWebViewClosed", [this](const std::string& reason) { OnWebViewClosed.Raise(reason); });
    on("TriggerOnOfferUIFetched", [this](const std::string&) { OnOfferUIFetched.Raise(); });
    on("ReferralData",
       [](const std::string& json) { Orrivant::Event("referralData", -1, Params().CustomString(json)); });
    on("ReportSocialTracking", [](const std::string& isEnabled) {
        Orrivant::Event(EqualAnyCase(isEnabled, "true") ? "social_tracking_enabled" : "social_tracking_disabled", -1);
    });
    on("ReceiveNotificationMessage", [](const std::string& text) { OrrivantLog::Log("NOTIFICATION", text); });
    on("ReceiveLocalizedPriceError", [](const std::string& error) { OrrivantLog::LogError("OFFER PRICE", error); });

    // The capture copies sendStatus, because that local is gone by the time the bridge calls.
    on("triggerConsentResult", [=, this](const std::string& status) {
        sendStatus("set_idfa_consent_result", status);
        IdfaConsentResult = status;
    });
    on("setConsentStatus", [=, this](const std::string& status) {
        // Runs the handler above as well, so one status leads to two events and sets both
        // IdfaConsentResult and ConsentStatus.
        bridge->Receive("triggerConsentResult", status);
        sendStatus("idfa_consent_change", status);
        ConsentStatus = status;
    });
    on("sendUiConsentStatus", [=, this](const std::string& status) {
        if (status.empty()) return;
        // Only "denied" is passed on as a result too. Any other status sends the one event below
        // and leaves IdfaConsentResult as it is.
        if (status == "denied") bridge->Receive("triggerConsentResult", status);
        sendStatus("idfa_ui_consent_change", status);
        ConsentStatus = status;
    });

    // The other actions are answers to the gate's questions, and are handled there.
    on("UserConsentAction", [this](const std::string& action) {
        if (action != "RETRY_CONNECTION") return;
        // The game's speed is restored only when the connection is back. The call below then does
        // nothing; otherwise it raises the notice again.
        if (IsConnected()) The<Clock>().SetScale(1);
        ShowNetworkOfflineDialog();
    });
}

// --- The start

void OrrivantCore::Init() {
    OrrivantLog::Log("ORRIVANT", "Initializing SDK...");
    MetaDataUtils::CountRealSession();
    The<Store>().Save();  // the app saves in every frame, but only once its loaders have run
    monitoring.LogBatteryAtSessionStart();
    // Set before StartSession, which copies it into the session's record.
    realSessionId = Timestamp();
    StartSession();
    OnInitialized.Raise();

    // Runs for offline players too, since it also reports changes of the connection.
    RunFrames().Forget();
    if (IsOnline()) {
        RunHealthChecks().Forget();
        StartUp().Forget();
    } else {
        // Without a server there is nothing to wait for. OnOpenResponseUsed, OnStorageRequested
        // and OnOpen are not raised on this path, so code that must also run offline should listen
        // to OnRemoteConfigLoaded.
        SetCrashBaseline();
        BecomeReady();
    }
}

Task<> OrrivantCore::StartUp() {
    const bool hasAnswered = co_await OpenOrFallBack();
    // Placed after the handshake, because the response now in force decides whether there is a
    // wait at all.
    co_await WaitForConnection(Life);
    OnOpenResponseUsed.Raise();

    if (RequestStorage) {
        // The request is under way from here on. What follows decides only whether the start waits
        // for it.
        const Task<> storage = RequestStorage();
        // A server that has just been silent does not hold the start a second time.
        if (hasAnswered && responses.Current.InternalConfig.StorageRemoteEnabled) co_await AnyOf(Life, storage);
    }
    OnStorageRequested.Raise();

    if (CheckPlayer) {
        const bool mayPlay = co_await CheckPlayer();
        // The start ends for good here. OnOpen is not raised and sdkIsReady stays false, so
        // RunFrames leaves the queue unprocessed.
        if (!mayPlay) co_return;
    }
    OnOpen.Raise();

    // Goes before the start events, which report the ids that this gives to the parent publisher.
    StartParentPublisher();
    SendStartEvents();
    if (responses.Current.InternalConfig.DynamicEventsEnabled) milestones.FetchTokenLogicsFromEndpoint(Life).Forget();
    // Comes last, because from now on RunFrames sends what has gathered in the queue.
    BecomeReady();
}

Task<bool> OrrivantCore::OpenOrFallBack() {
    const Clock& clock = The<Clock>();
    const std::int64_t startTimestamp = Timestamp();
    const double startTime = clock.Time(), startRealTime = clock.UnscaledTime();

    SendVersions();
    const Task<bool> handshake = OpenHandshake();
    // Ends with the handshake or after 10 seconds of game time, whichever comes first. A handshake
    // that is still running is not stopped, and its late answer can still arrive.
    co_await Until([&] { return !handshake.IsRunning() || clock.Time() - startTime >= OpenTimeOutSeconds; });
    bool hasSucceeded = false;
    // The task has finished, so this only fetches its result and does not wait.
    if (!handshake.IsRunning()) hasSucceeded = co_await handshake;

    if (hasSucceeded) {
        // Reached after a 204 too, so the stored response is then written again unchanged. The
        // argument is a copy, which lets Use move it back into the same Current.
        UseOpenResponse(responses.Current);
    } else {
        if (responses.Stored()) UseStoredResponse("fallback_open_response");
        // Not awaited: the start goes on, and the id arrives later through SetUserId.
        CreateUser(Life).Forget();
    }
    // The session's record was filled in Init, before this response brought its remote values, so
    // its tag is brought up to date.
    currentSession.UserTag = remote.Tag();
    SetCrashBaseline();

    const std::string json = WriteJson(responses.Current);
    OrrivantLog::Log("OPEN REQUEST", json);
    // The durations are in milliseconds on three clocks. With the game at double speed, a
    // handshake of 3 seconds gives 3000 for "real_duration", 6000 for "game_duration" and 3000 for
    // "real_time_since_startup". "is_using_remote_config" is 1 after a 204 too, and -1 after a
    // fallback.
    Orrivant::Event("open_request", -1,
                    Params()
                        .Set("real_duration", static_cast<double>(Timestamp() - startTimestamp))
                        .Set("game_duration", (clock.Time() - startTime) * 1000)
                        .Set("real_time_since_startup", (clock.UnscaledTime() - startRealTime) * 1000)
                        .Set("is_using_remote_config", hasSucceeded ? 1 : -1)
                        .CustomString(json));
    co_return hasSucceeded;
}

// An answer that comes after the start has gone on still replaces the open response, but is not stored.
Task<bool> OrrivantCore::OpenHandshake() {
    OpenData request;
    request.TcString = tcString;
    // Lets the server answer 204 instead of sending the same response again.
    if (responses.Stored()) request.Hash = responses.Stored()->Hash;

    auto response = co_await Post<OpenResponse>(Life, Endpoint::Open, std::move(request));
    // A 204 has no body, so it is of use only with a stored response. Without one it fails the
    // check below and counts as no answer.
    if (response.ResponseCode == 204 && responses.Stored()) {
        UseStoredResponse("hashed_open_response");
        co_return true;
    }
    if (!HasOpenResponse(response)) co_return false;
    // Only replaces the response in force. Storing it and taking over the user's id are left to
    // OpenOrFallBack, which does so if it is still waiting.
    responses.Current = std::move(*response.Data);
    co_return true;
}

void OrrivantCore::UseStoredResponse(std::string_view eventType) {
    responses.UseStored();
    // A user who was created after the response was stored is the newer one.
    if (userId.empty()) userId = responses.Current.UserId;
    // UseStored has just overwritten this id. With "b" known and "a" stored, both places end as
    // "b"; with none known, both end as "a".
    responses.Current.UserId = userId;
    Orrivant::Event(eventType, -1);
}

void OrrivantCore::UseOpenResponse(OpenResponse response) {
    responses.Use(std::move(response));
    SetUserId(responses.Current.UserId);
}

void OrrivantCore::StartParentPublisher() {
    auto* const parent = Maybe<IQuellmarPublishingOrrivantAdapter>();
    const std::string& gameId = responses.Current.PlayerData.AppId;
    // Without a game id from the server, the parent publisher is not initialised in this run.
    if (!parent || gameId.empty()) return;
    // Both ids are set before Init, so that they are there when it runs.
    parent->QuellmarGameId = gameId;
    parent->TemblaUserId = userId;
    parent->Init();
}

void OrrivantCore::SendStartEvents() {
    const auto* const parent = Maybe<IQuellmarPublishingOrrivantAdapter>();
    Orrivant::Event("pubsdk_status", -1,
                    Params()
                        .Set("quellmar_game_id", parent ? parent->QuellmarGameId : "")
                        .Set("tembla_user_id", parent ? parent->TemblaUserId : "")
                        .Set("has_pubsdk", parent ? 1 : 0)
                        .Set("init_status", remote.Get("tembla_quellmar_publishing_sdk_enabled", true) ? 1 : 0));
    // Also empty if this run has already shown the offline notice. The file then names the current
    // session and must not be cleared below.
    if (offlineSessionId.empty()) return;
    // The exchange empties the member while it is read, so the session is reported once.
    Orrivant::Event("previous_offline_session", -1, Params().Set("sessionId", std::exchange(offlineSessionId, {})));
    The<Store>().WriteFile(OfflineFlagFile, "");
}

void OrrivantCore::BecomeReady() {
    // Set before the signal, so that its listeners already find the core ready.
    sdkIsReady = true;
    OnRemoteConfigLoaded.Raise();
}

void OrrivantCore::SetCrashBaseline() const {
    CrashContext::SetKey("sdk_version", std::string(OrrivantSdkVersion));
    // An empty id or tag sets no key, so a crash report lacks the key rather than showing a blank.
    if (!userId.empty()) CrashContext::SetKey("user_id", userId);
    CrashContext::SetKey("session_id", ToText(SessionId()));
    CrashContext::SetKey("install_time", ToText(installTime));
    CrashContext::SetKey("total_time_spent", ToText(timeSpend));
    if (!remote.Tag().empty()) CrashContext::SetKey("user_tag", remote.Tag());
}

// --- The player

Task<std::optional<OpenResponse>> OrrivantCore::CreateUser(Scope& scope) {
    NewUserRequest request;
    request.TcString = tcString;
    FillBaseData(request);
    // Has to follow FillBaseData, which sets the locale; this request goes without one.
    request.Locale.clear();
    auto response = ParseResponse<OpenResponse>(co_await PostJson(scope, Endpoint::User, WriteJson(request)));
    if (HasOpenResponse(response)) {
        SetUserId(response.Data->UserId);
        // When the start has fallen back, this answer may come after StartParentPublisher has
        // passed on an older id or an empty one, so it is passed on here again.
        if (auto* parent = Maybe<IQuellmarPublishingOrrivantAdapter>()) parent->TemblaUserId = userId;
        // The caller gets the whole response, but only the user's id has been taken over from it.
        co_return std::move(response.Data);
    }
    const std::string error =
        response.IsError() ? "Error on fetching user id: " + response.ErrorMessage
                           : fmt::format("Failed to get or create user. Response code: {}", response.ResponseCode);
    OrrivantLog::LogError("COMPLIANCE", "Error on new user creation: " + error);
    co_return std::nullopt;
}

Task<bool> OrrivantCore::EnsureUser(Scope& scope) {
    if (userId.empty()) co_await CreateUser(scope);
    // Looks at userId and not at CreateUser's result, so an id that came another way during the
    // wait counts as well.
    co_return !userId.empty();
}

void OrrivantCore::SetUserId(std::string id) {
    // An empty id must not erase a known one, neither here nor in the file.
    if (id.empty()) return;
    userId = responses.Current.UserId = std::move(id);
    The<Store>().WriteFile(UserIdFile, userId);
    CrashContext::SetKey("user_id", userId);
}

const std::string& OrrivantCore::Idfv() const { return The<Device>().Id; }

void OrrivantCore::SetAttributionId(const std::string& id) {
    if (id.empty() || id == attributionId) return;
    attributionId = id;
    CrashContext::SetKey("attribution_id", id);
}

void OrrivantCore::SetTcString(std::string text) {
    tcString = text;
    The<Store>().WriteFile(TcStringFile, std::move(text));
}

int OrrivantCore::DaysSinceFirstInstall() const {
    // Whole days of 86,400,000 milliseconds, rounded down: 23 hours give 0 and 47 hours give 1.
    // Calendar days play no part.
    return static_cast<int>((Timestamp() - firstInstallTime) / 86'400'000);
}

// With the default of 1 the first 24 hours are free of ads. A value of 3 covers days 0, 1 and 2,
// and 0 means no such period.
bool OrrivantCore::CheckAdFreePeriod() const { return DaysSinceFirstInstall() < remote.Get("ad_free_days", 1); }

// --- Sessions

void OrrivantCore::StartSession() {
    currentSession = {};
    // The start time serves as the session's id, so it must be set before FillBaseData copies that
    // id into the record.
    currentSession.StartTime = Timestamp();
    FillBaseData(currentSession);
}

void OrrivantCore::LoseFocus(bool isQuitting) {
    if (SessionId() == 0) return;  // the game ends before Init, so no time was spent
    // A second loss without a gain in between ends here, so its time is not added twice.
    if (!std::exchange(hasFocus, false)) return;
    OrrivantLog::Log("APP STATE", "Focus Lost - Flow Start");
    focusLostTime = The<Clock>().UnscaledTime();
    // The clock may have been set back during the session. One that began at 10:00 and ends at
    // 9:50 adds 0 rather than taking off ten minutes.
    timeSpend += std::max<std::int64_t>(Timestamp() - SessionId(), 0);
    The<Store>().WriteFile(TimeSpendFile, ToText(timeSpend));
    milestones.SendTimeSpendEvents(GetTimeSpentInMinutes());
    monitoring.LogBatteryAtSessionEnd();

    if (IsOnline()) {
        // The session keeps the other common fields that it got when it started.
        currentSession.Lang = GetIsoCode(The<Device>().Speaks());
        currentSession.UserTag = remote.Tag();
        currentSession.RealTimeSinceStartUp = static_cast<float>(The<Clock>().UnscaledTime());
        currentSession.ConsentStatus = ConsentStatus;
        currentSession.EndTime = Timestamp();
        // Goes in as finished text, because StartSession has already filled its common fields.
        AddJsonToQueue(Endpoint::Session, WriteJson(currentSession));
        AddToQueue(Endpoint::Monitoring, monitoring.CreateMonitoringData());

        // A game that quits hears no answers, so it would send again at the next start what it posted now.
        if (!isQuitting) queue.ProcessQueues(responses.Current.InternalConfig.RequestLogicEnabled);
        // Done for a pause too, because the system may end a paused app without further notice,
        // and what has not been saved would be lost.
        queue.SaveQueues();
    }
    OnFocusLost.Raise();
    OrrivantLog::Log("APP STATE", "Focus Lost Flow End");
}

void OrrivantCore::GainFocus() {
    // Ignores a resume that follows no loss of focus, such as one right after the start.
    if (std::exchange(hasFocus, true)) return;
    OnApplicationFocusTrue.Raise();
    CrashContext::SetKey("total_time_spent", ToText(timeSpend));
    StartSession();

    // After 200 seconds away there is a new session within the same real session, and the records'
    // numbering goes on. After 400 seconds, with the default interval, a new real session begins
    // and the numbering restarts at 0.
    if (The<Clock>().UnscaledTime() - focusLostTime > responses.Current.InternalConfig.FocusInterval) {
        MetaDataUtils::CountRealSession();
        eventOrder = 0;
        realSessionId = SessionId();
        CrashContext::SetKey("current_session_count", ToText(MetaDataUtils::TotalSessionCount.Get()));
        OnRealSessionStarted.Raise();
    }
    OrrivantLog::Log("APP STATE", "Focus Gained");
    queue.ResetTries();
    if (IsOnline()) bridge->AskForIntent();
}

// --- Requests

Task<> OrrivantCore::RunFrames() {
    while (true) {
        co_await EndOfFrame();
        const InternalConfig& config = responses.Current.InternalConfig;
        // Turning monitoring off also stops OnInternetConnectionChanged, not just the samples.
        if (sdkIsReady && config.MonitoringEnabled) {
            if (IsConnected() != lastInternetState) {
                lastInternetState = !lastInternetState;
                OrrivantLog::Log("INTERNET CONNECTION", fmt::format("Connection State Changed: {}",
                                                                    lastInternetState ? "Connected" : "Disconnected"));
                OnInternetConnectionChanged.Raise(lastInternetState);
            }
            if (IsOnline()) monitoring.SampleFrame(config.MemoryUsageEnabled);
        }
        // Until the core is ready, records only gather. Without focus nothing is started here,
        // since LoseFocus has made its own last pass.
        if (sdkIsReady && hasFocus) queue.ProcessQueues(config.RequestLogicEnabled);
        // Stands outside the condition, so that records are saved even if the core never becomes
        // ready.
        queue.SaveIfDue();
    }
}

// The checks keep the period that was in force at the start, and do not wait for a slow answer.
Task<> OrrivantCore::RunHealthChecks() {
    const double period = health.RetryPeriod;
    co_await Seconds(FirstHealthCheckSeconds, Time::Real);
    while (true) {
        CheckApiHealth().Forget();
        co_await Seconds(period, Time::Real);
    }
}

Task<> OrrivantCore::CheckApiHealth() {
    const auto response = ParseResponse<HealthCheckResponse>(co_await PostJson(Life, Endpoint::HealthCheck, ""));
    // No HTTP status means that no answer came. That says nothing about the server's health, so
    // the circuit breaker stays as it was.
    if (response.ResponseCode == 0) co_return;
    // Every status but 200 turns the breaker on, and the next 200 turns it off again.
    queue.CircuitBreakerEnabled = response.ResponseCode != 200;
    if (response.ResponseCode == 200 && response.Data) health = *response.Data;
}

Task<> OrrivantCore::WaitForConnection(Scope&) {
    if (!responses.Current.InternalConfig.ReachabilityCheckEnabled) co_return;
    // Raises the notice once, before the loop, and does nothing if there is a connection.
    ShowNetworkOfflineDialog();
    // In real time, because the game's may run faster or stand still.
    for (double wait = StartingWaitTime; !IsConnected(); wait = std::min(2 * wait, MaxWaitTime)) {
        co_await Seconds(wait, Time::Real);
    }
}

void OrrivantCore::ShowNetworkOfflineDialog() {
    // An offline player is not told of a lost connection.
    if (IsConnected() || !IsOnline()) return;
    OrrivantLog::LogError("NETWORK", "No internet connection detected");
    CrashContext::SetKey("last_offline_session", ToText(SessionId()));
    offlineSessionId.clear();  // the file now names this session, which the next start reports
    The<Store>().WriteFile(OfflineFlagFile, ToText(SessionId()));
    OnOfflineNoticeNeeded.Raise();
}

void OrrivantCore::FillBaseData(BaseData& record) {
    const Device& device = The<Device>();
    const Clock& clock = The<Clock>();
    record.Idfa = idfa;
    record.Idfv = device.Id;
    record.Bundle = device.App.Identifier;
    record.Lang = GetIsoCode(device.Speaks());
    record.AppVersion = device.App.Version;
    record.BuildNumber = buildNumber;
    record.DeviceCpuArch = GetDeviceCpuArch(device.Processor);
    record.OsVersion = device.System;
    record.SdkVersion = OrrivantSdkVersion;
    record.FendralVersion = FENDRAL_VERSION;
    record.DeviceModel = device.Model;
    record.UserTag = remote.Tag();
    record.CreateDate = Timestamp();
    record.SessionId = SessionId();
    record.RealSessionId = realSessionId;
    record.RealTimeSinceStartUp = static_cast<float>(clock.UnscaledTime());
    record.FirstInstallTime = firstInstallTime;
    record.InstallTime = installTime;
    // The difference between local time and UTC, taken anew for each record, so it follows a
    // change of time zone during the game.
    record.TimezoneOffset = TimezoneOffsetText(clock.LocalNow() - clock.UtcNow());
    record.UserId = record.OrrivantId = userId;
    record.ConsentStatus = ConsentStatus;
    // Each filled record uses up a number, also those of sessions and new users, so the order runs
    // across all kinds of records.
    record.Order = eventOrder++;
    record.MirrorData = responses.Current.MirrorData;
    record.Adid = attributionId;
    record.NetworkName = Campaign.NetworkName;
    record.CampaignName = Campaign.CampaignName;
    record.AdgroupName = Campaign.AdGroupName;
    record.CreativeName = Campaign.CreativeName;
    record.UaCost = Campaign.UaCost;
    record.Locale = bridge->GetLocale();
}

void OrrivantCore::AddJsonToQueue(Endpoint to, std::string record, std::string eventType) {
    const EndpointRow& row = RowOf(to);
    // Direct endpoints are served by PostJson. Queueing for one is a programming error and fails
    // loudly.
    if (row.Delivery == Delivery::Direct) Fail<ArgumentError>("{} is not a queued endpoint", row.Path);
    // The row holds a pointer to a member of the settings, so the table chooses which host to use
    // and the settings supply its address.
    queue.AddToQueue({.Url = fmt::format("{}{}", settings.*row.Host, row.Path),
                      .Data = std::move(record),
                      .Target = to,
                      .EventType = std::move(eventType)});
    // Also the check that CloseStoredQuestion relies on: true only if there is a stored response
    // and this endpoint answers a question in it that is still open.
    if (responses.StoredAsks(to)) {
        queue.SaveQueues();  // first, so that a kill does not leave the question closed and the answer lost
        responses.CloseStoredQuestion(to);
    }
}

Task<PublisherResponse> OrrivantCore::PostQueued(Scope& scope, const OrrivantRequest& request) {
    co_await WaitForConnection(scope);
    // Host and path are looked up again by the target, not taken from the request's Url, so a
    // record left from an earlier run goes to the host that is set now.
    const EndpointRow& row = RowOf(request.Target);
    // The envelope names the session that sends, while the record inside keeps the one that made
    // it. IsFail marks a record that the server has already answered: after a 500 it is true,
    // after no answer at all, code 0, it is false.
    const OrrivantData envelope{.Data = request.Data,
                                .CurrentSessionId = SessionId(),
                                .IsOffline = request.IsOffline,
                                .IsFail = request.StatusCode > 0};
    SignedRequest post{.Host = settings.*row.Host,
                       .Path = std::string(row.Path),
                       .Body = WriteJson(envelope),
                       .TimeOut = row.TimeOut,
                       .EventType = request.EventType};
    co_return co_await SendSigned(scope, std::move(post), settings);
}

Task<PublisherResponse> OrrivantCore::PostJson(Scope& scope, Endpoint to, std::string record, PostOptions options) {
    // The start goes on without a slow handshake, so that one does not keep the core busy.
    std::optional<ScopedCount> underWay;
    // The count lasts until this coroutine ends, so the wait for the answer is included.
    if (to != Endpoint::Open) underWay.emplace(postsUnderWay);

    const EndpointRow& row = RowOf(to);
    // The options win where they are set; otherwise the endpoint's row decides on host and
    // time-out. The suffix is added to the row's path, not put in its place.
    SignedRequest post{.Host = settings.*(options.Host ? options.Host : row.Host),
                       .Path = std::string(row.Path) + options.PathSuffix,
                       .Body = WriteJson(OrrivantData{.Data = std::move(record), .CurrentSessionId = SessionId()}),
                       .TimeOut = options.TimeOut.value_or(row.TimeOut)};
    co_return co_await SendSigned(scope, std::move(post), settings);
}

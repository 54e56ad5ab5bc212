// The publisher's client: the handshake with its server, the open response, the sessions and the queue of records.
// Without publisher.json the game is an offline player: the core is ready at once, and sends and queues nothing.
//
//     core.AddToQueue(Endpoint::TosAccept, BaseData{});
//     const auto response = co_await core.Post<SettingsResponse>(life, Endpoint::Settings, BaseData{});
//
// Both fill the record's common fields. Events are sent with the functions of orrivant.h.
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>

#include "app/config/remote_values.h"
#include "base/tasks/signal.h"
#include "services/publisher/endpoints.h"
#include "services/publisher/ltv_manager.h"
#include "services/publisher/milestones.h"
#include "services/publisher/monitoring.h"
#include "services/publisher/open_responses.h"
#include "services/publisher/orrivant_log.h"
#include "services/publisher/platform_bridge.h"
#include "services/publisher/push.h"
#include "services/publisher/request_queue.h"
#include "services/publisher/transport.h"
#include "services/publisher/user_state.h"

class Engine;

// What one post does differently from its endpoint's row.
struct PostOptions {
    std::optional<float> TimeOut;
    std::string PathSuffix;  // as "/7/claim"
    std::string PublisherSettings::* Host = nullptr;
};

// The advertisement that brought the player.
struct CampaignData {
    std::string NetworkName, CampaignName, AdGroupName, CreativeName;
    double UaCost = 0;
};

class OrrivantCore {
public:
    // Reads publisher.json, remote.json and the stored files. It also provides RemoteValues, OrrivantAndroid,
    // CrashContext, UserStateManager, LtvManager, MonitoringUtils, TemblaEventUtils and OrrivantPushOrrivantManager.
    explicit OrrivantCore(Engine& engine);
    ~OrrivantCore();

    // Starts the handshake. The other services of the publisher connect to the signals below before this.
    void Init();

    // --- The start, in its order. An offline player raises only OnInitialized and OnRemoteConfigLoaded, inside Init.

    Signal<> OnInitialized;                  // the handshake starts
    Signal<> OnOpenResponseUsed;             // the open response and its remote values are in force
    std::function<Task<>()> RequestStorage;  // waited for if the response enables remote storage
    Signal<> OnStorageRequested;
    std::function<Task<bool>()> CheckPlayer;  // waited for; false (an update is needed) ends the start
    Signal<> OnOpen;                          // the terms may be shown; the start does not wait for the player
    Signal<> OnRemoteConfigLoaded;            // the core is ready

    // --- Afterwards

    Signal<> OnFocusLost;  // also at the end of the game
    Signal<> OnApplicationFocusTrue;
    Signal<> OnRealSessionStarted;  // after a long time away
    Signal<bool> OnInternetConnectionChanged;
    Signal<> OnOfflineNoticeNeeded;  // its button answers with the action "RETRY_CONNECTION"
    Signal<> OnLevelCompleted;
    Signal<> OnNotificationOpened;
    Signal<> OnOfferUIFetched;
    Signal<const std::string&> OnDeepLink, OnWebViewClosed;

    bool IsOnline() const { return !settings.ApiHost.empty(); }
    bool IsReady() const { return sdkIsReady; }
    bool IsIdle() const { return sdkIsReady && queue.Waiting() == 0 && postsUnderWay == 0; }
    const PublisherSettings& Settings() const { return settings; }  // all empty for an offline player
    bool HasHost(Endpoint endpoint) const { return !(settings.*RowOf(endpoint).Host).empty(); }
    const RequestQueue& Queue() const { return queue; }
    const HealthCheckResponse& Health() const { return health; }  // the last good answer, or the defaults

    const OpenResponse& GetOpenResponse() const { return responses.Current; }
    void UseOpenResponse(OpenResponse response);  // puts it in force, with its remote values, and stores it

    // --- The player

    const std::string& UserId() const { return userId; }
    // Asks the server for the player's user, and stores the id. Nothing if that fails; the old id then stays.
    Task<std::optional<OpenResponse>> CreateUser(Scope& scope);
    Task<bool> EnsureUser(Scope& scope);  // creates one only if no id is known

    const std::string& Idfa() const { return idfa; }
    const std::string& Idfv() const;
    const std::string& AttributionId() const { return attributionId; }
    void SetAttributionId(const std::string& id);
    CampaignData Campaign;
    std::string ConsentStatus = "NotDetermined";   // the answer to the phone's tracking prompt
    std::optional<std::string> IdfaConsentResult;  // the prompt's last result; nothing while it is awaited

    const std::optional<std::string>& GetTcString() const { return tcString; }
    void SetTcString(std::string text);

    // --- Times, in Unix milliseconds

    const SessionData& GetCurrentSession() const { return currentSession; }
    std::int64_t SessionId() const { return currentSession.StartTime; }
    std::int64_t RealSessionId() const { return realSessionId; }
    std::int64_t InstallTime() const { return installTime; }
    std::int64_t TimeSpend() const { return timeSpend; }  // in the foreground, during all finished sessions
    std::int64_t GetTimeSpentInMinutes() const { return timeSpend / 60'000; }
    int DaysSinceFirstInstall() const;
    bool CheckAdFreePeriod() const;

    // --- Requests

    void FillBaseData(BaseData& record);  // takes the next order number

    template <std::derived_from<BaseData> Record>
    void AddToQueue(Endpoint to, Record record, std::string eventType = {}) {
        if (!IsOnline()) return;
        FillBaseData(record);
        AddJsonToQueue(to, WriteJson(record), std::move(eventType));
    }

    // Without a host for the endpoint the answer is an error, at once.
    template <class T, std::derived_from<BaseData> Record>
    Task<GenericResponse<T>> Post(Scope& scope, Endpoint to, Record record, PostOptions options = {}) {
        FillBaseData(record);
        PublisherResponse response = co_await PostJson(scope, to, WriteJson(record), std::move(options));
        co_return ParseResponse<T>(std::move(response));
    }
    Task<PublisherResponse> PostJson(Scope& scope, Endpoint to, std::string record, PostOptions options = {});

    void ShowNetworkOfflineDialog();  // does nothing while the device is connected

    void SetCrashBaseline() const;

    Scope Life{"publisher"};

private:
    void ReadStoredFiles();
    void ConnectCallbacks();

    Task<> StartUp();
    Task<bool> OpenOrFallBack();
    Task<bool> OpenHandshake();
    void UseStoredResponse(std::string_view eventType);
    void StartParentPublisher();
    void SendStartEvents();
    void BecomeReady();
    void SetUserId(std::string id);

    void StartSession();
    void LoseFocus(bool isQuitting);
    void GainFocus();

    Task<> RunFrames();
    Task<> RunHealthChecks();
    Task<> CheckApiHealth();
    Task<> WaitForConnection(Scope& scope);
    void AddJsonToQueue(Endpoint to, std::string record, std::string eventType = {});
    Task<PublisherResponse> PostQueued(Scope& scope, const OrrivantRequest& request);

    const PublisherSettings settings;
    Provided<RemoteValues> remote;
    Provided<CrashContext> crashContext;
    Provided<UserStateManager> userState;
    Provided<LtvManager> lifetimeValue;
    const std::unique_ptr<OrrivantAndroid> bridge = MakeOrrivantAndroidOnDesk();
    const Provide<OrrivantAndroid> bridgeHere{*bridge};
    Provided<MonitoringUtils> monitoring;
    Provided<TemblaEventUtils> milestones{*this};
    Provided<OrrivantPushOrrivantManager> push{*this, *bridge};
    RequestQueue queue;

    OpenResponses responses{remote};
    std::string userId, idfa, buildNumber, attributionId;
    std::string offlineSessionId;  // of an earlier run that showed the offline notice
    std::optional<std::string> tcString;

    SessionData currentSession;
    std::int64_t realSessionId = 0, firstInstallTime = 0, installTime = 0, timeSpend = 0;
    int eventOrder = 0;
    double focusLostTime = 0;

    HealthCheckResponse health;
    int postsUnderWay = 0;
    bool sdkIsReady = false, hasFocus = true, lastInternetState = true;
};

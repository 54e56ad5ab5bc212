// The gate before the game's loaders: the studio's logo, the legal questions and the consent kit. It also owns
// everything else that the player sees of the publisher. An offline player passes it at once.
#pragma once

#include "engine/canvas/canvas.h"
#include "services/publisher/consent/consent_manager.h"
#include "services/publisher/gate/compliance_manager.h"
#include "services/publisher/popups/popup_manager.h"
#include "services/publisher/popups/social_integration.h"
#include "services/publisher/popups/store_review.h"

class OrrivantUI {
public:
    explicit OrrivantUI(OrrivantCore& core);

    void Init();  // shows the logo; call it once the templates are loaded, and before the core's Init

    Task<> Passed() const { return passed.Asked(); }  // completes when the game may load
    GateStep Step() const;

private:
    // Takes the answer to the phone's own prompt about tracking. Android and the desktop have no such prompt.
    void LoadGameSceneWithCmp(std::optional<std::string_view> idfaResult);
    void OnConsentInitialized(bool isInitialized, bool shouldCollectConsent);
    void SetAttributionThirdPartySharingOptions() const;
    Task<> LoadGameScene(Scope& scope);
    bool IsEea() const;

    OrrivantCore& core;
    Canvas canvas;
    View* loaderUI = nullptr;
    double startTime = 0;
    bool isAskingForConsent = false;
    Answer<> passed;

    Provided<OrrivantPopupManager> popups;
    Provided<OrrivantConsentManager> consent;
    Provided<OrrivantComplianceManager> compliance;
    Provided<OrrivantSocialIntegration> social;
    Provided<OrrivantStoreReview> review;
    Scope life{"publisher gate"};
};

/*
 * Declares what a game must provide so that LegalModule can question the player and report
 * results. The questions are asynchronous: the module's flow waits, frame by frame, until one of
 * the callbacks it passed is called, so an implementation must answer each question in the end.
 */
#pragma once

#include "publisher/legal/LegalRecords.h"

#include <functional>

namespace Corvane {

// Asks the player the questions of a LegalModule, and stores the answers.
class ILegalPlugin {
public:
    virtual ~ILegalPlugin() = default;

    virtual void RequestPlayerAge(std::function<void(int32_t age)> callback) = 0;
    virtual void RequestConsent(bool underAge, std::function<void()> callback) = 0;
    virtual void RequestConsent(bool underAge, std::function<void()> accept,
                                std::function<void()> reject) = 0;
    virtual void OnDataChange(const RequestAccessData& newDataToSave) = 0;
    // Called as the last step of a completed flow.
    virtual void OnAccessGranted(bool restrictedAdsMode) = 0;
    // The flag is true after a refusal or an opt-out, and false after a change of age.
    virtual void OnAccessRevoked(bool dueToOptOut) = 0;
    virtual std::string GetLegalDocumentsFileURL() const = 0;
};

// The same for an application with personalised adverts.
class IAdLegalPlugin {
public:
    using AdType = Zephrun::AdType;

    virtual ~IAdLegalPlugin() = default;

    virtual void RequestAdImprovementConsent(std::function<void()> accept, std::function<void()> reject) = 0;
    virtual void RequestAdImprovementConfirmation(std::function<void()> accept,
                                                  std::function<void()> cancel) = 0;
    virtual void RequestAdType(std::function<void(AdType)> accept, std::function<void()> cancel) = 0;
    // Called only when the new type differs from the one that was reset before it.
    virtual void OnAdTypeSelectionChanged(AdType adType) = 0;
};

} // namespace Corvane

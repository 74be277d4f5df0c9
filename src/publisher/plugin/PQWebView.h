#pragma once

#include "core/events/FastAction.h"
#include "core/systems/MonoSingleton.h"
#include "platform/drawing/Color.h"

#include <functional>

namespace Corvane {

using Zephrun::MonoSingleton;

// The look of a web view's title bar.
struct WebViewTitleBar {
    Color Bar;
    Color Title;
    std::string Text;
    bool IsCloseButtonLeft = false;
    bool IsCloseButtonCross = false;
};

// Shows the pages of a PQWebView.
class IPQWebViewNativeBridge {
public:
    virtual ~IPQWebViewNativeBridge() = default;

    // Called first. A native web view sends its messages to this component.
    virtual void Initialise(Component& componentOwner) = 0;
    virtual void ConfigureTitleBar(const WebViewTitleBar& titleBar) = 0;
    virtual void ConfigureWebView(Color background, bool showSystemNavigation) = 0;
    virtual void PrepareWebViewHeaderField(std::string_view field, std::string_view value) = 0;
    // The separator stands between the parts of a message.
    virtual void OpenWebView(const std::string& url, bool showTitleBar, std::string_view exitCommand,
                             bool allowExternalLinks, char messageSeparator) = 0;
    virtual void OpenWebViewWithHTML(std::string_view html, std::string_view baseURL, bool showTitleBar,
                                     std::string_view exitCommand, char messageSeparator) = 0;
};

// Shows web pages to the player. This edition has no web view of its own, so they open in the device's
// browser, which ignores the look.
class PQWebView : public MonoSingleton<PQWebView> {
    REFLECTED
public:
    static constexpr char AnalyticsParamsSeparator = ',';
    using ExitAction = std::function<void(const std::string& exitCode)>;
    // These receive a page's address and the two times of a view.
    using PageViewedHandlers =
        Zephrun::FastAction<const std::string&, const std::string&, const std::string&>;

    static PageViewedHandlers& OnPageViewedAnalytics();

    void ConfigureTitleBar(const WebViewTitleBar& titleBar) { Bridge().ConfigureTitleBar(titleBar); }
    void ConfigureWebView(Color background, bool showSystemNavigation) {
        Bridge().ConfigureWebView(background, showSystemNavigation);
    }
    void PrepareWebViewHeaderField(std::string_view field, std::string_view value) {
        Bridge().PrepareWebViewHeaderField(field, value);
    }
    void OpenWebView(const std::string& url, bool showTitleBar, std::string_view exitCommand,
                     bool allowExternalLinks, ExitAction exitCallback);
    // Relative addresses in the page start at `baseURL`.
    void OpenWebViewWithHTML(std::string_view html, std::string_view baseURL, bool showTitleBar,
                             std::string_view exitCommand, ExitAction exitCallback);

protected:
    void OnCreate() override;

private:
    IPQWebViewNativeBridge& Bridge(); // creates it on first use

    // Messages from a native web view.
    void Native_WebViewClosed(const std::string& exitCode);
    void Native_PageViewedAnalytics(const std::string& urlWithTimestamps);

    bool m_initialiseOnBoot = true;
    std::shared_ptr<IPQWebViewNativeBridge> m_webViewNativeBridge;
    ExitAction m_exitCallback; // of the page that is open
};

} // namespace Corvane

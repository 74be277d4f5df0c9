#pragma once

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

    virtual void ConfigureTitleBar(const WebViewTitleBar& titleBar) = 0;
    virtual void ConfigureWebView(Color background, bool showSystemNavigation) = 0;
    virtual void PrepareWebViewHeaderField(std::string_view field, std::string_view value) = 0;
    virtual void OpenWebView(const std::string& url, bool showTitleBar, std::string_view exitCommand,
                             bool allowExternalLinks) = 0;
    virtual void OpenWebViewWithHTML(std::string_view html, std::string_view baseURL, bool showTitleBar,
                                     std::string_view exitCommand) = 0;
};

// Shows web pages to the player. This edition has no web view of its own, so they open in the device's
// browser, which ignores the look.
class PQWebView : public MonoSingleton<PQWebView> {
    REFLECTED
public:
    using ExitAction = std::function<void(const std::string& exitCode)>;
    // Receives a page's address and the two times of a view.
    using PageViewedAction =
        std::function<void(const std::string& url, const std::string& start, const std::string& end)>;

    static void AddOnPageViewedAnalytics(PageViewedAction action);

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

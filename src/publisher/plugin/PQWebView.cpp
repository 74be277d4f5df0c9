#include "publisher/plugin/PQWebView.h"

#include "core/log/PQOutput.h"
#include "platform/device/Device.h"
#include "platform/files/Files.h"
#include "platform/text/Parse.h"

namespace Corvane {

using Zephrun::PQOutput;

DESCRIBE(PQWebView, MonoSingleton<PQWebView>, Native_WebViewClosed, Native_PageViewedAnalytics,
         m_initialiseOnBoot)

namespace {

struct PageViewedListeners {
    PQWebView::PageViewedHandlers List;
};

// Ends the address with a slash, and removes doubled slashes after the scheme.
std::string CleanBaseUrl(std::string_view baseURL) {
    const std::size_t scheme = baseURL.find("://");
    const std::size_t pathStart = scheme == std::string_view::npos ? 0 : scheme + 3;
    std::string url(baseURL);
    const auto areSlashes = [](char a, char b) { return a == '/' && b == '/'; };
    url.erase(std::unique(url.begin() + pathStart, url.end(), areSlashes), url.end());
    if (!url.ends_with('/')) url.push_back('/');
    return url;
}

void InsertAfterEach(std::string& text, std::string_view marker, std::string_view insertion) {
    for (std::size_t at = text.find(marker); at != std::string::npos; at = text.find(marker, at)) {
        at += marker.size();
        text.insert(at, insertion);
        at += insertion.size();
    }
}

// Opens every page in the device's browser.
class PQWebViewNativeBridge : public IPQWebViewNativeBridge {
public:
    void Initialise(Component&) override {}
    void ConfigureTitleBar(const WebViewTitleBar&) override {}
    void ConfigureWebView(Color, bool) override {}
    void PrepareWebViewHeaderField(std::string_view, std::string_view) override {}
    void OpenWebView(const std::string& url, bool, std::string_view, bool, char) override {
        Device::OpenLink(url);
    }
    void OpenWebViewWithHTML(std::string_view html, std::string_view baseURL, bool, std::string_view,
                             char) override {
        std::string page(html);
        for (const std::string_view marker : {"<img src=\"", "<script src=\"", "<link href=\""})
            InsertAfterEach(page, marker, CleanBaseUrl(baseURL));
        const std::string path = Files::TemporaryFolder() + "/tempWebView.html";
        Files::WriteWhole(path, page);
        Device::OpenPage(path);
    }
};

} // namespace

void PQWebView::OnCreate() {
    MonoSingleton::OnCreate();
    if (m_initialiseOnBoot) Bridge();
}

IPQWebViewNativeBridge& PQWebView::Bridge() {
    if (!m_webViewNativeBridge) {
        m_webViewNativeBridge = std::make_shared<PQWebViewNativeBridge>();
        m_webViewNativeBridge->Initialise(*this);
    }
    return *m_webViewNativeBridge;
}

void PQWebView::OpenWebView(const std::string& url, bool showTitleBar, std::string_view exitCommand,
                            bool allowExternalLinks, ExitAction exitCallback) {
    m_exitCallback = std::move(exitCallback);
    Bridge().OpenWebView(url, showTitleBar, exitCommand, allowExternalLinks, AnalyticsParamsSeparator);
}

void PQWebView::OpenWebViewWithHTML(std::string_view html, std::string_view baseURL, bool showTitleBar,
                                    std::string_view exitCommand, ExitAction exitCallback) {
    m_exitCallback = std::move(exitCallback);
    Bridge().OpenWebViewWithHTML(html, baseURL, showTitleBar, exitCommand, AnalyticsParamsSeparator);
}

// --- Messages from a native web view ---

PQWebView::PageViewedHandlers& PQWebView::OnPageViewedAnalytics() {
    return Engine::State<PageViewedListeners>().List;
}

void PQWebView::Native_WebViewClosed(const std::string& exitCode) {
    // A copy, because the callback may open the next page.
    if (const ExitAction callback = m_exitCallback) callback(exitCode);
}

// The address may contain commas itself, so the times are taken from the end.
void PQWebView::Native_PageViewedAnalytics(const std::string& urlWithTimestamps) {
    const std::size_t endComma = urlWithTimestamps.rfind(AnalyticsParamsSeparator);
    const std::size_t startComma = endComma == std::string::npos || endComma == 0
                                       ? std::string::npos
                                       : urlWithTimestamps.rfind(AnalyticsParamsSeparator, endComma - 1);
    if (startComma == std::string::npos) {
        return PQOutput::LogError(
            "Web page view analytics expects comma separated string containing at least 3 items");
    }
    const std::string url = urlWithTimestamps.substr(0, startComma);
    const std::string start = urlWithTimestamps.substr(startComma + 1, endComma - startComma - 1);
    const std::string end = urlWithTimestamps.substr(endComma + 1);
    for (const std::string& time : {end, start}) {
        if (!ParseNumber<int64_t>(time))
            return PQOutput::LogError("Web page view analytics timestamp invalid: " + time);
    }
    // A copy, because a listener may change the list.
    PageViewedHandlers(OnPageViewedAnalytics()).Invoke(url, start, end);
}

} // namespace Corvane

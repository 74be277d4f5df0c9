/*
 * Drives all transfers on one thread through libcurl's multi interface. Add puts a transfer in a
 * locked list and wakes the thread, which in each round takes over new transfers, drops cancelled
 * ones, lets libcurl make progress, publishes finished results and sleeps until something happens.
 * The running transfers belong to that thread alone until the destructor has joined it.
 */
#include "platform/net/HttpWorker.h"

#include <csignal>

#include <openssl/ssl.h>

namespace platform {
namespace {

// A cancelled transfer is removed within this time.
constexpr int PollMilliseconds = 100;
constexpr long MaxRedirects = 10;

// libcurl treats a return value other than the size it passed as an error. The body never exceeds
// the limit, so the subtraction cannot wrap: with a limit of 100 and 90 bytes held, 10 more fit
// and 11 fail.
std::size_t Receive(const char* bytes, std::size_t size, std::size_t count, void* context) {
    auto& transfer = *static_cast<HttpTransfer*>(context);
    if (size * count > transfer.MaxResponse - transfer.ResponseBody.size()) return 0; // ends the transfer
    transfer.ResponseBody.append(bytes, size * count);
    return size * count;
}

// libcurl calls this for a new TLS context before the handshake. Loading a file adds to the
// authorities already in the context instead of replacing them.
CURLcode LoadAuthorities(CURL*, void* context, void* transfer) {
    for (const std::string& file : static_cast<HttpTransfer*>(transfer)->AuthorityFiles) {
        if (SSL_CTX_load_verify_locations(static_cast<SSL_CTX*>(context), file.c_str(), nullptr) != 1)
            return CURLE_SSL_CACERT_BADFILE;
    }
    return CURLE_OK;
}

} // namespace

// The libcurl state of one transfer.
struct HttpWorker::Running {
    Running(CURLM* transfers, std::shared_ptr<HttpTransfer> transfer)
        : Transfers(transfers), Transfer(std::move(transfer)), Handle(curl_easy_init()) {
        for (const auto& [name, value] : Transfer->Headers) {
            // libcurl drops a header with an empty value unless it ends with a semicolon.
            HeaderLines =
                curl_slist_append(HeaderLines, (value.empty() ? name + ";" : name + ": " + value).c_str());
        }
        SetOptions();
        curl_multi_add_handle(Transfers, Handle);
    }
    // The handle must leave the multi handle before it is freed, and the header list must outlive
    // the handle that uses it.
    ~Running() {
        curl_multi_remove_handle(Transfers, Handle);
        curl_easy_cleanup(Handle);
        curl_slist_free_all(HeaderLines);
    }
    // libcurl keeps a pointer to ErrorText, so the object must stay at its address; the list
    // therefore holds it by unique_ptr.
    Running(const Running&) = delete;

    void SetOptions() {
        const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(Handle, option, value); };
        set(CURLOPT_URL, Transfer->Url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        // What was sent encrypted must not travel on in the clear.
        set(CURLOPT_REDIR_PROTOCOLS_STR, Transfer->Url.starts_with("http:") ? "http,https" : "https");
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, MaxRedirects);
        set(CURLOPT_TIMEOUT, static_cast<long>(Transfer->Timeout));
        set(CURLOPT_HTTPHEADER, HeaderLines);
        set(CURLOPT_SSLVERSION, static_cast<long>(CURL_SSLVERSION_TLSv1_2));
        set(CURLOPT_WRITEFUNCTION, &Receive);
        set(CURLOPT_WRITEDATA, Transfer.get());
        set(CURLOPT_ERRORBUFFER, ErrorText);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L); // a pending DNS lookup must not delay program exit
        // libcurl does not copy the body, which stays valid because this object shares ownership
        // of the transfer. With the explicit size, the body may contain zero bytes.
        if (Transfer->RequestBody) {
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(Transfer->RequestBody->size()));
            set(CURLOPT_POSTFIELDS, Transfer->RequestBody->data());
        }
        if (!Transfer->AuthorityFiles.empty()) {
            set(CURLOPT_SSL_CTX_FUNCTION, &LoadAuthorities);
            set(CURLOPT_SSL_CTX_DATA, Transfer.get());
            set(CURLOPT_CA_CACHE_TIMEOUT, 0L); // keep the extra certificates out of the shared cache
        }
    }

    void Finish(CURLcode result) {
        // Any complete response counts as success here, even a 404. Otherwise the partial body is
        // discarded and the status code stays 0.
        if (result == CURLE_OK) {
            long code = 0;
            curl_easy_getinfo(Handle, CURLINFO_RESPONSE_CODE, &code);
            Transfer->StatusCode = static_cast<int>(code);
        } else {
            Transfer->ResponseBody.clear();
            Transfer->Error = ErrorText[0] ? ErrorText : curl_easy_strerror(result);
        }
        // This must come last, because it hands the transfer back to the polling thread.
        Transfer->IsFinished = true;
    }

    CURLM* Transfers;
    std::shared_ptr<HttpTransfer> Transfer;
    CURL* Handle;
    curl_slist* HeaderLines = nullptr;
    char ErrorText[CURL_ERROR_SIZE] = "";
};

HttpWorker& HttpWorker::Get() {
    static HttpWorker worker;
    return worker;
}

HttpWorker::HttpWorker() {
    // Called in the constructor, so that libcurl's own exit handlers run after this object's destructor.
    curl_global_init(CURL_GLOBAL_DEFAULT);
    m_transfers = curl_multi_init();
    m_thread = std::thread(&HttpWorker::Run, this);
}

HttpWorker::~HttpWorker() {
    m_isStopping = true;
    curl_multi_wakeup(m_transfers);
    m_thread.join();
    // Destroying these still needs the multi handle, so it is cleaned up after them, and both wait
    // for the thread to end.
    m_running.clear();
    curl_multi_cleanup(m_transfers);
}

void HttpWorker::Add(std::shared_ptr<HttpTransfer> transfer) {
    const std::lock_guard lock(m_addedMutex);
    m_added.push_back(std::move(transfer));
    // Ends the current poll, or makes the next one return at once if the thread is busy.
    curl_multi_wakeup(m_transfers);
}

void HttpWorker::Run() {
    // Block SIGPIPE, so that a closed connection fails its transfer instead of killing the process.
    sigset_t blockedSignals;
    sigemptyset(&blockedSignals);
    sigaddset(&blockedSignals, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &blockedSignals, nullptr);

    while (!m_isStopping) {
        TakeNew();
        // Dropping comes before any progress is made, so a transfer cancelled while it was queued
        // is never started.
        DropCancelled();
        int running = 0;
        curl_multi_perform(m_transfers, &running);
        FinishDone();
        // Cancelling does not wake the thread, hence the short sleep while transfers run. When
        // idle it can sleep long, because Add and the destructor wake it.
        curl_multi_poll(m_transfers, nullptr, 0, m_running.empty() ? 60'000 : PollMilliseconds, nullptr);
    }
}

void HttpWorker::TakeNew() {
    const std::lock_guard lock(m_addedMutex);
    for (std::shared_ptr<HttpTransfer>& transfer : m_added) {
        m_running.push_back(std::make_unique<Running>(m_transfers, std::move(transfer)));
    }
    m_added.clear();
}

void HttpWorker::DropCancelled() {
    std::erase_if(m_running, [](const auto& running) { return running->Transfer->IsCancelled.load(); });
}

void HttpWorker::FinishDone() {
    int waiting = 0;
    while (const CURLMsg* const message = curl_multi_info_read(m_transfers, &waiting)) {
        const auto done = std::find_if(m_running.begin(), m_running.end(), [&](const auto& running) {
            return running->Handle == message->easy_handle;
        });
        (*done)->Finish(message->data.result);
        // This frees the handle and invalidates the message, so the result had to be read before.
        m_running.erase(done);
    }
}

} // namespace platform

/*
 * Runs web requests with libcurl on one worker thread and hands the answers to the thread that
 * calls Update. Send pairs a WebAnswer with a Transfer in `pending` and queues the Transfer for
 * the Worker, whose loop begins, drives and ends it. The threads share the locked queue and the
 * atomic fields of a Transfer. Update moves a finished answer over, so without regular calls no
 * answer completes. `pending` has no lock, so Send and Update belong on one thread.
 */
#include "engine/network/network.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <fstream>
#include <mutex>
#include <thread>

#include "base/core/error.h"
#include "base/core/log.h"
#include "engine/network/encoding.h"

static const Logger logger{"Network"};

// A request in progress. Only the worker thread accesses it until it is done.
struct Network::Transfer {
    WebRequest Request;
    std::string TrustedCertificate;
    WebAnswer Answer;
    std::string TooLong;  // the error of an answer that is longer than allowed
    std::atomic<std::int64_t> Received = 0;
    std::atomic<bool> GivenUp = false, Done = false;

    explicit Transfer(WebRequest request) : Request(std::move(request)) {}
    ~Transfer() {
        // Not done here means cancelled or shut down. The partial file then stays only if a later
        // request can go on with it.
        if (!Done && !GoesOnLater()) DropFile();
        curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
    }

    CURL* Begin() {
        handle = curl_easy_init();
        // curl_easy_setopt is variadic and reads the type that the option expects, so numbers must
        // be passed as long or curl_off_t, not as int.
        const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_URL, Request.Url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, 10L);
        set(CURLOPT_TIMEOUT, static_cast<long>(Request.TimeOut));
        // TimeOut limits the whole request, Patience only the connecting and each stretch with
        // less than one byte a second.
        if (Request.Patience > 0) {
            set(CURLOPT_CONNECTTIMEOUT, static_cast<long>(Request.Patience));
            set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(Request.Patience));
            set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        }
        // This replaces only the system's bundle. Its folder of certificates stays in force.
        if (!TrustedCertificate.empty()) set(CURLOPT_CAINFO, TrustedCertificate.c_str());
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_ERRORBUFFER, error);
        if (Request.File.empty()) {
            set(CURLOPT_ACCEPT_ENCODING, "");  // accept every supported compression
        } else {
            // Comes first because it sets cameBefore. With 400 bytes on disk the range is "400-",
            // everything from byte 400 on.
            OpenFile();
            if (cameBefore > 0) set(CURLOPT_RANGE, fmt::format("{}-", cameBefore).c_str());
        }

        // Post fields make the request a POST, so other methods, including a GET with a body, then
        // set their name again. curl does not copy the body, which must stay in Request until the
        // transfer ends.
        if (Request.Method == "HEAD") {
            set(CURLOPT_NOBODY, 1L);
        } else if (Request.Method != "GET" || !Request.Body.empty()) {
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(Request.Body.size()));
            set(CURLOPT_POSTFIELDS, Request.Body.c_str());
            if (Request.Method != "POST") set(CURLOPT_CUSTOMREQUEST, Request.Method.c_str());
        }
        for (const auto& [name, value] : Request.Headers) {
            // In curl's list, "Name;" sends a header without a value, while "Name:" removes one,
            // as done with Expect below.
            headers =
                curl_slist_append(headers, fmt::format("{}{}{}", name, value.empty() ? ";" : ": ", value).c_str());
        }
        headers = curl_slist_append(headers, "Expect:");  // sends the body at once
        set(CURLOPT_HTTPHEADER, headers);

        set(CURLOPT_HEADERDATA, this);
        set(
            CURLOPT_HEADERFUNCTION, +[](char* data, std::size_t, std::size_t size, void* self) {
                static_cast<Transfer*>(self)->TakeHeader({data, size});
                return size;
            });
        set(CURLOPT_WRITEDATA, this);
        set(
            CURLOPT_WRITEFUNCTION, +[](char* data, std::size_t, std::size_t size, void* self) {
                return static_cast<Transfer*>(self)->TakeBody({data, size}) ? size : 0;
            });
        return handle;
    }

    void End(CURLcode code) {
        Answer.Status = Status();
        // Closing writes out what is buffered, so that KeepFile hashes and renames a complete
        // file.
        if (!Request.File.empty()) file.close();
        // Comes before the code, because an answer that is too long also ends as a write error,
        // with a less helpful text.
        if (!TooLong.empty()) {
            Answer.Text.clear();
            FailWith(WebResult::DataError, TooLong);
        } else if (code != CURLE_OK) {
            const bool arrived = code == CURLE_WRITE_ERROR || code == CURLE_BAD_CONTENT_ENCODING;
            FailWith(arrived ? WebResult::DataError : WebResult::ConnectionError,
                     *error ? error : curl_easy_strerror(code));
        } else if (Answer.Status >= 400) {
            FailWith(WebResult::ProtocolError, fmt::format("status {}", Answer.Status));
        } else {
            Answer.Result = WebResult::Success;
            if (!Request.File.empty()) KeepFile();
        }
        // Must be last: once it is set, Update moves the Answer out on the other thread.
        Done = true;
    }

    CURL* Handle() const { return handle; }

private:
    // Downloads go to this file and are renamed once complete.
    std::filesystem::path PartFile() const { return Request.File.string() + ".part"; }
    // Without a hash nothing could show whether parts from two requests belong together.
    bool GoesOnLater() const { return !Request.Sha256.empty(); }

    void OpenFile() {
        std::error_code missing;
        const std::uintmax_t size = GoesOnLater() ? std::filesystem::file_size(PartFile(), missing) : 0;
        cameBefore = missing ? 0 : static_cast<std::int64_t>(size);
        // The partial file already has the full size, so there is no range left to request. Start over.
        if (Request.Size > 0 && cameBefore >= Request.Size) cameBefore = 0;
        Received = cameBefore;
        file.open(PartFile(), cameBefore > 0 ? std::ios::binary | std::ios::app : std::ios::binary);
    }

    void KeepFile() {
        if (Request.Size > 0 && Received != Request.Size) {
            return FailWith(WebResult::DataError, fmt::format("{}: {} bytes came instead of {}", Request.File.string(),
                                                              Received.load(), Request.Size));
        }
        // Hex writes lower case, so the expected hash must be in lower case too.
        if (!Request.Sha256.empty() && Sha256OfFile(PartFile()) != Request.Sha256) {
            return FailWith(WebResult::DataError, fmt::format("{}: another file came", Request.File.string()));
        }
        std::error_code problem;
        // A failed write or close leaves its mark on the stream, and such a file must not replace
        // the real one.
        if (!file) problem = std::make_error_code(std::errc::io_error);
        if (!problem) std::filesystem::rename(PartFile(), Request.File, problem);
        if (problem) FailWith(WebResult::DataError, fmt::format("{}: {}", Request.File.string(), problem.message()));
    }

    void DropFile() {
        std::error_code ignored;
        if (!Request.File.empty()) std::filesystem::remove(PartFile(), ignored);
    }

    void FailWith(WebResult result, std::string text) {
        Answer.Result = result;
        Answer.Error = std::move(text);
        // Going on from bad bytes, or from a place the server refuses, would fail again each time,
        // so such a file goes. After a lost connection it stays, if there is a hash.
        const bool isUseless = result == WebResult::DataError || Answer.Status == RangeNotSatisfiable;
        if (isUseless || !GoesOnLater()) DropFile();
    }

    int Status() const {
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        return static_cast<int>(status);
    }

    void TakeHeader(std::string_view line) {
        if (line.starts_with("HTTP/")) Answer.Headers.clear();  // earlier headers belonged to a redirect
        const std::size_t colon = line.find(':');
        if (colon == std::string_view::npos) return;

        std::string name(line.substr(0, colon));
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
        line.remove_prefix(std::min(line.find_first_not_of(" \t", colon + 1), line.size()));
        line.remove_suffix(line.size() - (line.find_last_not_of(" \t\r\n") + 1));
        std::string& value = Answer.Headers[name];
        if (!value.empty()) value += ", ";
        value += line;
    }

    bool TakeBody(std::string_view piece) {
        if (cameBefore > 0 && Status() == Ok) {  // the server ignored the range
            // The whole file comes from its start, so appending would spoil it. Setting cameBefore
            // to 0 also keeps later pieces from emptying the file again.
            file.close();
            file.open(PartFile(), std::ios::binary);
            Received = cameBefore = 0;
        }
        // The text of an error goes into the answer even for a download, and leaves the partial
        // file as it was.
        if (Request.File.empty() || Status() >= 400) {
            Answer.Text += piece;
            return StaysWithin(Request.LongestBody, std::ssize(Answer.Text));
        }
        Received += static_cast<std::int64_t>(piece.size());
        file.write(piece.data(), static_cast<std::streamsize>(piece.size()));
        return StaysWithin(Request.Size > 0 ? Request.Size : Request.LongestBody, Received) && file.good();
    }

    bool StaysWithin(std::int64_t longest, std::int64_t length) {
        if (length > longest) TooLong = fmt::format("the answer is longer than {} bytes", longest);
        return TooLong.empty();
    }

    static constexpr int Ok = 200, RangeNotSatisfiable = 416;

    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    std::int64_t cameBefore = 0;  // bytes downloaded by earlier requests
    char error[CURL_ERROR_SIZE] = {};
    std::ofstream file;
};

struct Network::Worker {
    Worker() : thread([this](std::stop_token stop) { Run(stop); }) {}
    // Stop is requested before the wake, so the loop sees it as soon as the poll returns. The
    // multi handle goes last, after the thread that uses it.
    ~Worker() {
        thread.request_stop();
        Wake();
        thread.join();
        running.clear();
        curl_multi_cleanup(multi);
    }

    void Add(std::shared_ptr<Transfer> transfer) {
        {
            std::lock_guard lock(mutex);
            incoming.push_back(std::move(transfer));
        }
        Wake();
    }

    // May be called from another thread. A wake that comes before the poll makes the next poll
    // return at once, so none is lost.
    void Wake() { curl_multi_wakeup(multi); }

private:
    void Run(std::stop_token stop) {
        while (!stop.stop_requested()) {
            BeginIncoming();
            int busy = 0;
            curl_multi_perform(multi, &busy);
            EndFinished();
            // Sleeps until a connection has news or Wake is called; without the wake a new request
            // could wait up to a minute.
            curl_multi_poll(multi, nullptr, 0, 60'000, nullptr);
        }
        for (const auto& transfer : running) curl_multi_remove_handle(multi, transfer->Handle());
    }

    void BeginIncoming() {
        std::lock_guard lock(mutex);
        // Remove cancelled transfers first, because a new request may resume the same file.
        std::erase_if(running, [this](const auto& transfer) {
            // Read once, since the other thread may set it in between, and a transfer must not be
            // erased while curl still has its handle.
            const bool givenUp = transfer->GivenUp;
            if (givenUp) curl_multi_remove_handle(multi, transfer->Handle());
            return givenUp;
        });
        std::erase_if(incoming, [](const auto& transfer) { return transfer->GivenUp.load(); });
        for (auto& transfer : incoming) {
            curl_multi_add_handle(multi, transfer->Begin());
            running.push_back(std::move(transfer));
        }
        incoming.clear();
    }

    void EndFinished() {
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
            // Copied first, because the message is no longer valid after the handle is removed.
            const CURLcode code = message->data.result;
            const auto at = std::ranges::find(running, message->easy_handle, &Transfer::Handle);
            curl_multi_remove_handle(multi, message->easy_handle);
            (*at)->End(code);
            running.erase(at);
        }
    }

    CURLM* multi = curl_multi_init();
    std::mutex mutex;
    std::vector<std::shared_ptr<Transfer>> incoming, running;
    std::jthread thread;  // declared last because it uses the other members
};

Network::Network() {
    // Must precede the Worker, whose members already call curl.
    curl_global_init(CURL_GLOBAL_DEFAULT);
    worker = std::make_unique<Worker>();
}

Network::~Network() {
    // Joins the thread before the transfers in `pending` are freed; their handles must be gone
    // before curl's global cleanup.
    worker.reset();
    pending.clear();
    curl_global_cleanup();
}

std::shared_ptr<const WebAnswer> Network::Send(WebRequest request) {
    for (const auto& [name, value] : request.Headers) {
        if ((name + value).find_first_of("\r\n") != std::string::npos) {
            Fail<ArgumentError>("{}: the header '{}' has a line break", request.Url, name);
        }
    }
    CancelForgotten();  // at once, because the new request may resume the same file
    auto answer = std::make_shared<WebAnswer>();
    auto transfer = std::make_shared<Transfer>(std::move(request));
    transfer->TrustedCertificate = TrustedCertificate;
    pending.emplace_back(answer, transfer);
    worker->Add(std::move(transfer));
    return answer;
}

Task<WebAnswer> Network::Ask(Scope&, WebRequest request) {
    // Holding the answer here keeps the request alive; if the coroutine is destroyed while it
    // waits, the next Update or Send cancels it.
    const std::shared_ptr<const WebAnswer> answer = Send(std::move(request));
    co_await Until([&answer] { return answer->IsDone(); });
    co_return *answer;
}

// Cancels the requests whose answers nobody holds any more.
void Network::CancelForgotten() {
    const std::size_t count = std::erase_if(pending, [](const auto& one) {
        const auto& [answer, transfer] = one;
        // The only reference left is the one in `pending`.
        const bool isForgotten = answer.use_count() == 1;
        if (isForgotten) transfer->GivenUp = true;
        return isForgotten;
    });
    if (count > 0) worker->Wake();
}

void Network::Update() {
    CancelForgotten();
    std::erase_if(pending, [this](auto& one) {
        auto& [answer, transfer] = one;
        // Looked at before isOnline, so an answer that has arrived counts even without a line.
        if (transfer->Done) {
            *answer = std::move(transfer->Answer);
            if (!transfer->TooLong.empty()) {
                logger.Warn("{}: {}", WithoutToken(transfer->Request.Url), transfer->TooLong);
            }
        } else if (!isOnline) {
            transfer->GivenUp = true;
            worker->Wake();
            answer->Result = WebResult::ConnectionError;
            answer->Error = "there is no line";
            return true;
        }
        // Comes after the move, which replaces the whole answer.
        answer->Received = transfer->Received;
        return answer->IsDone();
    });
}

#include "engine/core/Http.h"

#include "engine/core/Log.h"
#include "engine/core/Math.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <stdexcept>

#include <curl/curl.h>

namespace
{

struct CloseFile
{
	void operator()(std::FILE* file) const { std::fclose(file); }
};

bool IsLocal(std::string_view url) { return url.starts_with("file:"); }

std::string ReadLine(const std::filesystem::path& path)
{
	std::string line;
	std::ifstream file(path);
	std::getline(file, line);
	return line;
}

void Remove(const std::filesystem::path& path)
{
	std::error_code ignored;
	std::filesystem::remove(path, ignored);
}

/// The texts that the game compares with and shows.
std::string ErrorText(CURLcode code)
{
	switch (code)
	{
	case CURLE_COULDNT_RESOLVE_HOST:
	case CURLE_COULDNT_RESOLVE_PROXY:
		return "Cannot resolve destination host";
	case CURLE_COULDNT_CONNECT:
		return "Cannot connect to destination host";
	case CURLE_OPERATION_TIMEDOUT:
		return "Request timeout";
	case CURLE_SSL_CONNECT_ERROR:
	case CURLE_PEER_FAILED_VERIFICATION:
		return "Unable to complete SSL connection";
	case CURLE_URL_MALFORMAT:
	case CURLE_UNSUPPORTED_PROTOCOL:
		return "Malformed URL";
	case CURLE_TOO_MANY_REDIRECTS:
		return "Redirect limit exceeded";
	default:
		return curl_easy_strerror(code);
	}
}

} // namespace

/// One request with all it needs until it ends.
class HttpTransfer
{
public:
	HttpTransfer(HttpRequest request, Http::Done done)
		: _request(std::move(request)), _done(std::move(done)), _easy(curl_easy_init())
	{
	}
	HttpTransfer(const HttpTransfer&) = delete;
	HttpTransfer& operator=(const HttpTransfer&) = delete;
	~HttpTransfer()
	{
		curl_easy_cleanup(_easy);
		curl_slist_free_all(_headers);
	}

	CURL* Easy() const { return _easy; }
	bool IsCancelled() const { return _cancelled; }
	bool IsFinished() const { return _finished || _cancelled; }
	void Cancel()
	{
		_cancelled = true;
		_output.reset();                              // a new request for the same file may follow at once
		const Http::Done released = std::move(_done); // what the callback holds on to is let go at once
	}
	uint64_t Received() const { return _offset + _received; }
	uint64_t Total() const { return _expected > 0 ? _offset + _expected : 0; }
	bool HasFallenSilent()
	{
		// A transfer moves only while it is polled: a long frame of ours is not the server's silence.
		constexpr double kLongestStep = 0.25;
		const auto now = std::chrono::steady_clock::now();
		_silentSeconds += std::min(std::chrono::duration<double>(now - std::exchange(_lastPoll, now)).count(), kLongestStep);
		// A server that drips a few bytes at a time would hold its client for ever.
		constexpr double kLeastBytesPerSecond = 200;
		if (static_cast<double>(_received) > static_cast<double>(_receivedBefore) + _request.silence * kLeastBytesPerSecond)
		{
			_silentSeconds = 0;
			_receivedBefore = _received;
		}
		return _request.silence > 0 && _silentSeconds > _request.silence;
	}

	void SetUp()
	{
		const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(_easy, option, value); };
		set(CURLOPT_PRIVATE, this);
		set(CURLOPT_URL, _request.url.c_str());
		set(CURLOPT_PROTOCOLS_STR, "http,https,file");
		// A redirect must lead neither to files of this machine nor out of TLS.
		set(CURLOPT_REDIR_PROTOCOLS_STR, EqualsIgnoreCase(_request.url.substr(0, 6), "https:") ? "https" : "http,https");
		set(CURLOPT_FOLLOWLOCATION, 1L);
		set(CURLOPT_MAXREDIRS, 10L);
		set(CURLOPT_NOSIGNAL, 1L);
		// Else whoever cancels a request waits until the system has looked up the host's name, which may take half a minute.
		set(CURLOPT_QUICK_EXIT, 1L);
		set(CURLOPT_USERAGENT, "Dravix");
		set(CURLOPT_TIMEOUT_MS, static_cast<long>(std::clamp(_request.timeLimit, 0.0, 1e6) * 1000));
		set(CURLOPT_WRITEFUNCTION, &HttpTransfer::OnData);
		set(CURLOPT_WRITEDATA, this);
		set(CURLOPT_HEADERFUNCTION, &HttpTransfer::OnHeader);
		set(CURLOPT_HEADERDATA, this);
		if (!_request.body.empty() || !_request.contentType.empty())
		{
			set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_request.body.size()));
			set(CURLOPT_POSTFIELDS, _request.body.c_str());
			AddHeader("Content-Type: " + (_request.contentType.empty() ? "application/octet-stream" : _request.contentType));
		}
		for (const std::string& header : _request.headers)
			AddHeader(header);
		if (_request.file.empty())
			set(CURLOPT_ACCEPT_ENCODING, "");
		else
			PrepareFile();
		set(CURLOPT_HTTPHEADER, _headers);
	}

	/// Whether the part that an earlier request left fits the server's file no more. Then the request is ready to be
	/// sent again, for the whole file.
	bool StartsAnew(CURLcode code)
	{
		if (code != CURLE_OK || Code() != 416 || _offset == 0)
			return false;
		Remove(PartPath());
		_body.clear();
		_offset = _received = _receivedBefore = _expected = 0;
		curl_easy_setopt(_easy, CURLOPT_RANGE, nullptr);
		return true;
	}

	HttpAnswer Conclude(CURLcode code)
	{
		HttpAnswer answer;
		answer.code = Code();
		answer.body = std::move(_body);
		const char* url = nullptr;
		curl_easy_getinfo(_easy, CURLINFO_EFFECTIVE_URL, &url);
		answer.url = url ? url : _request.url;
		// Only 200 and its like bring a file; any other answer must not take its place.
		if (code == CURLE_OK && answer.code >= (_request.file.empty() ? 400 : 300))
		{
			answer.result = eHttpResult::ProtocolError;
			answer.error = _status;
		}
		else if (code == CURLE_FILE_COULDNT_READ_FILE && IsLocal(_request.url))
		{
			// A folder on disk stands in for a web server, so a missing file is told in a server's words.
			answer.code = 404;
			answer.result = eHttpResult::ProtocolError;
			answer.error = "HTTP/1.1 404 Not Found";
		}
		else if (code == CURLE_WRITE_ERROR || (code == CURLE_OK && !KeepFile()))
		{
			answer.result = eHttpResult::DataProcessingError;
			answer.error = _problem.empty() ? "Cannot take the answer" : _problem;
			answer.isTooLong = _isTooLong;
		}
		else if (code != CURLE_OK)
			answer.error = ErrorText(code);
		else
			answer.result = eHttpResult::Success;
		return answer;
	}

	void Report(CURLcode code)
	{
		if (_cancelled)
			return;
		_finished = true;
		// An empty answer has opened no file yet, and the part of an older version may still lie there.
		if (code == CURLE_OK && !_request.file.empty() && _received == 0 && Code() < 300 && !OpenPart())
			code = CURLE_WRITE_ERROR;
		// The last bytes reach the disk only now, and may find it full.
		if (_output && std::fclose(_output.release()) != 0 && code == CURLE_OK)
			code = CURLE_WRITE_ERROR;
		const HttpAnswer answer = Conclude(code);
		// The callback may end this very request, and with it the function it runs in.
		const Http::Done done = std::move(_done);
		try
		{
			if (done)
				done(answer);
		}
		catch (const std::exception& error)
		{
			Log::Exception(error, "After a web request");
		}
	}

private:
	static size_t OnData(char* data, size_t, size_t size, void* self)
	{
		return static_cast<HttpTransfer*>(self)->Take({ data, size });
	}
	static size_t OnHeader(char* data, size_t, size_t size, void* self)
	{
		static_cast<HttpTransfer*>(self)->TakeHeader(Trim({ data, size }));
		return size;
	}

	void AddHeader(const std::string& header)
	{
		// A line break would let the text add headers of its own.
		if (header.find_first_of("\r\n") == std::string::npos)
			_headers = curl_slist_append(_headers, header.c_str());
	}

	int Code() const
	{
		long code = 0;
		curl_easy_getinfo(_easy, CURLINFO_RESPONSE_CODE, &code);
		return code == 0 && IsLocal(_request.url) ? 200 : static_cast<int>(code);
	}

	std::filesystem::path PartPath() const { return _request.file.string() + ".part"; }
	/// Holds the mark by which the server knows again the version that the part belongs to.
	std::filesystem::path MarkPath() const { return _request.file.string() + ".part.mark"; }

	void PrepareFile()
	{
		std::error_code ignored;
		if (_request.file.has_parent_path())
			std::filesystem::create_directories(_request.file.parent_path(), ignored);
		const std::string mark = ReadLine(MarkPath());
		const uint64_t size = std::filesystem::exists(PartPath(), ignored) ? std::filesystem::file_size(PartPath(), ignored) : 0;
		if (mark.empty() || size == 0 || IsLocal(_request.url))
			return;
		_offset = size;
		curl_easy_setopt(_easy, CURLOPT_RANGE, (std::to_string(size) + "-").c_str());
		AddHeader("If-Range: " + mark);
	}

	void TakeHeader(std::string_view line)
	{
		const auto value = [&](std::string_view name) {
			return line.size() > name.size() && EqualsIgnoreCase(line.substr(0, name.size()), name)
				? Trim(line.substr(name.size()))
				: std::string_view();
		};
		if (line.starts_with("HTTP/"))
		{
			// After a redirect the headers start again.
			_status = line;
			_mark.clear();
			_continues = false;
		}
		else if (const auto tag = value("ETag:"); tag.starts_with('"'))
			_mark = tag;
		else if (const auto range = value("Content-Range:"); !range.empty())
			_continues = range.starts_with("bytes " + std::to_string(_offset) + "-");
		else if (const auto date = value("Last-Modified:"); !date.empty() && _mark.empty())
			_mark = date;
	}

	size_t Take(std::string_view data)
	{
		if (_received == 0)
		{
			curl_off_t length = 0;
			curl_easy_getinfo(_easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
			_expected = length > 0 ? static_cast<uint64_t>(length) : 0;
			if (!_request.file.empty() && Code() < 300 && !OpenPart())
				return 0;
		}
		_received += data.size();
		if (_output)
		{
			if (Received() > _request.fileLimit)
				return RefuseMoreThan(_request.fileLimit);
			if (std::fwrite(data.data(), 1, data.size(), _output.get()) == data.size())
				return data.size();
			_problem = "Cannot write the file " + _request.file.string();
			return 0;
		}
		if (data.size() > _request.sizeLimit - _body.size())
			return RefuseMoreThan(_request.sizeLimit);
		_body.append(data);
		return data.size();
	}

	size_t RefuseMoreThan(uint64_t limit)
	{
		_problem = "The answer is longer than the allowed " + std::to_string(limit) + " bytes";
		_isTooLong = true;
		return 0;
	}

	bool OpenPart()
	{
		if (Code() == 206 && !_continues)
		{
			_problem = "The server sent a wrong piece of " + _request.file.string();
			return false;
		}
		if (Code() != 206) // the server sends the whole file again
			_offset = 0;
		// A request that was cancelled after this one began may have lengthened the part.
		std::error_code ignored;
		if (_offset > 0)
			std::filesystem::resize_file(PartPath(), _offset, ignored);
		_output.reset(std::fopen(PartPath().c_str(), _offset > 0 ? "ab" : "wb"));
		if (!_output)
			_problem = "Cannot write the file " + _request.file.string();
		if (_offset == 0)
			std::ofstream(MarkPath()) << _mark;
		return _output != nullptr;
	}

	/// Gives the whole file its name.
	bool KeepFile()
	{
		if (_request.file.empty())
			return true;
		std::error_code error;
		std::filesystem::rename(PartPath(), _request.file, error);
		Remove(MarkPath());
		if (error)
			_problem = "Cannot write the file " + _request.file.string() + ": " + error.message();
		return !error;
	}

	HttpRequest _request;
	Http::Done _done;
	CURL* _easy;
	curl_slist* _headers = nullptr;
	std::unique_ptr<std::FILE, CloseFile> _output;
	std::string _body, _status, _mark, _problem;
	uint64_t _offset = 0, _received = 0, _expected = 0;
	uint64_t _receivedBefore = 0;
	std::chrono::steady_clock::time_point _lastPoll = std::chrono::steady_clock::now();
	double _silentSeconds = 0;
	bool _continues = false; // the answer goes on where the part ends
	bool _cancelled = false, _finished = false, _isTooLong = false;
};

HttpHandle& HttpHandle::operator=(HttpHandle&& other) noexcept
{
	if (this != &other)
	{
		Cancel();
		_transfer = std::move(other._transfer);
	}
	return *this;
}

void HttpHandle::Cancel()
{
	if (_transfer)
		_transfer->Cancel();
	_transfer.reset();
}

bool HttpHandle::IsRunning() const { return _transfer && !_transfer->IsFinished(); }
uint64_t HttpHandle::Received() const { return _transfer ? _transfer->Received() : 0; }
uint64_t HttpHandle::Total() const { return _transfer ? _transfer->Total() : 0; }
float HttpHandle::Progress() const
{
	return Total() > 0 ? Clamp01(static_cast<float>(Received()) / static_cast<float>(Total())) : 0;
}

Http::Http()
{
	// Never undone: handles may outlive this object, and each still has its part of the library to give back.
	static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
	if (ready != CURLE_OK)
		throw std::runtime_error(std::string("Web requests cannot be made: ") + curl_easy_strerror(ready) + ".");
	_curl = curl_multi_init();
}

Http::~Http()
{
	for (const auto& transfer : _transfers)
	{
		curl_multi_remove_handle(_curl, transfer->Easy());
		transfer->Cancel();
	}
	curl_multi_cleanup(_curl);
}

HttpHandle Http::Get(std::string url, Done done, double timeLimit)
{
	HttpRequest request;
	request.url = std::move(url);
	request.timeLimit = timeLimit;
	return Send(std::move(request), std::move(done));
}

HttpHandle Http::Post(std::string url, std::string body, std::string contentType, Done done, double timeLimit)
{
	HttpRequest request;
	request.url = std::move(url);
	request.body = std::move(body);
	request.contentType = std::move(contentType);
	request.timeLimit = timeLimit;
	return Send(std::move(request), std::move(done));
}

HttpHandle Http::Send(HttpRequest request, Done done)
{
	auto transfer = std::make_shared<HttpTransfer>(std::move(request), std::move(done));
	transfer->SetUp();
	curl_multi_add_handle(_curl, transfer->Easy());
	_transfers.push_back(transfer);
	return HttpHandle(std::move(transfer));
}

bool Http::IsIdle() const { return _transfers.empty(); }

void Http::Poll(double seconds)
{
	if (_transfers.empty())
		return;
	std::erase_if(_transfers, [this](const auto& transfer) {
		if (transfer->IsCancelled())
			curl_multi_remove_handle(_curl, transfer->Easy());
		return transfer->IsCancelled();
	});

	int running = 0;
	curl_multi_perform(_curl, &running);
	if (seconds > 0 && running == static_cast<int>(_transfers.size()))
	{
		curl_multi_poll(_curl, nullptr, 0, static_cast<int>(seconds * 1000), nullptr);
		curl_multi_perform(_curl, &running);
	}

	// First take out all that have ended: a callback may start new requests, or destroy this object.
	std::vector<std::pair<std::shared_ptr<HttpTransfer>, CURLcode>> ended;
	int left = 0;
	while (const CURLMsg* message = curl_multi_info_read(_curl, &left))
	{
		if (message->msg != CURLMSG_DONE)
			continue;
		const CURLcode code = message->data.result;
		CURL* easy = message->easy_handle;
		const auto found =
			std::find_if(_transfers.begin(), _transfers.end(), [&](const auto& transfer) { return transfer->Easy() == easy; });
		curl_multi_remove_handle(_curl, easy);
		if ((*found)->StartsAnew(code))
		{
			curl_multi_add_handle(_curl, easy);
			continue;
		}
		ended.emplace_back(*found, code);
		_transfers.erase(found);
	}
	std::erase_if(_transfers, [&](const auto& transfer) {
		const bool isSilent = transfer->HasFallenSilent();
		if (isSilent)
		{
			curl_multi_remove_handle(_curl, transfer->Easy());
			ended.emplace_back(transfer, CURLE_OPERATION_TIMEDOUT);
		}
		return isSilent;
	});
	const std::weak_ptr<void> life = _life;
	for (const auto& [transfer, code] : ended)
		life.expired() ? transfer->Cancel() : transfer->Report(code);
}

std::string Http::Escape(std::string_view text)
{
	static constexpr char kDigits[] = "0123456789ABCDEF";
	std::string out;
	for (const unsigned char c : text)
	{
		if ((c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '.' || c == '_' ||
			c == '~')
			out += static_cast<char>(c);
		else
			out.append({ '%', kDigits[c >> 4], kDigits[c & 15] });
	}
	return out;
}

std::string Http::AddressOf(const std::filesystem::path& file) { return "file://" + Replace(Escape(file.string()), "%2F", "/"); }

std::string Http::FormBody(const std::vector<std::pair<std::string, std::string>>& fields)
{
	std::string out;
	for (const auto& [name, value] : fields)
		out.append(out.empty() ? "" : "&").append(Escape(name)).append("=").append(Escape(value));
	return out;
}

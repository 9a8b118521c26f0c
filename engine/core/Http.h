/// Requests to web servers, and to files on this machine through "file://" addresses.
///
/// Nothing here waits: `Poll`, called once a frame, moves the data and calls back whoever asked.
///
///     _request = http.Get(address, [this](const HttpAnswer& answer) { ... });
///
/// The request lives as long as its handle. Destroying the handle ends it quietly, and its callback never runs.
#pragma once

#include "engine/core/EnumNames.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

enum class eHttpResult
{
	Success,
	ConnectionError,    // no answer: no such host, refused, timed out
	ProtocolError,      // the server answered with an error code, 400 or above
	DataProcessingError // the answer came but could not be taken: too long, or the file cannot be written
};
ENUM_NAMES(eHttpResult, Success, ConnectionError, ProtocolError, DataProcessingError)

struct HttpAnswer
{
	eHttpResult result = eHttpResult::ConnectionError;
	int code = 0;           // 200, 404 and so on; 0 without an answer
	std::string body;       // empty when the answer went into a file
	std::string error;      // empty on success
	bool isTooLong = false; // the reason of a DataProcessingError: the server sent more than was allowed
	std::string url;        // where the answer lies, after all redirects

	bool IsSuccess() const { return result == eHttpResult::Success; }
};

struct HttpRequest
{
	std::string url;
	/// With a body it is a POST, without one a GET.
	std::string body;
	std::string contentType;
	std::vector<std::string> headers; // "Name: value"
	double timeLimit = 0;             // seconds for the whole request; 0 is none
	double silence = 0;               // a connection that brings next to nothing for so many seconds is broken; 0: never
	/// Where to put the answer. What an earlier, broken-off request left there is completed, unless the server has
	/// changed the file since. The file appears under its name only when it is whole. One request at a time for each
	/// file.
	std::filesystem::path file;
	/// The longest answer that is taken into memory.
	size_t sizeLimit = 16 << 20;
	/// The longest that is written to `file`.
	uint64_t fileLimit = UINT64_MAX;
};

class HttpTransfer;

class HttpHandle
{
public:
	HttpHandle() = default;
	explicit HttpHandle(std::shared_ptr<HttpTransfer> transfer) : _transfer(std::move(transfer)) {}
	HttpHandle(HttpHandle&&) = default;
	HttpHandle& operator=(HttpHandle&& other) noexcept;
	~HttpHandle() { Cancel(); }

	void Cancel();
	/// Lets the request go on without a handle.
	void Detach() { _transfer.reset(); }

	bool IsRunning() const;
	/// Bytes received so far, with what was there before; and all that will come, 0 while that is unknown.
	uint64_t Received() const;
	uint64_t Total() const;
	/// 0 to 1; 0 while the size is unknown.
	float Progress() const;

private:
	std::shared_ptr<HttpTransfer> _transfer;
};

class Http
{
public:
	using Done = std::function<void(const HttpAnswer&)>;

	Http();
	/// Ends all requests quietly.
	~Http();
	Http(const Http&) = delete;
	Http& operator=(const Http&) = delete;

	[[nodiscard]] HttpHandle Get(std::string url, Done done, double timeLimit = 0);
	[[nodiscard]] HttpHandle Post(std::string url, std::string body, std::string contentType, Done done, double timeLimit = 0);
	[[nodiscard]] HttpHandle Send(HttpRequest request, Done done);

	/// Moves all requests on. With `seconds` it waits so long for something to happen, which only tools, tests and
	/// loads that must be over at once want.
	void Poll(double seconds = 0);
	bool IsIdle() const;

	/// A form's fields as the body of a POST of type "application/x-www-form-urlencoded".
	static std::string FormBody(const std::vector<std::pair<std::string, std::string>>& fields);
	/// A text as a part of an address: everything but letters, digits and "-._~" becomes "%XX".
	static std::string Escape(std::string_view text);
	/// "file:///home/me/My%20Games" for a file or folder of this machine.
	static std::string AddressOf(const std::filesystem::path& file);

private:
	void* _curl = nullptr;
	std::vector<std::shared_ptr<HttpTransfer>> _transfers;
	std::shared_ptr<void> _life = std::make_shared<char>(); // tells `Poll` whether a callback has destroyed this object
};

/// A small web server for tests: it serves texts from memory and can behave as badly as real ones.
#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <mutex>
#include <string>
#include <thread>

#include <sys/types.h>

enum class eMischief
{
	None,
	CutOff,     // the connection dies after half of what was asked for
	WrongBytes, // one byte in the middle is another
	ServerError,
	TooLong, // a megabyte more than there is
	Drip,    // one byte now and then
	Silence  // half of it, then nothing more while the server runs
};

class WebServer
{
public:
	WebServer();
	~WebServer();

	/// Ends in "/".
	std::string Address() const { return "http://127.0.0.1:" + std::to_string(_port) + "/"; }

	void Put(const std::string& path, std::string content);
	std::string Content(const std::string& path) const;
	void Remove(const std::string& path);
	/// The next `times` answers for a path come like this.
	void Misbehave(const std::string& path, eMischief mischief, int times = 1000);

	int Requests(const std::string& path = {}) const;
	/// The body of the latest request for a path.
	std::string Posted(const std::string& path) const;
	/// Bytes of contents sent so far. Ends all connections first, so that the count is complete.
	uint64_t Sent();
	/// fork() while no thread of the server runs: a lock that one of them held would stay locked in the child.
	/// The child must not destroy the server.
	pid_t Fork();

private:
	void Start();
	void Stop();
	void Serve();
	void Answer(int connection);
	bool Send(int connection, const std::string& text);

	int _socket = -1;
	int _port = 0;
	std::atomic<bool> _ends = false;
	std::atomic<uint64_t> _sent = 0;
	mutable std::mutex _mutex;
	std::map<std::string, std::string> _contents;
	std::map<std::string, std::pair<eMischief, int>> _mischief;
	std::map<std::string, int> _requests;
	std::map<std::string, std::string> _posted;
	std::thread _thread;
};

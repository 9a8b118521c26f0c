/// The device as the servers know it: its id, and what a few server messages do on some devices only.
///
/// One object, made at start-up for the system that the game runs on. On phones the messages do nothing by themselves; on
/// anything else a log-out that a test asked for ends the connection and leads back to the title.
#pragma once

#include "engine/core/Device.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

struct PktMsgTime;
struct PktMsgUserServerMoveAck;
struct PktMsgUserServerMoveInfo;

class Platform
{
public:
	enum class Kind
	{
		AOS,
		IOS,
		WINOS,
		_MAX_
	};

	Platform(const Device& device, Kind kind) : _device(device), _kind(kind) {}
	virtual ~Platform() = default;

	/// Chooses by the device's system; what has been made stays. `logOut` ends the connection as a log-out does.
	static void CreateStart(const Device& device, std::function<void()> logOut);
	static std::unique_ptr<Platform> Create(const Device& device, Kind kind, std::function<void()> logOut);
	/// Throws before CreateStart.
	static Platform& Inst();
	/// For tests, and for the end of the program.
	static void Release();

	Kind GetKind() const { return _kind; }
	const std::string& GetDeviceUniqueID() const { return _device.uniqueId; }
	const std::string& GetRegion() const { return _device.region; }
	/// The address of the first network card, "020000000000"; empty without one.
	const std::string& GetMACAddr() const { return _device.networkAddress; }

	// What the servers said

	virtual void DoLogNotiCommonErr(uint64_t /*error*/) {}
	virtual void DoLogAckErrLoginUserBlock(const PktMsgTime& /*end*/) {}
	virtual void DoNotiMoveUserInSvrToSvr(const PktMsgUserServerMoveInfo& /*move*/) {}
	virtual void DoTestAckLogOut() {}
	virtual void DoLogAckLogOnCreditKey(const PktMsgUserServerMoveAck& /*move*/) {}

private:
	Device _device;
	Kind _kind;
};

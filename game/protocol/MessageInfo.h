/// Names and argument types of all messages by their id: for logs and for servers that answer from files.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

struct MessageInfo
{
	uint16_t id;
	std::string_view name;
	std::string_view service;
	bool request;               // from the client to the server
	std::string_view arguments; // records by name, and u8, u32 or u64, with blanks between them
};

/// In the order of their ids.
std::span<const MessageInfo> AllMessages();
const MessageInfo* FindMessage(uint16_t id);

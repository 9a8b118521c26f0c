/// Whether nobody on the way to a web server can read or change what passes.
#pragma once

#include "engine/core/Text.h"

#include <algorithm>
#include <string_view>

/// HTTPS, or plain HTTP to this machine.
inline bool IsSecureAddress(std::string_view address)
{
	constexpr std::string_view kHttps = "https://", kHttp = "http://";
	if (EqualsIgnoreCase(address.substr(0, kHttps.size()), kHttps))
		return true;
	if (!EqualsIgnoreCase(address.substr(0, kHttp.size()), kHttp))
		return false;
	// All before the path, since "127.0.0.1:80@example.com" is example.com.
	const std::string_view server = address.substr(kHttp.size(), address.find_first_of("/?#", kHttp.size()) - kHttp.size());
	const size_t colon = std::min(server.rfind(':'), server.size());
	const std::string_view host = server.substr(0, colon);
	return (host == "127.0.0.1" || host == "localhost") &&
		std::ranges::all_of(server.substr(std::min(colon + 1, server.size())), [](char c) { return c >= '0' && c <= '9'; });
}

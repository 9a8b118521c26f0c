"""The digest of all that travels, game/protocol/WireDigest.h. A client and a server that differ in it misread each other, so
game/net compares it with the one for which the protocol's version was last raised.
"""

import hashlib

OUTPUT = "game/protocol/WireDigest.h"


def generate(services, records, enum_groups):
	shape = [(name, [(field.name, field.words) for field in records[name].members]) for name in sorted(records)]
	shape += sorted((message.id, message.name, message.arguments) for parts in services.values() for item in parts.values()
		for message in item.members)
	named = {word for record in records.values() for field in record.members for word in field.words}
	shape += sorted((enum.name, [member.value for member in enum.members]) for group in enum_groups.values() for enum in group
		if enum.name in named)
	digest = int.from_bytes(hashlib.sha256(repr(shape).encode()).digest()[:4], "little")
	return {OUTPUT: "\n".join(["// Made from schema/records, schema/messages and the enumerations that records name.", "#pragma once", "",
		"#include <cstdint>", "",
		f"inline constexpr uint32_t kWireDigest = {digest}u;", ""])}

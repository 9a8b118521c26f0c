"""Messages: schema/messages/Lobby.schema becomes game/protocol/LobbyMessages.h.

	requests Lobby 20201                  # from the client to the server; ids count on from here
		ReqSetNick   PktMsgUserNickReq
		ReqOpen      u32 slotID  via secure   # how it travels: secure, fast, zip or purchase; 'via none': no sender offers it

	answers Lobby 20251                   # from the server to the client
		AckSetNick   PktMsgUserNickAck
		AckCode      PktMsgStr code, PktMsgStr password
		AckTemp      handler none             # bound to RecvAckTemp unless another name, or none, stands here

Answer ids follow no rule: never work them out from the request.
"""

from records import struct_name
from source import check_unique, quoted, read_folder

NUMBERS = {"u8": "uint8_t", "u32": "uint32_t", "u64": "uint64_t"}
CONTEXTS = {"reliable": "kReliable", "secure": "kSecureReliable", "fast": "kFastReliable", "zip": "kZipped", "purchase": "kSecureZipped",
	"none": ""}


def load(root, records, faults):
	services = {}
	for service, items in read_folder(root / "schema/messages", faults).items():
		services[service] = {item.kind: item for item in items}
		for item in items:
			if item.kind not in ("requests", "answers") or item.name != service or not item.words:
				faults.add(item.place, f"Write 'requests {service} 20201' or 'answers {service} 20251' with the first id.")
				continue
			for number, message in enumerate(item.members, int(item.words[0])):
				message.id = number
				_read_message(message, records, faults)
		for kind in ("requests", "answers"):
			if kind not in services[service]:
				faults.add(items[0].place, f"The service {service} has no {kind}.")
	messages = [message for service in services.values() for item in service.values() for message in item.members]
	ids = {}
	for message in messages:
		if message.id in ids:
			faults.add(message.place, f"{message.name} has the id {message.id} of {ids[message.id]}.")
		ids[message.id] = message.name
	for service in services.values():
		for item in service.values():
			check_unique(item.members, "The message", faults)
	return services


def _read_message(message, records, faults):
	words = list(message.words)
	message.context, message.handler = "reliable", f"Recv{message.name}"
	if len(words) > 1 and words[-2] == "via":
		message.context = words[-1]
		if message.context not in CONTEXTS:
			faults.unknown(message.place, "way to travel", message.context, CONTEXTS)
		del words[-2:]
	if len(words) > 1 and words[-2] == "handler":
		message.handler = "" if words[-1] == "none" else words[-1]
		del words[-2:]
	message.arguments = []
	for argument in " ".join(words).split(",") if words else []:
		kind, _, name = argument.strip().partition(" ")
		if kind not in NUMBERS and kind not in records:
			faults.add(message.place, f"Unknown type '{kind}'. Write a record or one of: {', '.join(NUMBERS)}.")
			continue
		message.arguments.append((kind, name or "pkt"))


def outputs(services):
	return [f"game/protocol/{service}Messages{ending}" for service in services for ending in (".h", ".cpp")] + [
		"game/protocol/MessageInfo.cpp"]


def generate(services, records):
	files = {}
	for service, parts in services.items():
		files[f"game/protocol/{service}Messages.h"] = _header(service, parts, records)
		files[f"game/protocol/{service}Messages.cpp"] = _source(service, parts, records)
	files["game/protocol/MessageInfo.cpp"] = _info(services)
	return files


def _type(kind):
	return NUMBERS.get(kind) or struct_name(kind)


def _parameter(kind, name):
	return f"{_type(kind)} {name}" if kind in NUMBERS else f"const {_type(kind)}& {name}"


def _parameters(message, first=()):
	return ", ".join(list(first) + [_parameter(kind, name) for kind, name in message.arguments])


def _records(parts, records):
	return sorted({kind for item in parts.values() for message in item.members for kind, _ in message.arguments if kind in records})


def _header(service, parts, records):
	requests, answers = parts["requests"].members, parts["answers"].members
	lines = [f"// Made from schema/messages/{service}.schema.", "#pragma once", "", '#include "engine/rmi/Rmi.h"', ""]
	lines += [f"struct {_type(kind)};" for kind in _records(parts, records)] + [""]
	lines += _direction(service + "C2S", "From the client to the server.", requests)
	lines += _direction(service + "S2C", "From the server to the client.", answers)
	lines += [f"/// {parts['requests'].comment}", "///",
		f"/// Sends nothing by itself, so that requests are simply dropped where there is no server; Packet{service} sends them.",
		f"class Packet{service}Base", "{", "public:", f"\tvirtual ~Packet{service}Base() = default;",
		"\tvirtual void DoAttach(RmiConnection& /*connection*/) {}",
		f"\t{service}S2C::Stub& Recv() {{ return m_S2CStub; }}", ""]
	sent = [message for message in requests if message.context != "none"]
	for message in sent:
		unnamed = ", ".join(_parameter(kind, f"/*{name}*/") for kind, name in message.arguments)
		lines.append(f"\tvirtual void {message.name}({unnamed}) {{}}")
	lines += ["", "protected:", f"\t{service}C2S::Proxy m_C2SProxy;", f"\t{service}S2C::Stub m_S2CStub;", "};", "",
		f"class Packet{service} : public Packet{service}Base", "{", "public:", "\tvoid DoAttach(RmiConnection& connection) override;"]
	lines += [f"\tvoid {message.name}({_parameters(message)}) override;" for message in sent]
	handled = [message for message in answers if message.handler]
	lines += ["};", "", "// The handlers, which game/requests defines"]
	lines += [f"void {message.handler}({_parameters(message)});" for message in handled]
	lines += ["", "/// Calls `bind(slot, handler)` for every message of the server that has a handler.",
		f"void BindHandlers([[maybe_unused]] {service}S2C::Stub& stub, [[maybe_unused]] const auto& bind)", "{"]
	lines += [f"\tbind(stub.{message.name}, &{message.handler});" for message in handled]
	return "\n".join(lines + ["}", ""])


def _direction(name, comment, messages):
	lines = [f"/// {comment}", f"struct {name}", "{", "\tenum Common : uint16_t", "\t{"]
	lines += [f"\t\t{message.name} = {message.id}," for message in messages]
	lines += ["\t};", "", "\tclass Proxy : public RmiProxy", "\t{", "\tpublic:"]
	lines += [f"\t\tbool {message.name}({_parameters(message, ['const HostList& to', 'const SendContext& context'])});" for message in messages]
	lines += ["\t};", "", "\tclass Stub : public RmiStub", "\t{", "\tpublic:"]
	lines += [f"\t\tRmiHandler<{', '.join(_type(kind) for kind, _ in message.arguments)}> {message.name};" for message in messages]
	return lines + ["", "\tprotected:", "\t\tbool Dispatch(uint16_t id, MessageBuffer& message, const CallContext& context) override;", "\t};",
		"};", ""]


def _source(service, parts, records):
	lines = [f"// Made from schema/messages/{service}.schema.", f'#include "game/protocol/{service}Messages.h"', ""]
	groups = sorted({records[kind].group for kind in _records(parts, records)})
	lines += [f'#include "game/protocol/{group}Records.h"' for group in groups] + [""]
	for direction, kind in (("C2S", "requests"), ("S2C", "answers")):
		name, messages = service + direction, parts[kind].members
		for message in messages:
			passed = "".join(f", {name}" for _, name in message.arguments)
			lines += [f"bool {name}::Proxy::{message.name}({_parameters(message, ['const HostList& to', 'const SendContext& context'])})",
				"{", f"\treturn Call(to, context, Common::{message.name}{passed});", "}"]
		lines += ["", f"bool {name}::Stub::Dispatch(uint16_t id, MessageBuffer& message, const CallContext& context)", "{",
			"\tswitch (id)", "\t{"]
		lines += [f"\tcase Common::{message.name}: return Handle(message, context, {message.name});" for message in messages]
		lines += ["\tdefault: return false;", "\t}", "}", ""]
	lines += [f"void Packet{service}::DoAttach(RmiConnection& connection)", "{", "\tm_C2SProxy.AttachTo(connection);",
		"\tconnection.Attach(m_S2CStub);", "}"]
	for message in parts["requests"].members:
		if message.context != "none":
			passed = "".join(f", {name}" for _, name in message.arguments)
			lines += [f"void Packet{service}::{message.name}({_parameters(message)})", "{",
				f"\tm_C2SProxy.{message.name}(kServerHost, {CONTEXTS[message.context]}{passed});", "}"]
	return "\n".join(lines + [""])


def _info(services):
	lines = ["// Made from schema/messages.", '#include "game/protocol/MessageInfo.h"', "", "#include <algorithm>", "",
		"static constexpr MessageInfo kMessages[] = {"]
	messages = [(message, service, kind == "requests") for service, parts in services.items() for kind, item in parts.items()
		for message in item.members]
	for message, service, request in sorted(messages, key=lambda entry: entry[0].id):
		kinds = " ".join(kind for kind, _ in message.arguments)
		lines.append(f"\t{{ {message.id}, {quoted(message.name)}, {quoted(service)}, {str(request).lower()}, {quoted(kinds)} }},")
	return "\n".join(lines + ["};", "", "std::span<const MessageInfo> AllMessages()", "{", "\treturn kMessages;", "}", "",
		"const MessageInfo* FindMessage(uint16_t id)", "{",
		"\tconst auto found = std::ranges::lower_bound(kMessages, id, {}, &MessageInfo::id);",
		"\treturn found != std::end(kMessages) && found->id == id ? found : nullptr;", "}", ""])

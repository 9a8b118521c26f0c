"""A small game server in another language. It shares no code with the game: its bytes follow the tables of docs/network.md, and its
records the text files of schema/. So whatever those do not say as the game speaks it fails the test.

	foreign_server.py CERTIFICATE PORT_FILE      serves until its input ends
"""

import os
import re
import socket
import ssl
import struct
import sys
import threading
import zlib
from pathlib import Path

SCHEMA = Path(__file__).resolve().parents[3] / "schema"
NUMBERS = {"bool": "?", "u8": "B", "u16": "H", "u32": "I", "u64": "Q", "i16": "h", "i32": "i", "i64": "q"}
JOIN, JOINED, MESSAGE, ZIPPED_MESSAGE, ACK, LEAVE = range(1, 7)
GATE, LOGIN, LOBBY = 2, 3, 4
GENERATION = 1  # of the protocol: rises with the one in docs/network.md
NOW, TOMORROW = 20260306211500000, 20260307050000000  # elsewhere on the globe than the player


def read_schema(folder):
	"""Each heading with the lines below it, all as lists of words."""
	found = []
	for file in sorted((SCHEMA / folder).glob("*.schema")):
		for line in file.read_text().splitlines():
			words = line.partition("#")[0].split()
			if words and line[0] != "\t":
				found.append((words, []))
			elif words and words[0] != "+":
				found[-1][1].append(words)
	return found


ENUMS = {heading[1]: "Q" if heading[2:] == ["u64"] else "B" for heading, _ in read_schema("enums")}
RECORDS = {heading[1]: members for heading, members in read_schema("records") if heading[0] == "record"}
MESSAGES = {}  # by name: the id and the types of the arguments
for heading, members in read_schema("messages"):
	for place, (name, *arguments) in enumerate(members):
		kinds = re.sub(r"\b(via|handler) \w+", "", " ".join(arguments)).split(",")
		MESSAGES[name] = int(heading[2]) + place, [kind.split()[:1] for kind in kinds if kind.strip()]
NAMES = {number: name for name, (number, _) in MESSAGES.items()}


def find_record(name, scope):
	while scope and f"{scope}.{name}" not in RECORDS:
		scope = scope.rpartition(".")[0]
	return f"{scope}.{name}" if scope else name


def write(kind, value, scope=""):
	"""What is left out becomes 0 or empty. A record with a single field may be given as that field's value."""
	first, *rest = kind
	if first == "list":
		return struct.pack("<H", len(value or [])) + b"".join(write(rest, each, scope) for each in value or [])
	if first == "array":
		given = list(value or [])
		return b"".join(write(rest[1:], each, scope) for each in given + [None] * (int(rest[0]) - len(given)))
	if first == "text":
		letters = (value or "").encode("utf-16-le")
		length = len(letters)
		compact = []
		while length >= 64:
			compact.append(length & 127 | 128)
			length >>= 7
		return bytes([*compact, length]) + letters
	if first in NUMBERS or first in ENUMS:
		return struct.pack("<" + (NUMBERS.get(first) or ENUMS[first]), value or 0)
	name = find_record(first, scope)
	fields = RECORDS[name]
	given = value if isinstance(value, dict) else {fields[0][0]: value}
	assert set(given) <= {field[0] for field in fields}, f"{name} has no such fields: {given}"
	return b"".join(write(field[1:], given.get(field[0]), name) for field in fields)


def read(kind, data, scope=""):
	"""Takes the value from the front of a bytearray."""

	def take(count):
		taken = bytes(data[:count])
		del data[:count]
		return taken

	first, *rest = kind
	if first == "list":
		return [read(rest, data, scope) for _ in range(struct.unpack("<H", take(2))[0])]
	if first == "array":
		return [read(rest[1:], data, scope) for _ in range(int(rest[0]))]
	if first == "text":
		length = shift = 0
		byte = 128
		while byte & 128:
			byte = take(1)[0]
			length |= (byte & 127) << shift
			shift += 7
		return take(length).decode("utf-16-le")
	if first in NUMBERS or first in ENUMS:
		form = "<" + (NUMBERS.get(first) or ENUMS[first])
		return struct.unpack(form, take(struct.calcsize(form)))[0]
	name = find_record(first, scope)
	return {field[0]: read(field[1:], data, name) for field in RECORDS[name]}


class Account:
	"""The only one. Each handler is named like its request and gives its answers: name, arguments."""

	def __init__(self, port):
		self.port = port
		self.gold, self.gems, self.energy, self.exp = 100, 3000, 20, 0
		self.items = {117001: 12}
		self.units = {2**62 + 1: 1}  # the largest ids are as good as others
		self.chat = []

	def server(self, kind):
		return {"addr_": b"127.0.0.1", "startPort_": self.port, "svrTP_": kind}

	def totals(self):
		return {"goods_": [{"type_": 0, "val_": self.gold}, {"type_": 1, "val_": self.gems}],
			"tickets_": [{"base_": {"idx_": 1, "cnt_": self.energy}}]}

	def gain(self, log=None, **changed):
		return {"totalGoods_": [self.totals()], "log_": [log or {}], "pack_": [changed]}

	def unit(self, uid):
		return {"uid_": uid, "tid_": self.units[uid], "grade_": 3, "sklLVs_": 0x01010101, "expLv_": {"lv_": 1}}

	def mail(self):
		return [{"mailUID_": 9, "endTM_": TOMORROW, "prod_": {"tp_": 1, "val_": 400}}]

	def ReqLoginSvrList(self):
		season = {"endTM_": TOMORROW, "nextTM_": TOMORROW + 1}
		yield "AckLoginSvrList", {"infos_": [{"info_": self.server(LOGIN)}], "common_": {"svrTM_": NOW, "verNum_": 1, "arenaTM_": season}}

	def ReqAccountAuthLogin(self, login):
		yield "AckLoginAndUserInfo", {
			"user_": {"nick_": "Änne 🔔", "uuid_": 2**40, "expLv_": {"lv_": 1}, "makeTime_": NOW, "lastLgnRwdTM_": NOW, "tutoVal_": 99999,
				"unitSCnt_": 50, "atftSCnt_": 50},
			"pack_": {"units_": [self.unit(uid) for uid in self.units], "items_": [{"tid_": tid, "cnt_": count} for tid, count in self.items.items()],
				"mailes_": {"infos_": self.mail(), "totalCnt_": [1]}},
			"tickets_": self.totals()["tickets_"], "goodsAll_": [self.gold, self.gems]}
		yield "NotiUserLoginChangeData", None

	def ReqMoveToLobby(self):
		yield "NotiMoveUserInSvrToSvr", {"info_": self.server(LOBBY), "key_": 2**63 + 5}

	def ReqLogOnCreditKey(self, key):
		yield ("AckLogOnCreditKey", None) if key == {"uuid_": 2**40, "key_": 2**63 + 5} else ("NotiCommonErr", 110015)

	def ReqReConnectUserInfo(self, user):
		yield "AckReConnectUserInfo", {"uuid_": user["uuid_"], "nowGoods_": [self.gold, self.gems]}

	def ReqMailTakeProduct(self, mail):
		self.gold += 400
		yield "AckMailTakeProductList", {"dels_": [mail["uid_"]], "mails_": {"totalCnt_": [0]}, "product_": self.gain({"goods_": [{"val_": 400}]})}

	def ReqPortalSummon(self, summon):
		new = [max(self.units) + 1 + place for place in range(summon["cnt_"])]
		self.units.update((uid, 7) for uid in new)
		self.items[117001] -= len(new)
		yield "AckPortalSummon", {"req_": summon, "ack_": {"product_": self.gain(units_=[self.unit(uid) for uid in new]),
			"consume_": [{"tid_": 117001, "remainCnt_": self.items[117001], "delCnt_": len(new)}]}}

	def ReqStorePurchase(self, order):
		self.gems -= 60
		item = {"tid_": 101002, "cnt_": 10}
		yield "AckStorePurchase", {"storeID_": order["storeID_"], "cnt_": 1, "products_": self.gain(items_=[item]),
			"sales_": [{"tid_": order["storeID_"], "val_": 1, "rstTM_": TOMORROW}]}

	def ReqStageStart(self, start):
		self.stage = start["tid_"]
		deck = {"id_": 11, "units_": start["units_"]["uids_"], "optVal_": start["optVal_"]["bits_"]}
		yield "AckStageStart", {"deck_": [deck]}

	def ReqStageEnd(self, end):
		self.exp += 45
		self.gold += 460
		self.energy -= 5
		yield "NotiUpdateTicket", self.totals()["tickets_"]
		yield "AckStageEnd", {"tid_": self.stage, "clear_": [{"tid_": self.stage, "clrVal_": end["starCnt_"]}],
			"rwd_": {"rwd_": self.gain(), "userExp_": [{"exp_": {"exp_": self.exp, "lv_": 2}}]}}

	def ReqSchoolClubCreate(self, club):
		founded = {**club, "id_": 2**32 - 1, "expLv_": {"lv_": 1}}
		member = {"com_": {"grade_": 3}, "user_": {"base_": {"uuid_": 2**40, "lv_": 1}, "nick_": "Änne 🔔"}}
		yield "AckSchoolClubCreate", {"consume_": {"goods_": self.totals()}, "sch_": {"clubs_": [{"com_": founded, "memCnt_": 1}], "mems_": [member]}}

	def ReqChatMessageClub(self, line):
		self.chat.append({"pos_": len(self.chat) + 1, "tm_": NOW, "uuid_": 2**40, **line})
		yield "AckChatMessageClub", self.chat[-1:]

	def answer(self, name, arguments):
		if hasattr(self, name):
			return getattr(self, name)(*arguments)
		name = {"ReqGetPityUnitList": "AckSetPityUnitList"}.get(name, name.replace("Req", "Ack", 1))
		return [(name, *[None] * len(MESSAGES[name][1]))]


class Session:
	"""Outlives its line: whatever the client has not acknowledged goes over the next one again."""

	def __init__(self):
		self.id, self.received, self.acknowledged, self.waiting = os.urandom(16), 0, 0, []
		self.line = None

	def acknowledge(self, count):
		del self.waiting[:count - self.acknowledged]
		self.acknowledged = count


class Server:
	def __init__(self, certificate, port_file):
		self.tls = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
		self.tls.load_cert_chain(certificate)
		self.listener = socket.create_server(("127.0.0.1", 0))
		port = self.listener.getsockname()[1]
		self.account, self.sessions = Account(port), {}
		self.cuts_line_at = "ReqPortalSummon"  # once, before the answer
		port_file.with_suffix(".new").write_text(str(port))
		port_file.with_suffix(".new").rename(port_file)

	def run(self):
		while True:
			threading.Thread(target=self.serve, args=[self.listener.accept()[0]], daemon=True).start()

	def serve(self, line):
		with self.tls.wrap_socket(line, server_side=True) as line, line.makefile("rwb") as stream:

			def send(kind, payload):
				stream.write(struct.pack("<IB", len(payload) + 1, kind) + payload)
				stream.flush()

			session = None
			while head := stream.read(5):
				length, kind = struct.unpack("<IB", head)
				payload = stream.read(length - 1)
				if kind == JOIN:
					session = self.join(payload, send)
					session.line = stream
				elif kind == LEAVE or session.line is not stream:
					return
				elif kind == ACK:
					session.acknowledge(*struct.unpack("<Q", payload))
					send(ACK, struct.pack("<Q", session.received))
				else:
					session.received += 1
					name, answers = self.receive(bytearray(zlib.decompress(payload, -15) if kind == ZIPPED_MESSAGE else payload))
					session.waiting += answers
					if name == self.cuts_line_at:
						self.cuts_line_at = None
						return
					for answer in answers:
						send(*answer)

	def join(self, payload, send):
		version, wanted, count = struct.unpack("<16s16sQ", payload)
		is_ours = version[:7] == b"Dravix" + bytes([GENERATION]) and version[7] in (GATE, LOGIN, LOBBY)
		session = Session() if wanted == bytes(16) else self.sessions.get(wanted)
		result = 1 if not is_ours else 0 if session else 2
		session = session or Session()
		self.sessions[session.id] = session
		send(JOINED, struct.pack("<BI16sQ", result, 0, session.id, session.received))
		session.acknowledge(count)
		for message in session.waiting:
			send(*message)
		return session

	def receive(self, message):
		"""Gives the request's name and the frames of its answers."""
		name = NAMES[struct.unpack("<H", message[:2])[0]]
		del message[:2]
		arguments = [read(kind, message) for kind in MESSAGES[name][1]]
		assert not message, f"{name} has more bytes than it should"
		answers = []
		for answer, *values in self.account.answer(name, arguments):
			number, kinds = MESSAGES[answer]
			written = struct.pack("<H", number) + b"".join(write(kind, value) for kind, value in zip(kinds, values))
			packer = zlib.compressobj(wbits=-15)
			answers.append((ZIPPED_MESSAGE, packer.compress(written) + packer.flush()) if len(written) > 500 else (MESSAGE, written))
		return name, answers


if __name__ == "__main__":
	server = Server(sys.argv[1], Path(sys.argv[2]))
	threading.Thread(target=server.run, daemon=True).start()
	sys.stdin.read()

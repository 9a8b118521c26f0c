/*
 * Plays the game against a server written apart from this code, in Python, to show that both sides
 * agree on the protocol. ForeignServer writes a certificate, starts the script and waits for the
 * file that names its port; Configure then leads the game there. The test signs in and sends
 * requests one after another, checking the game's state after each. Later steps build on what
 * earlier ones left behind, so their order matters.
 */
#include "OnlinePlayer.h"

#include "engine/core/Files.h"
#include "game/requests/MailRequests.h"
#include "game/requests/PortalRequests.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/requests/SchoolRequests.h"
#include "game/requests/StageRequests.h"
#include "game/requests/StoreRequests.h"
#include "game/rules/Goods.h"
#include "game/state/DeckData.h"
#include "game/state/MailData.h"
#include "game/state/SchoolData.h"
#include "game/state/ServerTime.h"
#include "tests/support/net/TestCertificate.h"

#include <thread>

/// foreign_server.py in a process of its own, which ends with this object.
class ForeignServer
{
public:
	ForeignServer()
	{
		// The script gets the certificate and its key in one file, which must exist before the
		// process starts.
		_files.Write("server.pem", _certificate.certificate + _certificate.key);
		const std::string folder = _folder.Path().string();
		// With `exec` Python takes the place of the shell, so closing the pipe waits for the
		// server itself and not for a shell around it.
		const std::string command = "exec python3 -B '" DRAVIX_SOURCE_DIR "/tests/game/online/foreign_server.py' '" + folder +
			"/server.pem' '" + folder + "/port'";
		_process.reset(::popen(command.c_str(), "w"));
		// Waits up to a minute, 6000 times 10 milliseconds. The port file is the sign that the
		// script has started.
		for (int tries = 0; tries < 6000 && !_files.Exists("port"); tries++)
			std::this_thread::sleep_for(std::chrono::milliseconds(10));
	}
	void Configure(Config& config) const
	{
		const auto custom = static_cast<size_t>(eServerSelectType::Custom);
		config._network = true;
		config._serverSelectType = eServerSelectType::Custom;
		config.ServerAddr.at(custom) = "127.0.0.1";
		// Without a port file this becomes port 0, so the game fails to connect instead of the
		// conversion throwing.
		config.ServerPort.at(custom) = static_cast<uint16_t>(std::stoi(_files.Read("port").value_or("0")));
		config._trustedCertificates = { _certificate.certificate };
	}

private:
	const TestCertificate _certificate = TestCertificate::Make();
	const TempFolder _folder;
	const Files _files{ _folder.Path() };
	// Declared last and so destroyed first: pclose waits for the process to end while its folder
	// still exists.
	std::unique_ptr<FILE, int (*)(FILE*)> _process{ nullptr, ::pclose };
};

TEST(ForeignServer, ThatKnowsOnlyTheDocumentsIsPlayedOn)
{
	const ForeignServer server;
	OnlinePlayer player([&server](Config& config) { server.Configure(config); });
	// The default argument is evaluated where `send` is called, so a failure names the line of the
	// request and not this one.
	const auto send = [&player](const Request& request, std::source_location line = std::source_location::current()) {
		player.WaitUntil([&request] { return request.Outcome() != nullptr; }, "an answer", line);
		EXPECT_TRUE(*request.Outcome()) << "line " << line.line();
	};
	// The index is `auto` because it may be an enumerator or a plain item number.
	const auto held = [&player](
						  eREWARDTYPE type, auto index) { return GetHaveCount(player.Info(), type, static_cast<int>(index)); };
	using enum eREWARDTYPE;

	player.SignIn();
	const GameInfo& info = player.Info();
	EXPECT_EQ(info.UserData.NickName, "Änne 🔔");
	EXPECT_EQ(GetCurrentServerTime(info).Hour(), 21);
	// Two to the power of 62, plus one, does not fit a double. An id that passed through a
	// floating-point number on its way would lose the one.
	EXPECT_EQ(info.UnitList.Items().at(0)->UnitUID, (int64_t{ 1 } << 62) + 1);

	send(Send_ReqMailTakeProduct(info.MailList.Items().at(0)->MailUID, 0));
	EXPECT_EQ(held(GOODS, eGOODSTYPE::GOLD), 500);
	EXPECT_TRUE(info.MailList.empty());

	send(Send_ReqPortalSummon(2, 10, 0)); // the line breaks before the answer
	// A summon carried out again after the broken line would leave more than eleven units.
	EXPECT_EQ(info.UnitList.size(), 11);
	EXPECT_EQ(held(ITEM, 117001), 2);

	send(Send_ReqStorePurchase(*info.GameTable->FindStore(100006), 1, {}));
	EXPECT_EQ(held(GOODS, eGOODSTYPE::CASH), 2940);
	EXPECT_EQ(held(ITEM, 101002), 10);

	DeckData deck;
	deck.UnitUIDList = { info.UnitList.Items().at(0)->UnitUID, info.UnitList.Items().at(1)->UnitUID };
	send(Send_ReqStageStart(101001, 1, deck, true));
	send(Send_ReqStageEnd(101001, true, 60'000, 3));
	EXPECT_EQ(info.GetDeckData(11)->UnitUIDList, deck.UnitUIDList);
	EXPECT_EQ(held(TICKET, eTICKETTYPE::AP), 15);
	EXPECT_EQ(info.UserData.Level, 2);

	send(Send_ReqSchoolCreate({}, "Glöckner", "GLK", eLANGUAGE::ESP, eJoinCondiType::Invite, 7, "", "¡Hola!"));
	EXPECT_EQ(info.SchoolData->SchoolName, "Glöckner");
	EXPECT_EQ(info.SchoolData->RankLimit, 7);
	// The largest value of 32 bits shows that the id is not read as a signed number.
	EXPECT_EQ(info.UserData.SchoolUID, UINT32_MAX);

	const std::string longLine(100, 'x');
	send(Send_ReqSendChatData(eSchoolChatType::CHAR, longLine, 0));
	EXPECT_EQ(info.SchoolData->SchoolChatList.at(0).Text, longLine);
}

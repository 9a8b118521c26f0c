// What a newcomer has been given survives every sudden end of his first sessions. Longer runs: DRAVIX_KILLS=100.
#include "Kill.h"
#include "Monkey.h"

#include "game/base/DeviceId.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LoginMessages.h"
#include "game/protocol/ProductMessages.h"
#include "game/state/ProgressData.h"
#include "tests/support/game/TutorialWalk.h"
#include "tests/support/model/NullPorts.h"
#include "tests/support/model/OfflineGame.h"
#include "tests/support/server/ScriptedServer.h"

#include <nlohmann/json.hpp>

#include <fstream>
#include <iostream>

static constexpr size_t kSummonedUnits = 10;
static constexpr int kLongestPlay = 20'000; // milliseconds
static constexpr const char* kMachineId = "machine";

/// Most ends come early, where the files are made, and some late.
static int MomentOf(Random& random)
{
	// Squaring crowds the moments towards the start: a share of 0.5 gives 5001 ms, not 10001, so
	// half of all kills fall within the first quarter. The added 1 matters too, as a timer set to
	// zero would never fire.
	const float share = random.Float();
	return 1 + static_cast<int>(share * share * kLongestPlay);
}

static void PlayTutorialUntilKilled(PlayerSetup setup, int milliseconds)
{
	// The timer starts before the device id is read and the player is made, so that a kill can
	// also strike while the first files are written.
	KillIn(milliseconds);
	// The seed is the moment of the kill, so the milliseconds in a failure message name the seed
	// as well.
	setup.seed = static_cast<uint64_t>(milliseconds);
	setup.device.uniqueId = ReadDeviceId(setup.data, kMachineId);
	Player player(std::move(setup));
	PlayFirstTutorial(player);
	// The tutorial may be over before the time is up. Returning would count as a failure in
	// IsKilled, and sleeping would not advance the timer, which counts processor time, so the game
	// keeps stepping.
	while (true)
		player.Wait(1);
}

/// What the disk holds.
struct Standing
{
	explicit Standing(const std::filesystem::path& data)
	{
		NullPorts ports;
		const Clock clock;
		Random random(1);
		OfflineGame game(data, clock, random);
		// Asked before the login. Without an account the other fields keep their lowest values, so
		// whatever a later kill leaves behind compares as no worse.
		exists = game.store.Has("NetLocalSvr");
		if (!exists)
			return;
		// A constructor cannot use the ASSERT forms, which return from the function. A failed
		// login is recorded here and the fields are still read.
		EXPECT_EQ(game.server.Proc_Login(), LocalResult::kSuccess);
		step = game.info.UserData.TutorialStep;
		units = game.info.UnitList.size();
	}

	bool exists = false;
	eTutorialStep step = eTutorialStep::Start;
	size_t units = 0;
};

// Each round plays on in the folder that the last kill left, in a child process, and this process
// then reads the disk and compares it with the reading before. A finished tutorial starts a new
// folder.
TEST(Kills, OfFirstSessionsLoseNoAccountAndNoPupil)
{
	Random random(static_cast<uint64_t>(Setting("DRAVIX_SEED", 1)));
	auto folder = std::make_unique<TempFolder>();
	auto before = std::make_unique<Standing>(folder->Path());
	int newcomers = 0, advances = 0;
	for (int kill = 0; kill < Setting("DRAVIX_KILLS", 2); ++kill)
	{
		const int milliseconds = MomentOf(random);
		ASSERT_TRUE(IsKilled([&] { PlayTutorialUntilKilled({ .data = folder->Path() }, milliseconds); }))
			<< milliseconds << " ms";
		auto now = std::make_unique<Standing>(folder->Path());
		// False counts as less than true, so an account may appear in any round but may not vanish
		// again.
		ASSERT_GE(now->exists, before->exists) << "kill " << kill << " after " << milliseconds << " ms";
		ASSERT_GE(now->step, before->step) << "kill " << kill;
		ASSERT_GE(now->units, before->units) << "kill " << kill;
		advances += now->step > before->step;
		before = std::move(now);
		if (before->step < eTutorialStep::FirstTutorial_End)
			continue;
		newcomers++;
		folder = std::make_unique<TempFolder>();
		// The reading must be taken anew along with the folder. Compared with the finished
		// account, an empty folder would look like a loss.
		before = std::make_unique<Standing>(folder->Path());
	}
	std::cout << "progress before " << advances << " kills, tutorials finished: " << newcomers << "\n";
}

/// Keeps its accounts in files, one each, and so outlives the process of the game. Each answers only to the device that it was
/// made for.
class RememberingServer : public ScriptedServer
{
public:
	/// New accounts begin at this step of the tutorial, with so many pupils.
	explicit RememberingServer(
		std::filesystem::path folder, eTutorialStep firstStep = eTutorialStep::Lobby_14001, int firstUnits = 0)
		: _folder(std::move(folder)), _units(firstUnits), _step(static_cast<int>(firstStep))
	{
		On(LoginC2S::ReqAccountAuthLogin, [this] { LogIn(); });
		On(GlobalC2S::ReqSetTutorialVal, [this] {
			// The step is stored before it is acknowledged, so the game never hears of progress
			// that the server has yet to write. The purchase below keeps the same order.
			_step = std::stoi(received.back().arguments);
			Store();
			Push(GlobalS2C::AckSetTutorialVal, received.back().arguments);
		});
		On(ProductC2S::ReqStorePurchase, [this] {
			// Taking the larger number makes a repeated purchase harmless: 0 pupils become 10, a
			// second request after a kill leaves 10, and an account that began with 40 keeps 40.
			_units = std::max<int>(_units, kSummonedUnits);
			Store();
			Push(ProductS2C::AckStorePurchase, "{'products_': {'pack_': [" + Units() + "]}}");
		});
	}

	bool Send(std::span<const HostId> to, const SendContext& context, const MessageBuffer& message) override
	{
		// The base class goes first, as the check below reads what it has received. A request to
		// move to the lobby shows that the login answer arrived, and the empty file marks that
		// account as seen. Making it again changes nothing.
		const bool isSent = ScriptedServer::Send(to, context, message);
		if (!received.empty() && received.back().id == LoginC2S::ReqMoveToLobby)
			std::ofstream(_folder / (std::to_string(_id) + ".seen"));
		return isSent;
	}

private:
	void LogIn()
	{
		const auto request = nlohmann::json::parse(received.back().arguments);
		const std::string device = request.at("accountID_").at("str_");
		_id = request.at("uuid_");
		_device = device;
		// An id of 0 asks for a new account, which gets the first free number: with files 1 and 2
		// present it becomes 3.
		if (_id == 0)
			for (_id = 1; std::filesystem::exists(_folder / std::to_string(_id));)
				_id++;
		// For a new account there is no file, so the stream fails to open and leaves all three
		// values alone: the step and units from the constructor, and the device from the request.
		// The check below then passes.
		std::ifstream(_folder / std::to_string(_id)) >> _step >> _units >> _device;
		// Returning before Store leaves the file of the rightful device as it was.
		if (_device != device)
			return Push(GlobalS2C::NotiCommonErr, "100008");
		Store();
		// Doubled braces come out of Format as single ones. The units are added afterwards, since
		// their own braces would be taken for placeholders.
		Push(LoginS2C::AckLoginAndUserInfo,
			Format("{{'user_': {{'uuid_': {0}, 'tutoVal_': {1}, 'unitSCnt_': 50, 'atftSCnt_': 50}}, 'pack_': ", _id, _step) +
				Units() + "}");
		Push(LoginS2C::NotiUserLoginChangeData);
	}

	std::string Units() const
	{
		std::string units;
		// The ids follow from the count alone, 501 to 510 for ten pupils, so a new process hands
		// out the same ones without storing them.
		for (int unit = 1; unit <= _units; unit++)
			units += (unit > 1 ? ", " : "") + ("{'uid_': " + std::to_string(500 + unit)) +
				", 'tid_': 7, 'grade_': 1, 'expLv_': {'lv_': 1}}";
		return "{'units_': {'infos_': [" + units + "]}}";
	}

	void Store() const { std::ofstream(_folder / std::to_string(_id)) << _step << " " << _units << " " << _device << "\n"; }

	std::filesystem::path _folder;
	int _id = 0, _units, _step;
	std::string _device;
};

/// An account that was made by a version which took the machine's id for the device's.
static void PutOldAccount(const TempFolder& folder)
{
	// The server's file and the client's setting must name the same account, here 1. The client
	// has a subfolder of its own, so its files do not mix with the numbered accounts.
	std::ofstream(folder / "1") << static_cast<int>(eTutorialStep::Lobby_14001) << " 0 " << kMachineId << "\n";
	Settings(folder / "data/settings.db").SetText("User_AccountUUID", "1");
}

TEST(Kills, NeverCostAGuestHisAccountOnAServer)
{
	Random random(static_cast<uint64_t>(Setting("DRAVIX_SEED", 1)));
	auto folder = std::make_unique<TempFolder>();
	int newcomers = 0, signIns = 0;
	for (int kill = 0; kill < Setting("DRAVIX_KILLS", 2); ++kill)
	{
		const int milliseconds = MomentOf(random);
		const auto play = [&] {
			// The server lives in the child and dies with the player, so only its files carry an
			// account from one round to the next.
			RememberingServer server(folder->Path());
			PlayTutorialUntilKilled(
				{ .data = *folder / "data",
					.servers = { .configure = [](Config& config) { config._network = true; }, .link = &server } },
				milliseconds);
		};
		ASSERT_TRUE(IsKilled(play)) << milliseconds << " ms";
		// An account whose answer was lost on its way was never the player's.
		int seen = 0;
		for (const auto& entry : std::filesystem::directory_iterator(folder->Path()))
			seen += entry.path().extension() == ".seen";
		// Two marks would mean that the player reached the lobby with a second account. None is
		// fine, as the kill may come before the lobby.
		ASSERT_LE(seen, 1) << "kill " << kill << " after " << milliseconds << " ms";
		signIns += seen;
		int step = 0;
		std::ifstream(*folder / "1") >> step;
		if (step < static_cast<int>(eTutorialStep::Lobby_15001))
			continue;
		newcomers++;
		folder = std::make_unique<TempFolder>();
		// After the first, third and fifth finished newcomer the next folder starts with an old
		// account, and otherwise it starts empty.
		if (newcomers % 2 == 1)
			PutOldAccount(*folder);
	}
	std::cout << "signed in before " << signIns << " kills, first summons kept: " << newcomers << "\n";
}

TEST(Kills, NeverCostAVeteranHisAccountOnAServer)
{
	constexpr int kPupils = 40;
	Random random(static_cast<uint64_t>(Setting("DRAVIX_SEED", 1)));
	const TempFolder folder;
	// Every entry builds a new server and a new player over the same folder, so whatever is found
	// after a kill was read from files.
	const auto enter = [&folder](auto play, std::optional<Account> account = {}) {
		RememberingServer server(folder.Path(), eTutorialStep::FirstTutorial_End, kPupils);
		Player player({ .account = std::move(account),
			.scene = "Title",
			.device = { .uniqueId = ReadDeviceId(folder / "data", kMachineId) },
			.data = folder / "data",
			.servers = { .configure = [](Config& config) { config._network = true; }, .link = &server } });
		player.Tap("kBtnStart");
		player.WaitFor("MainPopup");
		play(player);
	};
	// Account 1 is made here and left in the normal way, so each kill below has something to lose.
	enter([](Player& player) { player.Wait(1); }, Account());
	for (int kill = 0; kill < Setting("DRAVIX_KILLS", 2); ++kill)
	{
		const int milliseconds = random.Range(1, 3000);
		const auto play = [&] {
			enter([milliseconds](Player& player) {
				Monkey monkey(player, static_cast<uint64_t>(milliseconds));
				monkey.FindLobby();
				// Set only once the lobby is reached, so the time counts from there and the kills
				// fall into play, not into signing in.
				KillIn(milliseconds);
				while (true)
					monkey.Act();
			});
		};
		ASSERT_TRUE(IsKilled(play)) << milliseconds << " ms";
		enter([&](Player& player) {
			ASSERT_EQ(player.Info().UserData.UUID, 1) << "kill " << kill;
			ASSERT_EQ(player.Info().UnitList.size(), static_cast<size_t>(kPupils)) << "kill " << kill;
		});
		// The server gives a new account the first free number, which is 2 while file 1 exists.
		ASSERT_FALSE(std::filesystem::exists(folder / "2")) << "a new account has taken its place";
	}
}

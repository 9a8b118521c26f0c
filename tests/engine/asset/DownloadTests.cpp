/*
 * Runs BundleStore against a real web server on this machine and a temporary folder that stands
 * for the player's device. The fixture puts SampleContent on the server and lists its bundles in
 * `all`; Run then plays one start of the game with a new Http and a new store, so that only what
 * lies on the disk carries over to the next. The tests disturb the server, the files or the
 * process in between, and judge by the fault reported and by how many requests or bytes the server
 * counted.
 */
#include "SampleContent.h"
#include "WebServer.h"

#include "engine/asset/BundleStore.h"
#include "engine/core/Parallel.h"
#include "engine/core/Text.h"
#include "tests/support/Errors.h"

#include <csignal>
#include <thread>

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>

namespace
{

/// Sample bundles on a server, and a player's device to download them to.
class Downloads : public testing::Test
{
protected:
	Downloads()
	{
		for (const auto& [path, bytes] : content.files)
			server.Put(path, bytes);
		catalog = Catalog::Parse(content.files["Addressables/catalog.json"], server.Address() + "Addressables");
		for (const BundleInfo& bundle : catalog->Bundles())
		{
			// These pointers lead into the catalog, so `all` has to be filled anew whenever the
			// catalog is replaced.
			all.push_back(&bundle);
			size += bundle.size;
		}
	}

	// Three attempts: a fault that lasts therefore shows up below as three requests.
	static constexpr DownloadPatience kHurry{ 3, 0, 60 };      // no pause between attempts
	static constexpr DownloadPatience kImpatient{ 3, 0, 1.5 }; // only where silence is what is tested

	/// One start of the game: fetches everything and gives what went wrong.
	eDownloadFault Run(DownloadPatience patience = kHurry)
	{
		Http http;
		BundleStore store(http, folder.Path(), patience);
		const Download download = store.Fetch(all);
		store.Finish(download);
		// Three views of one result have to agree: the download's success, what the store finds
		// missing, and the error text.
		EXPECT_EQ(download.IsSuccess(), store.Missing(all).empty());
		EXPECT_EQ(download.IsSuccess(), download.Error().empty());
		return download.Fault();
	}

	/// Where a bundle lies on the device.
	std::filesystem::path FileOf(const std::string& name) const
	{
		// The name must be that of a bundle in `all`, as the result is used without a check.
		const auto bundle = std::find_if(all.begin(), all.end(), [&](const BundleInfo* info) { return info->name == name; });
		return folder.Path() / ToLower(name) / (*bundle)->hash;
	}

	SampleContent content;
	WebServer server;
	TestFolder folder;
	std::shared_ptr<const Catalog> catalog;
	std::vector<const BundleInfo*> all;
	uint64_t size = 0; // of all
	// Initialised from `content`, which therefore has to be declared before it.
	const std::string sounds = content.bundleFiles["Sounds"];
};

} // namespace

TEST_F(Downloads, BringEverythingOnce)
{
	Http http;
	BundleStore store(http, folder.Path(), kHurry);
	EXPECT_EQ(store.Missing(all).size(), 3u);
	// The second Fetch asks for the same bundles while the first is still under way, and must join
	// it instead of loading them twice.
	const Download download = store.Fetch(all), same = store.Fetch(all);
	EXPECT_EQ(download.Total(), size);
	EXPECT_EQ(download.Progress(), 0);
	store.Finish(download);
	EXPECT_TRUE(download.IsSuccess());
	EXPECT_TRUE(same.IsSuccess());
	EXPECT_EQ(download.Progress(), 1);
	EXPECT_EQ(store.Find(*all[2])->Read("Sound/1.ogg").View(), SampleContent::Noise(300'000, 3));
	EXPECT_EQ(Run(), eDownloadFault::None);
	// One request for each of the three bundles: neither the second Fetch nor the second start has
	// added any.
	EXPECT_EQ(server.Requests(), 3);
}

TEST_F(Downloads, SurviveFaults)
{
	ExpectError("The bundle Sounds is damaged");
	struct Case
	{
		const char* name;
		eMischief mischief;
		// How many answers go wrong before the server behaves again; 99 is more than the attempts
		// can use up.
		int times;
		eDownloadFault expected;
		// Requests for this one bundle during the first run, the failed ones included.
		int requests;
	};
	// With two server errors, for example, the attempts see 500, 500 and 200: three requests and
	// no fault. The drip never falls silent, yet at a byte every 20 ms some 300,000 bytes would
	// take over 100 minutes, so slowness has to count as a failure as well.
	const Case cases[] = {
		{ "the connection dies once", eMischief::CutOff, 1, eDownloadFault::None, 2 },
		{ "the connection always dies at once", eMischief::CutOff, 99, eDownloadFault::NoConnection, 3 },
		{ "the connection falls silent", eMischief::Silence, 1, eDownloadFault::None, 2 },
		{ "the server is unwell", eMischief::ServerError, 2, eDownloadFault::None, 3 },
		{ "the server drips", eMischief::Drip, 99, eDownloadFault::NoConnection, 3 },
		{ "more than was announced", eMischief::TooLong, 99, eDownloadFault::Damaged, 3 },
		{ "damaged once on the way", eMischief::WrongBytes, 1, eDownloadFault::None, 2 },
		{ "damaged on the server", eMischief::WrongBytes, 99, eDownloadFault::Damaged, 3 },
	};
	for (const Case& c : cases)
	{
		// Without this, the bundles of the case before would still be there and nothing would be
		// requested.
		std::filesystem::remove_all(folder.Path());
		const int before = server.Requests(sounds);
		server.Misbehave(sounds, c.mischief, c.times);
		const bool stalls = c.mischief == eMischief::Silence || c.mischief == eMischief::Drip;
		EXPECT_EQ(Run(stalls ? kImpatient : kHurry), c.expected) << c.name;
		EXPECT_EQ(server.Requests(sounds) - before, c.requests) << c.name;

		// The player tries again, and only what had failed is fetched.
		server.Misbehave(sounds, eMischief::None);
		// Counted over all paths this time, so that fetching one of the undamaged bundles again
		// would show as well.
		const int total = server.Requests();
		EXPECT_EQ(Run(), eDownloadFault::None) << c.name;
		EXPECT_EQ(server.Requests() - total, c.expected == eDownloadFault::None ? 0 : 1) << c.name;
	}
}

TEST_F(Downloads, MissingOnTheServer)
{
	server.Remove(sounds);
	// The other two bundles can be had, but one that is missing decides the fault of the whole
	// download.
	EXPECT_EQ(Run(), eDownloadFault::Missing);
	EXPECT_EQ(server.Requests(sounds), 1) << "asking again would not help";
}

TEST_F(Downloads, NoServerAtAll)
{
	// Nothing is expected to listen on port 1, so the connection is refused; hash and size never
	// come into play.
	const BundleInfo lost{ "Lost", std::string(64, 'a'), 10, "http://127.0.0.1:1/a.bundle" };
	all = { &lost };
	EXPECT_EQ(Run(), eDownloadFault::NoConnection);
}

TEST_F(Downloads, GoOnWhereTheyBrokeOff)
{
	server.Misbehave(sounds, eMischief::CutOff, 1);
	EXPECT_EQ(Run(), eDownloadFault::None);
	// The broken answer counts half of the bundle and the next one the rest; starting over would
	// make the sum larger than `size`.
	EXPECT_EQ(server.Sent(), size) << "no byte was sent twice";
}

TEST_F(Downloads, ComeFromAFolderJustTheSame)
{
	const TestFolder shared;
	content.WriteTo(shared.Path());
	catalog = Catalog::Parse(content.files["Addressables/catalog.json"], "file://" + shared.Path().string() + "/Addressables");
	// The old pointers led into the catalog that has just been replaced.
	all.clear();
	for (const BundleInfo& bundle : catalog->Bundles())
		all.push_back(&bundle);
	std::filesystem::remove(shared.Path() / sounds);
	EXPECT_EQ(Run(), eDownloadFault::Missing);
	content.WriteTo(shared.Path());
	EXPECT_EQ(Run(), eDownloadFault::None);
	// The web server still offers the same bundles, so this shows that they really came from the
	// folder.
	EXPECT_EQ(server.Requests(), 0);
}

TEST_F(Downloads, WhatGoesBadOnTheDiskIsFetchedAgain)
{
	ExpectError("The bundle Sounds is damaged");
	const std::string& bytes = content.files[sounds];
	std::string flipped = bytes;
	flipped[bytes.size() / 2] ^= 1;
	// The first changes the size, the second only the content, and the third is a sound bundle
	// that merely has the wrong hash.
	const std::pair<const char*, std::string> cases[] = {
		{ "cut off", bytes.substr(0, 1000) },
		{ "one bit", flipped },
		{ "another whole bundle", content.files[content.bundleFiles["Common"]] },
	};
	ASSERT_EQ(Run(), eDownloadFault::None);
	const std::filesystem::path file = FileOf("Sounds");
	for (const auto& [name, damaged] : cases)
	{
		const int before = server.Requests(sounds);
		const auto time = last_write_time(file);
		Files(file.parent_path()).Write(file.filename().string(), damaged);
		last_write_time(file, time + std::chrono::seconds(1)); // the disk's clock may not have moved on since the download
		EXPECT_EQ(Run(), eDownloadFault::None) << name;
		// The second start has to find the new copy good: both together make one request.
		EXPECT_EQ(Run(), eDownloadFault::None) << name;
		EXPECT_EQ(server.Requests(sounds) - before, 1) << name;
	}
}

TEST_F(Downloads, DamageThatLeavesNoTraceIsFoundWhereItIsRead)
{
	ExpectError("The bundle Texts is damaged");
	BundleWriter writer;
	writer.Add("Text/1.txt", std::string(100'000, 'a'));
	std::string bytes = writer.Finish();
	const BundleInfo texts{ "Texts", Sha256(bytes), bytes.size(), server.Address() + "texts" };
	server.Put("texts", bytes);
	all = { &texts };
	ASSERT_EQ(Run(), eDownloadFault::None);

	const std::filesystem::path file = FileOf("Texts");
	const auto time = last_write_time(file);
	// Size and time stay as they were, so nothing but reading the content can tell.
	std::fill(bytes.end() - 8, bytes.end(), '\xff');
	Files(file.parent_path()).Write(file.filename().string(), bytes);
	last_write_time(file, time);
	{
		Http http;
		BundleStore store(http, folder.Path());
		const auto bundle = store.Find(texts);
		ASSERT_NE(bundle, nullptr) << "a start does not read whole bundles that it knows";
		EXPECT_THROW(bundle->Read("Text/1.txt"), AssetError);
	}
	// Run makes a new store, so what the failed read found out has to outlast the old one.
	EXPECT_EQ(Run(), eDownloadFault::None);
	EXPECT_EQ(server.Requests("texts"), 2) << "the next start fetches it again";
}

TEST_F(Downloads, ThreadsThatWantOneBundleShareOneCheck)
{
	ASSERT_EQ(Run(), eDownloadFault::None);
	Http http;
	BundleStore store(http, folder.Path());
	std::vector<std::shared_ptr<const Bundle>> found(8);
	// Eight calls compete for one bundle that this new store has not opened yet.
	ForEachInParallel(found.size(), [&](size_t i) { found[i] = store.Find(*all.front()); });
	ASSERT_NE(found.front(), nullptr);
	// Shared pointers compare by address, so equal bundles in separate objects would not pass.
	EXPECT_EQ(found, decltype(found)(found.size(), found.front())); // each check opens a bundle of its own
}

TEST_F(Downloads, WhatIsDeletedWhileItIsCheckedIsMissing)
{
	// The outcome hangs on how the two threads interleave, hence several rounds, each with a fresh
	// download.
	for (int round = 0; round < 5; round++)
	{
		ASSERT_EQ(Run(), eDownloadFault::None);
		Http http;
		BundleStore store(http, folder.Path());
		std::thread check([&] { store.Missing(all); });
		store.RemoveAll();
		check.join();
		// Whichever thread came first, the check must not leave behind the belief that a deleted
		// bundle is still there.
		EXPECT_EQ(store.Missing(all).size(), all.size());
	}
}

TEST_F(Downloads, AFullDisk)
{
	// Stands in for a full disk: the system refuses to let a file grow past the limit of 100,000
	// bytes, and each bundle is larger than that.
	rlimit before;
	::getrlimit(RLIMIT_FSIZE, &before);
	// By default this signal ends the process; ignored, it lets the write fail with an error
	// instead.
	std::signal(SIGXFSZ, SIG_IGN);
	// The hard limit stays as it was, or the old soft limit could not be restored.
	const rlimit full{ 100'000, before.rlim_max };
	::setrlimit(RLIMIT_FSIZE, &full);
	// The limit holds for the whole process, so the result is only checked once it is lifted.
	const eDownloadFault fault = Run();
	::setrlimit(RLIMIT_FSIZE, &before);
	EXPECT_EQ(fault, eDownloadFault::NoRoom);
	EXPECT_EQ(Run(), eDownloadFault::None) << "the player has made room";

	// 2^60 bytes are more than the disk has free.
	const BundleInfo huge{ "Huge", std::string(64, 'a'), uint64_t(1) << 60, server.Address() + sounds };
	all = { &huge };
	const int requests = server.Requests();
	EXPECT_EQ(Run(), eDownloadFault::NoRoom);
	EXPECT_EQ(server.Requests(), requests) << "what cannot fit is not begun";
}

TEST_F(Downloads, TheProgramIsKilledAtAnyMoment)
{
	for (const uint64_t until : { size / 10, size / 3, size / 2, size * 9 / 10, size })
	{
		std::filesystem::remove_all(folder.Path());
		// The child goes on without a server thread; the parent's server answers it.
		const pid_t player = server.Fork();
		if (player == 0)
		{
			Http http;
			BundleStore store(http, folder.Path(), kHurry);
			const Download download = store.Fetch(all);
			// Both have to be polled, or nothing arrives and the loop does not end. SIGKILL then
			// leaves no chance for destructors or a last write.
			while (download.Received() < until)
			{
				http.Poll(0.001);
				store.Poll();
			}
			::kill(::getpid(), SIGKILL);
		}
		ASSERT_GT(player, 0);
		::waitpid(player, nullptr, 0);
		Http http;
		BundleStore store(http, folder.Path());
		// A quarter of everything may be lost. Of some 900,000 bytes killed at the half, at most
		// 450,000 + 225,000 = 675,000 may still be missing.
		EXPECT_LE(store.SizeOf(store.Missing(all)), size - until + size / 4) << "the player reads what is left";
		// Sent waits for the answers still under way, so those to the killed child do not count
		// towards the next run.
		const uint64_t sent = server.Sent();
		EXPECT_EQ(Run(), eDownloadFault::None) << "killed after " << until;
		EXPECT_LE(server.Sent() - sent, size - until + size / 4) << "what had arrived was kept";
	}
}

TEST_F(Downloads, OldVersionsAreCleanedUp)
{
	ASSERT_EQ(Run(), eDownloadFault::None);
	const auto newer = Catalog::Parse(SampleContent("2").files["Addressables/catalog.json"], "http://x");
	Http http;
	BundleStore store(http, folder.Path(), kHurry);
	const auto inUse = store.Find(*all[1]);
	std::vector<const BundleInfo*> used;
	for (const BundleInfo& bundle : newer->Bundles())
		used.push_back(&bundle);
	store.RemoveAllBut(used);
	EXPECT_EQ(inUse->Read("Icon/1.txt").View(), "icon one, version 1") << "still readable for those who hold it";
	// Version 2 differs in the icons only; the other two bundles keep their hashes, so their files
	// serve both versions.
	EXPECT_EQ(store.Missing(all), std::vector{ all[1] });
	store.RemoveAll();
	EXPECT_EQ(store.Missing(all).size(), 3u);
	EXPECT_TRUE(std::filesystem::is_empty(folder.Path()));
}

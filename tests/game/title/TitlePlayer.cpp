/*
 * Plays the title as a player would, through taps and what is to be seen, against a local patch
 * server and scripted game servers. Surroundings holds what survives the end of a game, and
 * SetupFor turns it into the setup of a Player. TitlePlayer adds the steps that are special to the
 * title: waiting for a message, and going on until the title waits for a touch. The scripted
 * servers are made anew at each start, while the patch server and the folder stay.
 */
#include "TitlePlayer.h"

#include "game/title/TitleUIManager.h"

#include <fstream>
#include <sstream>

// An unreadable file comes back as an empty text.
std::string ReadMade(const std::string& path)
{
	std::ifstream file(DRAVIX_BUILD_DIR "/game/patch/" + path, std::ios::binary);
	return (std::ostringstream() << file.rdbuf()).str();
}

Surroundings::Surroundings()
{
	// Names the same bundle version as the server's values below; the game would look elsewhere if
	// only one of them changed.
	const std::string content = "live/GALAXY/0.0.1/";
	server.Put("version.json", R"({ "version-live": "1.0.0", "version-qa": "9.9.9" })");
	PutServer(R"({ "galaxy_store_version": 1, "galaxy_server": true, "galaxy_bundle_version": "0.0.1" })");
	for (const char* file : { "AssetBundles/Android", "AssetBundles/system" })
		server.Put(content + file, ReadMade(content + file));

	// Three small bundles, where the real ones would take their time.
	CatalogWriter catalog;
	int seed = 0;
	for (const std::string label : { "UI_Common", "SoundUI", "LocalUnit" })
	{
		BundleWriter writer;
		writer.Add("Test/" + label + ".txt", "this is " + label);
		writer.Add("Test/" + label + ".bytes", SampleContent::Noise(200'000, ++seed));
		const std::string bytes = writer.Finish(), hash = Sha256(bytes);
		const int bundle = catalog.AddBundle(label, hash, bytes.size());
		catalog.AddAsset("Test/" + label + ".txt", bundle, { label });
		catalog.AddAsset("Test/" + label + ".bytes", bundle, { label });
		bundles[label] = content + "Addressables/" + CatalogWriter::FileOf(label, hash);
		// Kept under the name that holds the hash, and listed by label, so that a test can damage
		// or count one bundle.
		server.Put(bundles[label], bytes);
		this->bytes += static_cast<int64_t>(bytes.size());
	}
	PutCatalog(std::move(catalog));
}

void Surroundings::PutCatalog(CatalogWriter catalog)
{
	// A label without assets still has to be known to the catalog, or the patch reports that
	// something is missing.
	for (const std::string& label : AddressableMgr().DownLoadLabelList)
		catalog.AddLabel(label);
	for (const char* label : { "UIIcon_AOS", "LocalUnit_AOS", "Temp_AOS", "UIIcon_iOS", "LocalUnit_iOS", "Temp_iOS" })
		catalog.AddLabel(label);
	const std::string json = catalog.Finish();
	server.Put("live/GALAXY/0.0.1/Addressables/catalog_0.0.1.json", json);
	server.Put("live/GALAXY/0.0.1/Addressables/catalog_0.0.1.hash", Sha256(json));
}

void Surroundings::HasPlayedBefore()
{
	// Writes into the folder that the game later gets as its data, and both objects are gone
	// before a game opens the same files. With these two values the title asks for neither
	// language nor terms.
	Settings store(folder.Path() / "settings.db");
	FSaveData saved(store, folder.Path() / "settings.key");
	saved.SetValue(eSAVETYPE::LANGUAGE, static_cast<int>(eLANGUAGE::ENG));
	saved.SetValue(eSAVETYPE::TERMSOFUSE, true);
}

static PlayerSetup SetupFor(const Surroundings& around, const std::function<void(Config&)>& configure)
{
	// Holds copies of the address and of configure, since it may be called after this function has
	// returned.
	const auto goOnline = [address = around.server.Address(), configure](Config& config) {
		config._network = config._updateBundle = true;
		config._patchServerAddr = address;
		if (configure)
			configure(config);
	};
	// The setup keeps a pointer to the scripted server inside the optional. A later emplace builds
	// the new server in the same place, so the pointer stays good over a restart.
	return { .device = around.device,
		.data = around.folder.Path(),
		.servers = { goOnline, { 1, 0, around.silence }, &around.gameServers.emplace() } };
}

// The base is built before _around, so the setup is made from the parameter and not from the
// member.
TitlePlayer::TitlePlayer(const Surroundings& around, const std::function<void(Config&)>& configure)
	: Player(SetupFor(around, configure)), _around(around)
{
}

void TitlePlayer::Restart()
{
	// The new server must stand before the game starts again, for the old one has already served
	// its game.
	_around.gameServers.emplace();
	Player::Restart();
}

void TitlePlayer::WaitForMessage(std::string text, Line line)
{
	const char* label = "SystemMessageUnit/kTextLabel";
	// The wanted text is stripped to the form in which it is shown. Only the beginning has to
	// match, and the label is read only once it can be seen.
	WaitUntil(
		[&] { return Sees(label) && Read(label).starts_with(ShapedText::Strip(text)); }, "the message \"" + text + "\"", line);
}

bool TitlePlayer::IsReady()
{
	// There may be no title at all, as between two scenes; that counts as not ready.
	const TitleUIManager* title = TitleUIManager::Instance();
	return title && title->TitleStateType() == eTitleStateType::DravixReady && title->IsWaitingForTouch();
}

void TitlePlayer::Continue(Line line)
{
	// One tap at most for each call. The buttons of a message are tried before those of the title
	// that it covers.
	const auto goOn = [this] {
		if (IsReady())
			return true;
		for (const char* button : { "SystemMessageUnit/kYesBtn", "SystemMessageUnit/kOkBtn", "TitlePopup/kBtnStart",
				 "TitlePopup/kBtnProgress", "TitlePopup/kVideoSkipBtn" })
			if (CanTap(button))
			{
				Tap(button);
				Wait(0.5f); // for the title to answer
				break;
			}
		return false;
	};
	WaitUntil(goOn, "the title to be ready", line);
}

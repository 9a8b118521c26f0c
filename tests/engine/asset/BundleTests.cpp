/*
 * Writes small bundles, pictures and catalogs, reads them back and compares, then feeds the same
 * readers damaged or nonsensical input. The bytes come from BundleWriter, PictureFile::Write or
 * SampleContent and mostly go straight into the readers; only one test takes the way over a file
 * on the disk. A refusal has to arrive as an AssetError, since the tests let no other exception
 * pass. Random damage starts from a fixed seed, so a failure can be repeated.
 */
#include "SampleContent.h"

#include "engine/asset/Catalog.h"
#include "engine/asset/PictureFile.h"
#include "engine/core/Text.h"

#include <gtest/gtest.h>

namespace
{

// One content that packs well, one of noise that does not, and an empty one; the tests below rely
// on these names and sizes.
std::string SampleBundle()
{
	BundleWriter writer;
	writer.Add("Text/Long.txt", std::string(5000, 'x'));
	writer.Add("Sound/1.ogg", SampleContent::Noise(700, 1));
	writer.Add("Empty", "");
	return writer.Finish();
}

PictureFile SamplePicture() { return { 3, 2, AssetBytes(std::string("rgbargbargbargbargbargba")) }; }

} // namespace

TEST(Bundle, GivesBackWhatWasPutIn)
{
	const auto bundle = Bundle::FromBytes(SampleBundle());
	ASSERT_EQ(bundle->Count(), 3u);
	EXPECT_EQ(bundle->Read("Text/Long.txt").View(), std::string(5000, 'x'));
	EXPECT_EQ(bundle->Read("Empty").View(), "");
	// What gains nothing from packing lies ready for use, on a whole multiple of 64.
	const std::string bytes = SampleBundle();
	// If the noise did not lie there unpacked, find would give npos, and npos % 64 is 63, so that
	// fails too.
	EXPECT_EQ(bytes.find(SampleContent::Noise(700, 1)) % 64, 0u);
	EXPECT_FALSE(bundle->Has("Text/Long"));
	EXPECT_THROW(bundle->Read("Text"), AssetError);
	// Unpacked, the contents alone would take 5000 + 700 = 5700 bytes, so the long text has to be
	// packed.
	EXPECT_LT(bytes.size(), 1500u);
}

TEST(Bundle, ALargeContentComesBackFromItsPiecesOrNotAtAll)
{
	std::string content(9'000'001, ' ');
	// A mark every 4099 bytes makes one stretch differ from the next, so that pieces lost or
	// swapped would show.
	for (size_t i = 0; i < content.size(); i += 4099)
		content[i] = static_cast<char>(i / 4099);
	const PackedContent packed = BundleWriter::Pack(content);
	BundleWriter writer;
	writer.Add("Whole", packed);
	// The writer takes a wrong size as given, and FromBytes still opens the bundle: the lie has to
	// come out when the entry is read.
	writer.Add("Shorter than its pieces", { packed.stored, packed.size - 1, true });
	writer.Add("Longer than its pieces", { packed.stored, packed.size + 1, true });
	writer.Add("Cut off", { packed.stored.substr(0, packed.stored.size() - 1), packed.size, true });
	const auto bundle = Bundle::FromBytes(writer.Finish());
	// Compared by hand, as EXPECT_EQ would print nine million bytes on a failure.
	EXPECT_TRUE(bundle->Read("Whole").View() == content);
	for (const char* name : { "Shorter than its pieces", "Longer than its pieces", "Cut off" })
		EXPECT_THROW(bundle->Read(name), AssetError) << name;
}

TEST(Bundle, ContentsOutliveTheBundle)
{
	AssetBytes sound;
	{
		const TestFolder folder;
		Files(folder.Path()).Write("a.bundle", SampleBundle());
		// The bundle is let go at the end of this statement and its folder with the block, so the
		// bytes must keep alive whatever they lie in.
		sound = Bundle::FromFile(folder.Path() / "a.bundle")->Read("Sound/1.ogg");
	}
	EXPECT_EQ(sound.View(), SampleContent::Noise(700, 1));
}

TEST(Picture, GoesThereAndBack)
{
	const PictureFile picture = PictureFile::Read(AssetBytes(SamplePicture().Write()));
	EXPECT_EQ(picture.width, 3);
	EXPECT_EQ(picture.pixels.View(), SamplePicture().pixels.View());
}

// Any bytes at all may arrive: they are refused, or read without harm.
TEST(Formats, SurviveDamage)
{
	const std::string samples[] = { SampleBundle(), SamplePicture().Write(),
		SampleContent("1", 10).files["Addressables/catalog.json"] };
	const auto tryToRead = [](const std::string& bytes) {
		const auto guard = [](const auto& read) {
			try
			{
				read();
			}
			catch (const AssetError&)
			{
			}
		};
		guard([&] {
			const auto bundle = Bundle::FromBytes(bytes);
			// Each entry has a guard of its own, so one that is refused does not keep the next
			// from being read.
			for (size_t i = 0; i < bundle->Count(); ++i)
				guard([&] { bundle->Read(bundle->Name(i)); });
		});
		guard([&] { PictureFile::Read(AssetBytes(bytes)); });
		guard([&] { Catalog::Parse(bytes, "http://x"); });
	};
	std::mt19937 random(7);
	for (const std::string& sample : samples)
	{
		for (size_t length = 0; length < std::min<size_t>(sample.size(), 400); ++length)
			tryToRead(sample.substr(0, length));
		for (int i = 0; i < 20000; ++i)
		{
			std::string bytes = sample;
			// One to four of the first 300 bytes change; about a third of the changes write 0xff,
			// which drives numbers to their extremes.
			for (unsigned changes = random() % 4 + 1; changes > 0; --changes)
				bytes[random() % std::min<size_t>(bytes.size(), 300)] = static_cast<char>(random() % 3 == 0 ? 0xff : random());
			tryToRead(bytes);
		}
	}
}

TEST(Catalog, FindsAssetsByAddressAndLabel)
{
	const auto catalog = Catalog::Parse(SampleContent().files["Addressables/catalog.json"], "http://server/content");
	const auto icon = catalog->Find("Icon/1.txt");
	ASSERT_TRUE(icon);
	ASSERT_EQ(icon->bundles.size(), 2u);
	EXPECT_EQ(icon->bundles[0]->name, "Icons");
	EXPECT_EQ(icon->bundles[1]->name, "Common");
	EXPECT_TRUE(icon->bundles[0]->url.starts_with("http://server/content/Icons_"));
	EXPECT_EQ(catalog->Locate("Icons").size(), 2u);
	EXPECT_TRUE(catalog->Has("Empty"));
	EXPECT_TRUE(catalog->Locate("Empty").empty());
	EXPECT_FALSE(catalog->Has("Icon"));
	// "Icons" is a label, which Locate follows to its two assets; Find takes only the address of a
	// single asset.
	EXPECT_FALSE(catalog->Find("Icons"));
}

TEST(Catalog, RefusesNonsense)
{
	const std::string hash(64, 'a');
	const auto bundle = [&](const std::string& name, const std::string& file, const std::string& sum,
							const std::string& needs = "[]") {
		return R"({"format":1,"assets":[],"bundles":[{"name":")" + name + R"(","file":")" + file + R"(","hash":")" + sum +
			R"(","size":1,"needs":)" + needs + "}]}";
	};
	const std::string good = bundle("a", "a.bundle", hash);
	// Proves that the pattern itself is accepted, so that each case made from it fails for its one
	// change.
	ASSERT_NO_THROW(Catalog::Parse(good, ""));
	const std::pair<const char*, std::string> cases[] = {
		{ "no JSON", "<html>Log in to the hotel's network</html>" },
		{ "a newer format", R"({"format":2,"bundles":[],"assets":[]})" },
		{ "a name that leads out of the cache", bundle("../a", "a.bundle", hash) },
		{ "a file that leads out of the folder", bundle("a", "../../a.bundle", hash) },
		{ "a hash that leads out of the cache", bundle("a", "a.bundle", "../" + hash) },
		{ "a need that is not there", bundle("a", "a.bundle", hash, "[1]") },
		{ "an asset without bundle", Replace(good, R"("assets":[])", R"("assets":[{"address":"x","bundle":1}])") },
		{ "no bundles", R"({"format":1,"bundles":[],"assets":[]})" },
		{ "a bundle of no size", Replace(good, R"("size":1)", R"("size":0)") },
		{ "a size below 0", Replace(good, R"("size":1)", R"("size":-1)") },
		{ "nested without end",
			Replace(
				good, R"("assets")", R"("labels":)" + std::string(300'000, '[') + std::string(300'000, ']') + R"(,"assets")") },
		{ "a number for a name", R"({"format":1,"bundles":[{"name":1}],"assets":[]})" },
	};
	for (const auto& [name, json] : cases)
		EXPECT_THROW(Catalog::Parse(json, ""), AssetError) << name;
}

TEST(Bundle, ASmallOneCannotFillTheMemory)
{
	const PackedContent large = BundleWriter::Pack(std::string(8 << 20, '['));
	BundleWriter writer;
	writer.Add("0", large);
	EXPECT_NO_THROW(Bundle::FromBytes(writer.Finish()));
	// Each entry stands for 8 MiB, so 100 of them claim 800 MiB from few stored bytes; that has to
	// be refused on opening, before an entry is read.
	for (int i = 1; i < 100; ++i)
		writer.Add(std::to_string(i), large);
	EXPECT_THROW(Bundle::FromBytes(writer.Finish()), AssetError);
}

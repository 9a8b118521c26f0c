/*
 * Follows content all the way from loose files through the packer and Assets to components that
 * use it. It writes a small content folder, packs it into one bundle, and lets a clip player and
 * an audio source ask for their files by address. AddAnimationReaders makes the link between
 * Assets and those components.
 */
#include "engine/animation/Readers.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/asset/Assets.h"
#include "engine/audio/AudioSource.h"
#include "tests/support/Errors.h"
#include "tools/packer/Packer.h"

#include <gtest/gtest.h>

#include <unistd.h>

/// From the designer's file to the moving object.
TEST(AnimationReaders, FindPackedContentByAddress)
{
	ExpectError("is no Ogg Vorbis file");
	// mkdtemp writes the name it has chosen over the six X, so it needs a string of its own that
	// may be changed.
	std::string name = (std::filesystem::temp_directory_path() / "dravix-test-XXXXXX").string();
	const std::filesystem::path folder = ::mkdtemp(name.data());
	const Files content(folder / "content");
	content.Write("packing.xml", "<packing><bundle name='All' files='**'/></packing>");
	content.Write("UI/Popup.anim", "<clip name='IN'><track property='scale' keys='0: 0.5'/></clip>");
	// Starts like a sound but is none: the error is logged, and the source still gets a clip with
	// the file's name.
	content.Write("Sound/Beep.ogg", "OggS, but not really");
	Packer packer({ { folder / "content", "" } }, folder / "game");
	ASSERT_TRUE(packer.Run()) << packer.Problems().ToText();

	{
		// The block ends the world, and Assets with it, before the folder they read from is
		// removed.
		World world;
		world.Put<Assets>(std::make_unique<Assets>(world, AssetFolders{ .packaged = folder / "game/packaged" }));
		ASSERT_TRUE(world.Get<Assets>().Initialize());
		AddAnimationReaders(world);
		Object& popup = world.Create("Popup");
		ClipPlayer& player = popup.Add<ClipPlayer>();
		player.files = { "UI/Popup.anim" };
		EXPECT_TRUE(player.Play());
		EXPECT_EQ(popup.LocalScale().x, 0.5f);

		AudioSource& source = popup.Add<AudioSource>();
		source.file = "Sound/Beep.ogg";
		ASSERT_NE(source.Clip(), nullptr);
		EXPECT_EQ(source.Clip()->Name(), "Sound/Beep.ogg");
	}
	std::filesystem::remove_all(folder);
}

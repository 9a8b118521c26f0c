/*
 * Feeds frame times to Antialiasing for four graphics processors and checks which samples and
 * supersampling it then allows, within the player's quality and the height of the picture.
 */
#include "engine/render/Antialiasing.h"

#include <gtest/gtest.h>

TEST(Antialiasing, EachMachineGetsWhatItsFirstFramesAllow)
{
	constexpr Quality smooth{ .samples = 2 }, plain{ .samples = 1 };
	constexpr int kLines = 1080;
	struct Case
	{
		const char* gpu;
		float usual; // milliseconds of a frame
		int samples;
		float finer;
	};
	for (const Case& each :
		{ Case{ "NVIDIA GeForce RTX 3060/PCIe/SSE2", 1.5f, 4, 1.5f }, { "Mesa Intel(R) UHD Graphics 620", 7, 4, 1 },
			{ "Mali-G52", 15, 2, 1 }, { "llvmpipe (LLVM 15.0.6, 256 bits)", 1, 1, 1 } })
	{
		SCOPED_TRACE(each.gpu);
		Antialiasing chosen(each.gpu);
		EXPECT_EQ(chosen.Supersampling(smooth, kLines), 1) << "before it is known to be affordable";
		// Ten times faster than the usual frames, these must not decide: in the third case they
		// take 1.5 milliseconds, which would earn the first case's result.
		for (int frame = 0; frame < 20; ++frame)
			chosen.Measure(each.usual / 10);
		chosen.Measure(0); // a page without a 3D picture says nothing about the scenes
		// 13 of the 60 frames take 90 milliseconds. In the first case that lifts the average to
		// about 20.7, yet the usual 1.5 must count.
		for (int frame = 0; frame < 60; ++frame)
			chosen.Measure(frame < 5 || frame % 7 == 0 ? 90 : each.usual);
		EXPECT_EQ(chosen.Samples(smooth), each.samples);
		EXPECT_EQ(chosen.Supersampling(smooth, kLines), each.finer);
		EXPECT_EQ(chosen.Samples(plain), 1) << "the player's choice";
		EXPECT_EQ(chosen.Supersampling(plain, kLines), 1) << "the player's choice";
		EXPECT_EQ(chosen.Supersampling(smooth, 2160), 1) << "such a picture is fine enough";
	}
}

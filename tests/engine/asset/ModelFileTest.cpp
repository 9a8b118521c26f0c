#include "engine/asset/ModelFile.h"

#include "engine/core/Log.h"
#include "tests/support/Errors.h"

#include <gtest/gtest.h>

#include <random>

static Model MakeModel()
{
	Model model = StandInModel();
	model.nodes.push_back({ "arm", 0, { 1, 2, 3 }, Quat(0, 1, 0, 0), { 1, 1, 2 }, -1 });
	ModelMesh& mesh = model.meshes[0];
	mesh.bones.push_back({ 1, Mat4(2) });
	for (ModelVertex& vertex : mesh.vertices)
		vertex.weights[0] = 255;
	mesh.blendShapes.push_back({ "smile", { { 3, { 0, 1, 0 }, { 0, 0, 1 } } } });
	model.materials[0].properties.emplace_back("_MainTex", "#Body");
	model.materials[0].keywords = { "_MATCAP" };
	model.pictures.push_back({ "Body", AssetBytes("png") });
	// The scale track has two keys, at 0 and 2, with three numbers each, hence six values.
	model.clips.push_back({ "Run", 2, 30, true,
		{ { "StandIn/arm", "", ClipTrack::Scale, false, { 0, 2 }, { 1, 1, 1, 2, 2, 2 } } }, { { 0.5f, "OnStep", "left" } } });
	return model;
}

TEST(ModelFile, ComesBackAsItWas)
{
	const Model model = MakeModel();
	const std::string file = WriteModel(model);
	const Model read = ReadModel(AssetBytes(file));
	// Comparing the files covers everything that is written; a field lost by the writer would slip
	// through, so a few are checked one by one below.
	EXPECT_EQ(WriteModel(read), file);
	EXPECT_EQ(read.nodes[1].position, Vec3(1, 2, 3));
	EXPECT_EQ(std::get<std::string>(read.materials[0].properties[1].second), "#Body");
	EXPECT_EQ(read.clips[0].events[0].argument, "left");
	EXPECT_EQ(read.meshes[0].vertices.size(), 24u);
}

/// Whatever happened to the file: it is refused, or every index in it is good.
TEST(ModelFile, DamageNeverGetsThrough)
{
	const std::string good = WriteModel(MakeModel());
	for (std::size_t size = 0; size < good.size(); ++size)
		EXPECT_THROW(ReadModel(AssetBytes(good.substr(0, size))), ModelError) << size;
	std::mt19937 random(5);
	for (int round = 0; round < 20000; ++round)
	{
		std::string bad = good;
		// Round 7, for example, makes 1 + 7 % 4 = 4 hits with random bytes; every third round
		// writes 0xff only.
		for (int hits = 1 + round % 4; hits > 0; --hits)
			bad[random() % bad.size()] = static_cast<char>(round % 3 == 0 ? 0xff : random());
		try
		{
			CheckModel(ReadModel(AssetBytes(bad)));
		}
		catch (const ModelError&)
		{
		}
	}
}

TEST(ModelFile, ABoxStandsInForADamagedModel)
{
	ExpectError("this is no packed model");
	// Declared before the subscription, so that it is still there as long as lines may come in.
	std::vector<std::string> lines;
	const LogSubscription log = Log::Subscribe([&](const LogLine& line) { lines.emplace_back(line.text); });
	EXPECT_EQ(LoadModel("Unit/101.model", AssetBytes("nonsense")).name, StandInModel().name);
	ASSERT_EQ(lines.size(), 1u);
	EXPECT_NE(lines[0].find("Unit/101.model"), std::string::npos);
	EXPECT_NO_THROW(CheckModel(StandInModel()));
}

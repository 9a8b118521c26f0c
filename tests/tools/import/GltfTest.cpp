/*
 * Builds a small GLB file in memory and checks what ReadGltf makes of it. MakeGlb joins the
 * header, a JSON description and one block of binary numbers, and the accessors in the JSON point
 * into that block by byte offset. The first test follows the values through the mirroring, in
 * which x changes its sign. The second cuts the file short, which must give a GltfError, and then
 * alters digits of the JSON, after which a model that passes CheckModel will do as well.
 */
#include "tools/import/Gltf.h"
#include "engine/asset/ModelFile.h"

#include <gtest/gtest.h>

#include <cstring>

/// A triangle to the model's left (+x in the file), hung on the second of two bones, with a smile and a wave.
static std::string MakeGlb(std::string description = {})
{
	// The byte offsets beside the rows are repeated as byteOffset in the accessors below, so a
	// number added or removed here moves all that follow it.
	const float numbers[] = {
		1, 0, 0, 2, 0, 0, 1, 1, 0,                                 // 0: corners
		0, 0, 0, 0, 0, 0, 0, 0.5f, 0,                              // 36: smile
		1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0,                        // 72: weights
		1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1,            // 120: two inverse bind matrices
		1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -3, -4, 0, 1, 0, 1, 2, // 248: times
		0, 0, 0, 1, 0, 0.70710678f, 0, 0.70710678f, 0, 1, 0, 0,    // 260: turns to its left
	};
	const std::uint8_t joints[] = { 1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0 }; // 308
	// The fourth index is padding: it brings the block to 328 bytes, a multiple of four as GLB
	// wants, while accessor 6 reads three.
	const std::uint16_t indices[] = { 0, 1, 2, 0 };                       // 320
	std::string data(reinterpret_cast<const char*>(numbers), sizeof numbers);
	data.append(reinterpret_cast<const char*>(joints), sizeof joints);
	data.append(reinterpret_cast<const char*>(indices), sizeof indices);
	if (description.empty())
		description = R"({"asset":{"version":"2.0"},"scenes":[{"nodes":[0,2],"extras":{"name":"Hero"}}],
"nodes":[{"name":"root","children":[1]},{"name":"arm","translation":[3,4,0]},{"name":"skin","mesh":0,"skin":0}],
"skins":[{"joints":[0,1],"inverseBindMatrices":3}],
"materials":[{"name":"Face","pbrMetallicRoughness":{"baseColorFactor":[1,0.5,0,1]},"extras":{"_RampThreshold":0.6,"_SColor":[0.1,0.2,0.3],"keywords":["_MATCAP"]}}],
"meshes":[{"name":"body","extras":{"targetNames":["smile"]},"primitives":[{"material":0,"indices":6,"attributes":{"POSITION":0,"JOINTS_0":5,"WEIGHTS_0":2},"targets":[{"POSITION":1}]}]}],
"animations":[{"name":"Wave","channels":[{"sampler":0,"target":{"node":1,"path":"rotation"}}],"samplers":[{"input":4,"output":7}],
"extras":{"loop":true,"length":2.5,"events":[{"time":1,"kind":"step","name":"left"}]}}],
"accessors":[{"bufferView":0,"componentType":5126,"count":3,"type":"VEC3"},{"bufferView":0,"byteOffset":36,"componentType":5126,"count":3,"type":"VEC3"},
{"bufferView":0,"byteOffset":72,"componentType":5126,"count":3,"type":"VEC4"},{"bufferView":0,"byteOffset":120,"componentType":5126,"count":2,"type":"MAT4"},
{"bufferView":0,"byteOffset":248,"componentType":5126,"count":3,"type":"SCALAR"},{"bufferView":0,"byteOffset":308,"componentType":5121,"count":3,"type":"VEC4"},
{"bufferView":0,"byteOffset":320,"componentType":5123,"count":3,"type":"SCALAR"},{"bufferView":0,"byteOffset":260,"componentType":5126,"count":3,"type":"VEC4"}],
"bufferViews":[{"buffer":0,"byteLength":328}],"buffers":[{"byteLength":328}]})";
	const auto word = [](std::uint32_t value) { return std::string(reinterpret_cast<const char*>(&value), 4); };
	// Rounds up to a multiple of four with spaces, which JSON allows at its end: 1001 becomes
	// 1004.
	description.resize((description.size() + 3) / 4 * 4, ' ');
	const std::uint32_t text = static_cast<std::uint32_t>(description.size()), size = static_cast<std::uint32_t>(data.size());
	// The total counts 28 bytes besides the two contents: 12 of file header and 8 before each
	// chunk.
	return "glTF" + word(2) + word(28 + text + size) + word(text) + "JSON" + description + word(size) + std::string("BIN\0", 4) +
		data;
}

TEST(Gltf, IsMirroredIntoOurWorld)
{
	const Model model = ReadGltf(MakeGlb(), "file");
	EXPECT_EQ(model.name, "Hero");
	ASSERT_EQ(model.nodes.size(), 3u);
	EXPECT_EQ(model.nodes[1].position, Vec3(-3, 4, 0));

	const ModelMesh& mesh = model.meshes.at(0);
	EXPECT_EQ(mesh.vertices[1].position, Vec3(-2, 0, 0));
	// Clockwise from the front, as all our triangles: the cross product points to whoever sees it.
	EXPECT_EQ(mesh.indices, (std::vector<std::uint32_t>{ 0, 2, 1 }));
	EXPECT_NEAR(mesh.vertices[0].normal.z, 1, 1e-5);
	ASSERT_EQ(mesh.bones.size(), 1u) << "only the bone that moves a corner";
	EXPECT_EQ(mesh.bones[0].node, 1);
	// The file's matrix moves by (-3, -4, 0), and mirroring turns the sign of x alone.
	EXPECT_EQ(Vec3(mesh.bones[0].inverseBind[3]), Vec3(3, -4, 0));
	// Weights are kept as bytes, so 1.0 becomes 255.
	EXPECT_EQ(mesh.vertices[0].weights[0], 255);
	// The smile moves corner 2 alone; the two corners with a delta of 0 are not stored.
	ASSERT_EQ(mesh.blendShapes.at(0).deltas.size(), 1u);
	EXPECT_EQ(mesh.blendShapes[0].name, "smile");
	EXPECT_EQ(mesh.blendShapes[0].deltas[0].vertex, 2u);

	const Clip& clip = model.clips.at(0);
	EXPECT_TRUE(clip.loops);
	EXPECT_EQ(clip.length, 2.5f);
	EXPECT_EQ(clip.events.at(0).operation, "OnStep");
	EXPECT_EQ(clip.events.at(0).argument, "left");
	const ClipTrack& track = clip.tracks.at(0);
	// The track names its node by the path from the root, not by the bare name arm.
	EXPECT_EQ(track.node, "root/arm");
	// Turning left about +y in the file brings the front to +x, which is our -x.
	const Quat turned(track.values[7], track.values[4], track.values[5], track.values[6]);
	// Four values make a key, in the order x y z w, so 4 to 7 are the second one, a quarter turn;
	// Quat takes w first.
	EXPECT_NEAR((turned * kForward).x, -1, 1e-5);

	const ModelMaterial& material = model.materials.at(0);
	EXPECT_EQ(material.keywords, std::vector<std::string>{ "_MATCAP" });
	EXPECT_EQ(std::get<Vec4>(material.properties.at(0).second), Vec4(1, 0.5f, 0, 1));
}

TEST(Gltf, DamagedFilesAreRefused)
{
	const std::string good = MakeGlb();
	for (std::size_t size = 0; size < good.size(); size += 7)
		EXPECT_THROW(ReadGltf(good.substr(0, size), "file"), GltfError) << size;
	// Any digit of the description may be wrong: then it is refused, or read as something that holds together.
	const std::size_t start = good.find('{'), end = good.rfind('}');
	for (std::size_t at = start; at < end; ++at)
		if (good[at] >= '0' && good[at] <= '9')
			for (const char digit : { '0', '9', '-', '.' })
			{
				std::string bad = good;
				bad[at] = digit;
				// A GltfError is a proper refusal. Any other exception leaves the test body and
				// fails it.
				try
				{
					CheckModel(ReadGltf(bad, "file"));
				}
				catch (const GltfError&)
				{
				}
			}
}

/*
 * Checks the built fighter models for the clips, bones, blend shapes and hit events that they must
 * have. Fighters picks the files by name, and Load reads a model on first use and hands out the
 * stored one after that. One test goes through many files, so the messages name the file at fault.
 * The models must have been built before, for they are read from the build folder.
 */
#include "tools/import/Gltf.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <set>

// The made models against what battles, the lobby and stories ask of a figure by name.

namespace
{
namespace fs = std::filesystem;

/// Each file is read once for all tests.
const Model& Load(const fs::path& path)
{
	// References into a std::map stay valid when more is added, so a test may hold a near and a
	// far model at once.
	static std::map<fs::path, Model> loaded;
	if (const auto found = loaded.find(path); found != loaded.end())
		return found->second;
	// A file that cannot be opened gives an empty text, which ReadGltf refuses with a GltfError.
	std::ifstream in(path, std::ios::binary);
	const std::string file(std::istreambuf_iterator<char>(in), {});
	// The right side is worked out first, so a file that fails leaves no empty model behind for
	// the next test.
	return loaded[path] = ReadGltf(file, path.stem().string());
}

/// Figures are numbered from 100, monsters from 200 and bosses from 300; from 900 on follow the places. Reduced forms and
/// a monster's other kinds have a second "_" in their names, and no clips.
std::vector<fs::path> Fighters()
{
	std::vector<fs::path> found;
	for (const fs::directory_entry& entry : fs::directory_iterator(DRAVIX_BUILD_DIR "/content/models/source"))
	{
		const std::string name = entry.path().stem().string();
		// 103_ren.glb has one _ and is taken; 103_ren_LOD1.glb has two and is not.
		if (entry.path().extension() == ".glb" && name[0] >= '1' && name[0] <= '3' && std::ranges::count(name, '_') == 1)
			found.push_back(entry.path());
	}
	std::sort(found.begin(), found.end());
	return found;
}

std::set<std::string> NodeNames(const Model& model)
{
	std::set<std::string> names;
	for (const ModelNode& node : model.nodes)
		names.insert(node.name);
	return names;
}

const Clip* FindClip(const Model& model, const std::string& name)
{
	const auto found = std::find_if(model.clips.begin(), model.clips.end(), [&](const Clip& clip) { return clip.name == name; });
	return found == model.clips.end() ? nullptr : &*found;
}

std::ptrdiff_t CountHits(const Clip& clip)
{
	return std::ranges::count_if(
		clip.events, [](const ClipEvent& event) { return event.operation == "OnAttack" || event.operation == "OnProjectile"; });
}
} // namespace

TEST(SampleModels, AllFightersKnowTheMovementsOfABattle)
{
	const char* states[] = { "Idle01", "BattleIdle", "HitS01", "HitS02", "HitS03", "HitS04", "SlashL", "SlashR", "KnockBack",
		"KnockBackStart", "KnockBackIdle", "KnockBackEnd", "KnockBackHit", "AirBorne", "AirBorneStart", "AirBorneIdle",
		"AirBorneEnd", "AirBorneHit", "Down", "DownStart", "Run", "RunStop", "Dash", "BackDash", "Appear", "Die", "DieIdle",
		"Stun", "Sleep", "Evade", "DmgBlock", "BuffResponse", "TurnStart", "Win", "WinIdle", "QuestSkill1", "QuestSkill1_1",
		"QuestSkill2", "QuestSkill3", "QuestSkill4", "LobbyIdle01" };
	const std::vector<fs::path> fighters = Fighters();
	// Without this, an empty or half-built folder would let the loop below pass by checking little
	// or nothing.
	EXPECT_GE(fighters.size(), 15u);
	for (const fs::path& path : fighters)
	{
		const Model& model = Load(path);
		for (const char* state : states)
			EXPECT_NE(FindClip(model, state), nullptr) << path.filename() << " lacks " << state;
		const std::set<std::string> nodes = NodeNames(model);
		for (const char* bone : { "Bip001", "Bip001 Neck", "Bip001 Head", "Bone_cam", "Bone_BottomRoot" })
			EXPECT_TRUE(nodes.contains(bone)) << path.filename() << " lacks " << bone;
		// A parent of 0 is the first node, and a negative one passes too, so Bip001 may hang no
		// deeper than directly below the first node.
		EXPECT_TRUE(std::any_of(model.nodes.begin(), model.nodes.end(), [](const ModelNode& node) {
			return node.name == "Bip001" && node.parent <= 0;
		})) << path.filename();

		for (const char* skill : { "QuestSkill1", "QuestSkill2", "QuestSkill3", "QuestSkill4" })
			EXPECT_GT(CountHits(*FindClip(model, skill)), 0) << path.filename() << ": " << skill << " never hits";
		// The second form is for attacks with another number of hits than usual.
		EXPECT_NE(CountHits(*FindClip(model, "QuestSkill1")), CountHits(*FindClip(model, "QuestSkill1_1"))) << path.filename();
	}
}

TEST(SampleModels, LoopsCloseAndEventsLieInsideTheirClips)
{
	for (const fs::path& path : Fighters())
	{
		const Model& model = Load(path);
		for (const Clip& clip : model.clips)
		{
			for (const ClipEvent& event : clip.events)
				EXPECT_TRUE(event.time >= 0 && event.time <= clip.length)
					<< path.filename() << ": " << clip.name << ", " << event.operation;
			if (!clip.loops)
				continue;
			float worst = 0;
			for (const ClipTrack& track : clip.tracks)
			{
				// Values lie key after key: the first width of them are the first key, the last
				// width the last key. A track with a single key is compared with itself and
				// closes.
				const std::size_t width = track.Width();
				float same = 0, opposite = 0; // a turn and its negative are one
				for (std::size_t i = 0; i < width; ++i)
				{
					const float first = track.values.at(i), last = track.values.at(track.values.size() - width + i);
					same = std::max(same, std::abs(first - last));
					opposite = std::max(opposite, std::abs(first + last));
				}
				// For the turns (0, 0, 0, 1) and (0, 0, 0, -1) same is 2 but opposite is 0, so
				// they count as closed. Other tracks get no such choice.
				worst = std::max(worst, track.target == ClipTrack::Rotation ? std::min(same, opposite) : same);
			}
			EXPECT_LT(worst, 0.004f) << path.filename() << ": " << clip.name << " jumps where it begins anew";
		}
	}
}

TEST(SampleModels, FarModelsTakeTheClipsOfTheNearOnes)
{
	for (const fs::path& path : Fighters())
	{
		const Model& near = Load(path);
		const Model& far = Load(path.parent_path() / (path.stem().string() + "_LOD1.glb"));
		EXPECT_EQ(NodeNames(near), NodeNames(far)) << path.filename();
		const auto triangles = [](const Model& model) {
			std::size_t count = 0;
			for (const ModelMesh& mesh : model.meshes)
				count += mesh.indices.size() / 3;
			return count;
		};
		// Whole numbers, so the multiplication has to come first, as 6 / 10 alone would be 0: with
		// 1001 near triangles the far model needs fewer than 600.
		EXPECT_LT(triangles(far), triangles(near) * 6 / 10) << path.filename();
	}
}

TEST(SampleModels, FiguresCanTalkAndFeel)
{
	for (const fs::path& path : Fighters())
	{
		const Model& model = Load(path);
		if (path.stem().string()[0] != '1')
			continue;
		std::set<std::string> face, mouth;
		// Shapes of the mesh face_mouth are gathered apart, so a mouth shape on another mesh does
		// not count, nor an eye shape on the mouth.
		for (const ModelMesh& mesh : model.meshes)
			for (const ModelBlendShape& shape : mesh.blendShapes)
				(mesh.name == "face_mouth" ? mouth : face).insert(shape.name);
		for (const char* shape : { "Blink", "FaceSmile", "FaceSurprise", "FaceShy", "FaceSerious", "FaceAngry", "FacePanic",
				 "left_eyes", "right_eyes" })
			EXPECT_TRUE(face.contains(shape)) << path.filename() << " lacks " << shape;
		for (const char* shape :
			{ "MouthSmile", "MouthSurprise", "MouthShy", "MouthSerious", "MouthAngry", "MouthPanic", "MouthA", "MouthO" })
			EXPECT_TRUE(mouth.contains(shape)) << path.filename() << " lacks " << shape;
		// Holds both ways: a node with one of these prefixes must be hidden, and one without must
		// not be.
		for (const ModelNode& node : model.nodes)
			EXPECT_EQ(node.isHidden, node.name.starts_with("em_") || node.name.starts_with("emotion_"))
				<< path.filename() << ": " << node.name;
	}
}

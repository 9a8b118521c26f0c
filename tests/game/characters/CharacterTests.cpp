/*
 * Creates figures from the unit table and checks what they show and do: their clips and events,
 * weapons, faces, materials and effects, and their behaviour in stories and on the lobby's stage.
 * Time passes through FigureWorld's Run, and loads that take several frames go through Await, so a
 * test can step in while one is still under way. Tests that play an effect over a short time
 * sample it at each step, because nothing of it may be left at the end. The last test draws the
 * stages in a real window and saves the pictures.
 */
#include "engine/asset/Assets.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Physics.h"
#include "game/characters/model/StoryUnit.h"
#include "game/characters/rendering/ABTrailRibbon.h"
#include "game/characters/rendering/Scenery.h"
#include "game/characters/stage/LobbyUnitManager.h"
#include "game/characters/stage/RenderTargetChar.h"
#include "game/characters/stage/WeaponPrefabManager.h"
#include "game/services/ResourceMgr.h"
#include "tests/support/Errors.h"
#include "tests/support/model/FigureWorld.h"

#include <gtest/gtest.h>

#include <fstream>

static constexpr int kKai = 1, kMomo = 2, kAkane = 7;

// Each test gets a fresh world together with the tables and saved settings. Run is picked
// explicitly because testing::Test has one of its own.
struct Characters : testing::Test, FigureWorld
{
	using FigureWorld::Run;
	std::size_t UnitCount() { return world.FindAll<DravixUnit>(true).size(); }
	// value() throws when the file cannot be read, which fails the test instead of handing on an
	// empty string.
	std::string File(const std::string& address) { return world.Get<Assets>().ReadFile(address).value(); }
};

TEST_F(Characters, EveryRowSpawnsWithItsWeaponAndPlaysItsSkill)
{
	for (const UnitRow& row : info.GameTable->Units)
	{
		SCOPED_TRACE(row.Model.Str());
		// Must be set before the figure is created. Even numbers ask for high quality and odd ones
		// for low, whose prefab ends in _LOD1.
		saved.SetValue(eSAVETYPE::GRAPHIC_CHAR_QUALITY_LEVEL, row.ID % 2 == 0);
		DravixUnit* unit = CreateDravixUnit(row, 0, true);
		ASSERT_NE(unit, nullptr);
		EXPECT_EQ(unit->AssetPath.ends_with("_LOD1.prefab"), row.ID % 2 != 0);
		EXPECT_EQ(unit->AttachedPieces().empty(), row.Weapon.empty());
		int hits = 0;
		unit->GetAniEvent()->OnAniEvent = [&](const sEvent&) { ++hits; };
		Run(unit->GetAniEvent()->PlayAni(eAnimation::QuestSkill1));
		EXPECT_GT(hits, 0);
		// The figure goes at once, so that after the last row any drawable still found is an
		// effect that outlived its unit.
		unit->Owner().DestroyNow();
	}
	EXPECT_TRUE(world.FindAll<Drawable>(true).empty()) << "effects go with their unit";
}

TEST_F(Characters, EventsFireOnceInWindowsAndOnEveryPass)
{
	AniEvent& model = *CreateDravixUnit(Row(kKai), 0, false)->GetAniEvent();
	// Counts how often one event fires when it is the sole event of one state. The clip's settings
	// are copied first because SetEvents replaces the table they come from, and the full table is
	// put back afterwards. PlayAni returns the length in seconds, so the product is the time
	// needed for that many passes.
	const auto count = [&](eAnimation state, sEvent event, float passes, PlayOptions options = {}) {
		const sAniInfo settings = *model.GetAniInfo(state);
		const EventTable whole = model.dicAniEvent();
		model.SetEvents({ { settings, { event } } }, 0, false);
		int fired = 0;
		model.OnAniEvent = [&](const sEvent&) { ++fired; };
		Run(model.PlayAni(state, options) * passes);
		model.SetEvents(whole, 0, false);
		return fired;
	};
	using enum eBehaviour;
	const eAnimation skill = eAnimation::QuestSkill1;
	EXPECT_EQ(count(skill, { .behaviour = Attack }, 0), 1) << "frame 0 fires within the call";
	// A skill clip does not loop: twice its length still passes frame 5 once.
	EXPECT_EQ(count(skill, { .behaviour = Attack, .frame = 5 }, 2), 1);
	// Within its window from frame 3 to 9 an Attack fires again on each step, while KnockBackStart
	// with the same window fires once.
	EXPECT_NEAR(count(skill, { .behaviour = Attack, .frame = 3, .endFrame = 9 }, 1), 11, 1);
	EXPECT_EQ(count(skill, { .behaviour = KnockBackStart, .frame = 3, .endFrame = 9 }, 1), 1);
	EXPECT_EQ(count(skill, { .behaviour = Attack }, 1, { .ignoreEvent = true }), 0);
	// Ignoring events silences blows but not HideUnit.
	EXPECT_EQ(count(skill, { .behaviour = HideUnit }, 1, { .ignoreEvent = true }), 1);
	// The idle clip loops, and frame 5 comes up in the first, the second and the begun third pass.
	EXPECT_EQ(count(eAnimation::Idle01, { .behaviour = Attack, .frame = 5 }, 2.5f), 3);
}

TEST_F(Characters, AStrokeLeavesARibbonInTheWeaponsColour)
{
	for (const auto& [weapon, variant] : { std::pair{ 0, "Plain" }, { 701, "Own701" } })
	{
		DravixUnit& unit = *CreateDravixUnit(Row(kAkane), weapon, true);
		float longest = 0;
		const float seconds = unit.GetAniEvent()->PlayAni(eAnimation::QuestSkill1);
		// Ribbons live no longer than the stroke, so they are looked for after each step and the
		// greatest length is kept.
		for (float time = 0; time < seconds; time += kFrame)
		{
			Run(kFrame);
			for (const ABTrailRibbon* ribbon : world.FindAll<ABTrailRibbon>())
			{
				// The parent's name tells which variant of the trail was chosen: the plain one for
				// weapon 0, its own for 701.
				EXPECT_EQ(ribbon->Owner().Parent()->Name(), variant);
				longest = std::max(longest, glm::length(ribbon->WorldBounds().Size()));
			}
		}
		EXPECT_GT(longest, 0.6f);
		EXPECT_TRUE(world.FindAll<ABTrailRibbon>().empty()) << "it ends with the stroke";
		unit.Owner().DestroyNow();
	}
}

TEST_F(Characters, FacesFollowTheirLight)
{
	DravixUnit& unit = *CreateDravixUnit(Row(kAkane), 0, false);
	Light& sun = world.Create("Sun").Add<Light>();
	unit.SetSDFLight(&sun);
	const auto shade = [&](float yaw) {
		sun.Owner().SetLocalEuler({ 30, yaw, 0 });
		Run(kFrame);
		// x tells how far the light comes from the front and y from which side, with opposite
		// signs for left and right.
		return unit.GetAniEvent()->faceSkinnedMesh()->SharedMaterial()->GetVector("_LdotFL");
	};
	EXPECT_GT(shade(180).x, 0.8f) << "from the front";
	EXPECT_GT(shade(90).y, 0.8f) << "from the left";
	EXPECT_LT(shade(-90).y, -0.8f);
}

TEST_F(Characters, SceneryReactsOnceToTheFirstAlly)
{
	Object& gate = world.Create("Gate");
	// Switched off while it is put together, so that the trigger starts with all its fields filled
	// in.
	gate.SetActive(false);
	Object& sparks = gate.AddChild("Sparks");
	MeshRenderer& lamp = gate.AddChild("Lamp").Add<MeshRenderer>();
	const auto shared = std::make_shared<Material>("Lit");
	lamp.SetSharedMaterial(shared);
	ClipPlayer& clips = gate.Add<ClipPlayer>();
	clips.AddClip(std::make_shared<Clip>(Clip{ .name = "Open", .length = 2 }));
	EnvironmentOnTrigger& volume = gate.Add<EnvironmentOnTrigger>();
	volume.Ani = clips;
	volume.AniClip = "Open";
	volume.ChangeMtrlObjects.push_back({ .Mesh = lamp, .Emission = 3 });
	volume.Effects.emplace_back(sparks);
	volume.On = true;
	gate.SetActive(true);

	// Lets somebody with this tag appear inside the volume and tells whether the clip plays 0.1 s
	// later.
	const auto walkIn = [&](const char* tag) {
		Object& unit = gate.AddChild(tag);
		unit.SetTag(tag);
		unit.Add<BoxCollider>();
		unit.Add<KinematicBody>();
		Run(0.1f);
		return clips.IsPlaying();
	};
	EXPECT_FALSE(walkIn("Enemy"));
	EXPECT_TRUE(walkIn("Player"));
	// With the 0.1 s from walking in this makes 2 s, the length of the clip. The sparks follow
	// when the clip is over.
	Run(1.9f);
	EXPECT_FALSE(sparks.IsActive());
	Run(0.2f);
	EXPECT_TRUE(sparks.IsActive());
	EXPECT_EQ(lamp.SharedMaterial()->GetFloat("_Emission_power"), 3);
	// The lamp glows through a material of its own; others that share the original stay as they
	// were.
	EXPECT_NE(shared->GetFloat("_Emission_power"), 3);
	// The first clip is over by now, so a second ally starting it again would be noticed.
	EXPECT_FALSE(walkIn("Player"));
}

TEST_F(Characters, LowEffectQualityLeavesOutTheExtras)
{
	const auto countParts = [this](bool isHigh) {
		// Read when the effect is created, so it has to be saved before.
		saved.SetValue(eSAVETYPE::GRAPHIC_EFFECT_LEVEL, isHigh);
		const Object* blow = ResourceMgr::Instance().CreateAsset("Effect/Common/HitAgility.prefab", eResourceLoadType::Any);
		return blow->FindAllInTree<ParticleSystem>().size();
	};
	EXPECT_EQ(countParts(true), 5);
	EXPECT_EQ(countParts(false), 3);
}

TEST_F(Characters, ADamagedEventFileThrowsAndNothingWorse)
{
	const std::string events = File("106_kai/Anievent/106_kai.bytes"), sounds = File("106_kai/Anievent/106_kai_snd.bytes");
	const EventTable sound = ReadEventFile(events);
	EXPECT_ANY_THROW(ReadEventFile(events.substr(0, events.size() - 1)));
	EventTable none;
	// Sounds are added to a table that has already been read, and an empty one has no place for
	// them.
	EXPECT_ANY_THROW(ReadSoundEventFile(sounds, none));
	// A fixed seed makes every run damage the same bytes.
	Random random(1);
	int refused = 0;
	// Even rounds damage the events, odd ones the sounds. Round 9, for example, takes the sound
	// file, changes 9 % 8 + 1 = 2 bytes and, as 9 is divisible by 3, turns them into commas.
	for (int round = 0; round < 1500; ++round)
	{
		std::string bytes = round % 2 == 0 ? events : sounds;
		for (int i = 0; i <= round % 8; ++i)
			bytes[random.Range(0, std::ssize(bytes))] = static_cast<char>(round % 3 == 0 ? ',' : random.Next());
		try
		{
			EventTable table = round % 2 == 0 ? ReadEventFile(bytes) : sound;
			if (round % 2 != 0)
				ReadSoundEventFile(bytes, table);
		}
		catch (const std::exception&)
		{
			++refused;
		}
	}
	EXPECT_GT(refused, 0);
}

TEST_F(Characters, WhatIsMissingIsNamedAndTheRestStands)
{
	// A copy, so that the changes below do not reach the table.
	UnitRow row = Row(kKai);
	row.Weapon = "broom";
	ExpectError("no weapon 'broom'");
	EXPECT_GT(CreateDravixUnit(row, 0, false)->GetAniEvent()->PlayAni(eAnimation::Idle01), 0);
	row.AniEvent = "nobody";
	ExpectError("Anievent/nobody.prefab");
	EXPECT_EQ(CreateDravixUnit(row, 0, false), nullptr);
	// The one model left is that of the first figure; the failed attempt leaves nothing half built
	// behind.
	EXPECT_EQ(world.FindAll<AniEvent>(true).size(), 1U);
}

TEST_F(Characters, DimmingAndFlashesLeaveNoTrace)
{
	DravixUnit& unit = *CreateDravixUnit(Row(kKai), 0, false);
	AniEvent& model = *unit.GetAniEvent();
	const Color base = model.GetShaderColor("_BaseColor", 0), rim = model.GetShaderColor("_RimColor", 0);
	model.PlayAni(eAnimation::Idle01);
	model.SetFlash({ 1, 0, 0, 1 }, 0.5f, 1.2f, 0.1f);
	// Begins while the first flash is running. It must return to the original rim colour and not
	// to the red it finds.
	model.SetFlash({ 0, 1, 0, 1 }, 0.5f, 1.2f, 0.1f);
	Run(0.3f);
	EXPECT_EQ(model.GetShaderColor("_RimColor", 0), rim);
	model.Dim(0.5f);
	// Changing the weapon also has to end the dimming.
	unit.ChangeWeapon(Row(kKai), 101);
	EXPECT_EQ(model.GetShaderColor("_BaseColor", 0), base);
	EXPECT_FALSE(model.shyFaceMeshObj()->IsActive());
}

TEST_F(Characters, ALoadBelongsToItsOwnScreen)
{
	LobbyUnitManager& stage = LobbyUnitManager::Instance();
	auto &below = AddController<LobbyUnitController>(), &above = AddController<LobbyUnitController>();
	stage.Init(below);
	stage.InitLobbyUnit(below, Row(kAkane));
	// Asked for before the first figure has loaded: it takes that one's place, and just one unit
	// may result.
	const TaskHandle replacing = stage.InitLobbyUnit(below, Row(kKai));
	stage.Init(above);
	const TaskHandle closed = stage.InitLobbyUnit(above, Row(kMomo));
	// Closing the upper screen stops its load at once and must leave the one below running.
	stage.DestroyUnit(above);
	EXPECT_FALSE(closed.IsRunning());
	Await(replacing);
	EXPECT_EQ(UnitCount(), 1U);
	stage.ReEnableUnit(below);
	const Ref<LobbyUnit> shown = stage.Unit();
	ASSERT_TRUE(shown);
	EXPECT_EQ(shown->TableId, kKai);
	// The same character with another weapon keeps its figure and is not loaded again.
	stage.InitLobbyUnit(below, Row(kKai), { .weaponTID = 101, .zoomRatio = 0.5f });
	EXPECT_EQ(stage.Unit(), shown.Get());
	EXPECT_FLOAT_EQ(stage.ZoomValue(), 1.4f);

	const TaskHandle orphan = stage.InitLobbyUnit(below, Row(kMomo));
	// The screen goes away in the middle of a load. Neither the figure it showed nor the one on
	// its way may remain.
	below.Owner().DestroyNow();
	Await(orphan);
	EXPECT_EQ(UnitCount(), 0U);
}

TEST_F(Characters, FiguresOnStageShareOnePassForTheShadowsOfTheirHair)
{
	LobbyUnitManager& stage = LobbyUnitManager::Instance();
	const Renderer& renderer = world.Get<Renderer>();
	std::vector<LobbyUnitController*> controllers;
	for (const int id : { kKai, kMomo })
	{
		controllers.push_back(&AddController<LobbyUnitController>());
		stage.Init(*controllers.back());
		Await(stage.InitLobbyUnit(*controllers.back(), Row(id)));
	}
	// The pass is checked with two figures on stage and again with one. It goes with the last of
	// them.
	for (LobbyUnitController* controller : controllers)
	{
		EXPECT_EQ(renderer.extraPasses.size(), 1U);
		EXPECT_TRUE(renderer.Globals().HasKeyword("_HAIRSHADOWMASK"));
		stage.DestroyUnit(*controller);
	}
	EXPECT_TRUE(renderer.extraPasses.empty());
	EXPECT_FALSE(renderer.Globals().HasKeyword("_HAIRSHADOWMASK"));
}

TEST_F(Characters, ADragTurnsTheFigure)
{
	LobbyUnitManager& stage = LobbyUnitManager::Instance();
	auto& controller = AddController<LobbyUnitController>();
	controller.Rotate = true;
	stage.Init(controller);
	Await(stage.InitLobbyUnit(controller, Row(kKai)));
	for (const float size : { 1.0f, 2.0f }) // the same gesture turns him as far in a large window
	{
		world.Get<Renderer>().SetScreenSize(static_cast<int>(1280 * size), static_cast<int>(720 * size));
		Run(0.05f);
		world.Get<Input>().Press(0, Vec2(640, 360) * size);
		Run(kFrame);
		world.Get<Input>().Move(0, Vec2(540, 360) * size);
		Run(kFrame);
		// The angle adds up over both rounds: 100 pixels to the left give 20 degrees and lead to
		// 200, then 200 pixels in the doubled window give another 20 and lead to 220.
		EXPECT_NEAR(controller.Root().LocalEuler().y, 180 + 20 * size, 0.1f);
		world.Get<Input>().Release(0, Vec2(540, 360) * size);
		Run(kFrame);
	}
}

TEST_F(Characters, AStoryCharacterFadesAndSkipsOnTheSecondRequest)
{
	StoryUnit& unit = *CreateStoryUnit("106_kai/106_kai", world.Create("Story"), nullptr);
	int ended = 0;
	unit.SetMoveData(2, { .Time = 5, .Next = 0 }, [&] { ++ended; });
	// The first request leaves the walk going; the second puts the unit at its goal and calls
	// back.
	unit.StopAction();
	EXPECT_EQ(ended, 0);
	unit.StopAction();
	EXPECT_EQ(ended, 1);
	EXPECT_EQ(unit.Owner().LocalPosition(), Vec3(2, 0, 0));
	unit.PlayFade(eVNProduction::FADE_OUT, 0, 0.2f, [&] { ++ended; });
	Run(0.4f);
	EXPECT_EQ(ended, 2);
	EXPECT_FALSE(unit.Owner().IsActive());
	// The unit is inactive after its fade, yet the callback must still come or the story would
	// wait for ever. The weight of 200 is capped at 100, and the name without a number is passed
	// over.
	unit.SetFaceBlendShapes("FaceAngry 200, lone", 0.1f, [&] { ++ended; });
	Run(0.3f);
	EXPECT_EQ(ended, 3);
	const SkinnedRenderer& face = *unit.Owner().FindBelow("face")->Find<SkinnedRenderer>();
	EXPECT_EQ(face.BlendShapeWeight(face.FindBlendShape("FaceAngry")), 100);
	EXPECT_EQ(unit.GetAniEvent()->GetShaderColor("_BaseColor", 0).a, 1);
}

TEST_F(Characters, AStoryGoesOnWhenACommandReplacesAnother)
{
	using enum eVN_Char_Set_Type;
	StoryUnit& unit = *CreateStoryUnit("106_kai/106_kai", world.Create("Story"), nullptr);
	std::string ended;
	// The name is captured by value because the parameter is gone when the callback runs.
	const auto end = [&](char name) { return [&ended, name] { ended += name; }; };
	unit.SetMoveData(2, { .Time = 5 }, end('m'));
	// Replaces the walk, which therefore ends at once although this command has no callback of its
	// own.
	unit.SetCharNowData(HEIGHT, 1, eAnimation::None, eAnimation::None, { .Time = 1 });
	unit.SetFaceBlendShapes("FaceAngry 100", 5, end('f'));
	unit.SetFaceBlendShapes("FaceSmile 100", 0.1f, end('F'));
	unit.PlayShake(5, false, 1, end('s'));
	unit.PlayShake(0.1f, false, 1, end('S'));
	unit.PlayFade(eVNProduction::FADE_IN, 0, 5, end('o'));
	unit.PlayFade(eVNProduction::FADE_IN, 0, 0.1f, end('O'));
	// A replaced command calls back within the call that replaces it, in the order of the calls.
	// The three short ones follow during the next 2 s, in which none of the long ones could have
	// ended by itself.
	EXPECT_EQ(ended, "mfso");
	Run(2);
	EXPECT_EQ(ended.size(), 7) << "each once: " << ended;
}

TEST_F(Characters, AStorysWordAboutAWeaponHoldsForEveryPose)
{
	StoryUnit& unit = *CreateStoryUnit("106_kai/106_kai", world.Create("Story"), nullptr);
	for (const bool isShown : { true, false })
	{
		unit.SetWeapon({ "106_kai/Weapon/Prefab/prf_weapon_106_01_R.prefab" }, {}, isShown);
		for (const eAnimation pose : { eAnimation::VN02, eAnimation::Idle01, eAnimation::VN05 })
		{
			unit.SetAnimation(pose, eAnimation::None);
			Run(0.6f);
			const Object& spear = unit.AttachedPieces().front()->Owner();
			// A weapon counts as hidden when it is switched off or shrunk to less than half.
			EXPECT_EQ(spear.IsActive() && spear.Scale().x > 0.5f, isShown) << EnumName(pose); // clips also shrink its bone
		}
	}
}

TEST_F(Characters, AStorysCameraSeesTheEffectsOfAPose)
{
	StoryUnit& unit = *CreateStoryUnit("106_kai/106_kai", world.Create("Story"), nullptr);
	unit.SetAnimation(eAnimation::QuestSkill2, eAnimation::None);
	std::size_t seen = 0;
	// Effects come and go during the clip, so each step is examined; the count below keeps the
	// test from passing without having seen any.
	for (int i = 0; i < 50; ++i)
	{
		Run(kFrame);
		for (const ParticleSystem* particles : world.FindAll<ParticleSystem>())
		{
			++seen;
			EXPECT_EQ(particles->Owner().Layer(), static_cast<int>(eLayer::VisualNovel)) << particles->Owner().Path();
		}
	}
	EXPECT_GT(seen, 0u);
}

TEST_F(Characters, AListenerLeavesInTheDark)
{
	StoryUnit& unit = *CreateStoryUnit("106_kai/106_kai", world.Create("Story"), nullptr);
	const auto brightness = [&] { return unit.GetAniEvent()->GetShaderColor("_BaseColor", 0).r; };
	unit.PlayFade(eVNProduction::FADE_IN, 0, 0.5f, {});
	const float bright = brightness();
	unit.SetStoryUnitState(eStoryUnitStateType::Listen);
	const float dimmed = brightness();
	EXPECT_LT(dimmed, bright * 0.9f);
	// The fade-in ends during this time and must not bring the full brightness back.
	Run(0.8f);
	EXPECT_FLOAT_EQ(brightness(), dimmed) << "somebody else still talks";
	unit.PlayFade(eVNProduction::FADE_OUT, 0, 1, {});
	Run(0.4f);
	EXPECT_FLOAT_EQ(brightness(), dimmed);
	Run(1);
	// Coming on again after leaving also ends the state of listening.
	unit.PlayFade(eVNProduction::FADE_IN, 0, 0, {});
	EXPECT_FLOAT_EQ(brightness(), bright);
}

TEST_F(Characters, AWalkThroughAResizedWindowEndsWhereTheStorySays)
{
	Camera& camera = world.Create("Camera").Add<Camera>();
	camera.Owner().SetTag("MainCamera");
	camera.isOrthographic = true;
	camera.orthographicSize = 1;
	StoryUnit& unit = *CreateStoryUnit("106_kai/106_kai", world.Create("Story"), nullptr);
	unit.SetMoveData(0, {}, {});
	unit.SetMoveData(2, { .Time = 2 }, {});
	Run(1);
	// Halfway through the walk. Halving the camera's size halves what is visible, so the unit has
	// to move to half this distance at once.
	const float half = unit.Owner().LocalPosition().x;
	camera.orthographicSize = 0.5f;
	unit.OnScreenSizeChangeCallback();
	EXPECT_NEAR(unit.Owner().LocalPosition().x, half / 2, 0.01f);
	Run(1.5f);
	// The rest of the walk must head for the goal in the new window: 0.4 times the aspect, which
	// is about 0.71 at 16:9.
	EXPECT_NEAR(unit.Owner().LocalPosition().x, 2 / 5.0f * camera.Aspect(), 0.01f);
}

TEST_F(Characters, AHitGivesAWeaponBackThatABlowHadLetGo)
{
	DravixUnit& unit = *CreateDravixUnit(Row(kKai), 0, false);
	const Object& spear = unit.AttachedPieces().front()->Owner();
	const Vec3 inHand = spear.LocalPosition();
	unit.GetAniEvent()->PlayAni(eAnimation::QuestSkill1);
	// Lets go of the weapon in the middle of the skill. The clip of the hit cuts the skill short,
	// so it has to restore the grip itself.
	unit.GetAniEvent()->EquipWeapon(false);
	Run(0.3f);
	unit.GetAniEvent()->PlayAni(eAnimation::HitS01);
	Run(0.3f);
	EXPECT_EQ(spear.LocalPosition(), inHand);
}

TEST_F(Characters, AWeaponInTheOtherHandDoesNotTakeTheFirstOnesPlace)
{
	DravixUnit& unit = *CreateDravixUnit(Row(kKai), 0, false);
	AniEvent& model = *unit.GetAniEvent();
	const Object* hand = model.GetBoneByName("weapon_R");
	const std::string spear = "106_kai/Weapon/Prefab/prf_weapon_106_01_R.prefab";
	unit.GetCostumeUnit()->SetWeaponAttachStoryUnit({ spear, spear }, { "Bip001 L Hand", "weapon_R" }, true);
	// Collects the bones anew, now that more pieces hang below the figure. The name must still
	// lead to the same bone as before.
	model.GetBones();
	EXPECT_EQ(model.GetBoneByName("weapon_R"), hand);
}

TEST(CharacterPictures, StagesBetweenWidgets)
{
	if (std::getenv("DISPLAY") == nullptr)
		GTEST_SKIP() << "Drawing needs a display.";
	const Window window({ .width = 1280, .height = 720, .waitsForScreen = false });
	FigureWorld game(&window);
	Camera& backdrop = game.world.Create("Backdrop").Add<Camera>();
	// Draws no layer at all and so serves as an empty ground behind the figures.
	backdrop.cullingMask = 0;
	LobbyUnitManager& stage = LobbyUnitManager::Instance();
	const auto show = [&](float x, int id, const ShownUnit& how) {
		auto& controller = game.AddController<LobbyUnitController>(x);
		stage.Init(controller);
		game.Await(stage.InitLobbyUnit(controller, game.Row(id), how));
	};
	show(-500, kAkane, { .awakeAnim = eAnimation::BattleIdle });
	show(-270, kKai, { .colorRatio = 0.5f });
	show(-60, kMomo, {});
	// Unit() is the figure shown last. The flash lasts 9 s, long enough to be seen in the picture.
	stage.Unit()->GetAniEvent()->SetFlash({ 1, 0.4f, 0.3f, 1 }, 0.5f, 1.2f, 9);
	show(220, kAkane, { .zoomRatio = 1 });

	const UnitWeaponRow& weapon = *game.info.GameTable->FindUnitWeapon(701);
	game.info.WeaponPrefabInfo.kWeaponList.push_back({ .WeaponType = weapon.WeaponType,
		.LightRot = { 35, 25, 0 },
		.ModelInfoList = { { .ModelType = eWeaponModel::R, .Rotation = { -80, 90, 0 }, .Scale = 0.6f } } });
	WeaponPrefabManager::Instance().Init(game.AddController<WeaponPrefabController>(520));
	game.Await(WeaponPrefabManager::Instance().InitWeaponPrefab(weapon));
	game.info.EquipmentUnitInfo.kBossList.push_back({ .AniEvent = "boss_301", .Height = -0.66f, .YAxis = 180 });
	game.Await(RenderTargetChar::Instance().InitRenderTargetBoss(*game.info.GameTable->FindBoss(301)));
	game.Run(0.1f);

	Renderer& renderer = game.world.Get<Renderer>();
	const std::string folder = DRAVIX_SOURCE_DIR "/build/shots";
	std::filesystem::create_directories(folder);
	EXPECT_TRUE(renderer.SaveScreenshot(folder + "/characters-stages.png"));
	const TexturePtr boss = renderer.Read(*RenderTargetChar::Instance().Target());
	std::ofstream(folder + "/characters-texture.png", std::ios::binary) << boss->ToPng();
	// The boss fills the middle of his texture, while its corner stays transparent so that a
	// widget can lie behind him.
	EXPECT_GT(boss->Pixel(boss->Width() / 2, boss->Height() / 2).a, 0.9f);
	EXPECT_EQ(boss->Pixel(2, 2).a, 0);
}

/*
 * Draws small scenes with the real renderer, reads pixels back and compares them with the colours
 * that geometry and blending must give. The fixture builds a window, a world and a renderer for
 * each test; its helpers put cameras, lights and meshes into that world, and Shoot() steps it by
 * one frame, saves a picture and returns the screen. The screen is 1280 by 720 with row 0 at the
 * top, so (640, 360) is its middle. The pixels checked depend on camera distance, projection and
 * mesh size, so moving a camera or a mesh moves them too.
 */
#include "engine/asset/PictureFile.h"
#include "engine/core/Log.h"
#include "engine/device/Window.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/OgreRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/ShadowProjector.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/render/SpriteRenderer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <filesystem>

/// A world with a window that nobody sees. Pictures are left in build/shots for people to look at.
class Pictures : public testing::Test
{
protected:
	// GTEST_SKIP returns from here, and GoogleTest then leaves out the test's body but still calls
	// TearDown(), which copes with empty pointers. The world owns the renderer, so the raw pointer
	// is taken before the move.
	void SetUp() override
	{
		if (std::getenv("DISPLAY") == nullptr)
			GTEST_SKIP() << "Drawing needs a display.";
		window = std::make_unique<Window>(WindowSettings{ .waitsForScreen = false });
		world = std::make_unique<World>();
		auto made = std::make_unique<OgreRenderer>(*world, window->Width(), window->Height());
		renderer = made.get();
		world->Put<Renderer>(std::move(made));
	}

	// The world goes first, and the renderer with it, while the window still exists. The renderer
	// pointer dangles from here until SetUp() runs again.
	void TearDown() override
	{
		world.reset();
		window.reset();
	}

	// Each call moves the world on by 0.02 seconds, so a change made just before it has to show in
	// the very next frame. A failed save is reported, yet the pixels are read all the same.
	TexturePtr Shoot(const std::string& name)
	{
		const std::string folder = DRAVIX_SOURCE_DIR "/build/shots";
		std::filesystem::create_directories(folder);
		world->Step(0.02f);
		EXPECT_TRUE(renderer->SaveScreenshot(folder + "/" + name + ".png"));
		return renderer->ReadScreen();
	}

	// Each call makes a new material, so changing SharedMaterial() of the returned renderer does
	// not touch another mesh with the same shader.
	MeshRenderer& AddMesh(const char* name, const MeshPtr& mesh, const Vec3& position, const char* shader, const Color& color)
	{
		MeshRenderer& added = world->Create(name).Add<MeshRenderer>();
		added.Owner().SetPosition(position);
		added.SetMesh(mesh);
		added.SetSharedMaterial(std::make_shared<Material>(shader, name));
		added.SharedMaterial()->SetColor("_BaseColor", color);
		return added;
	}

	// The position is set before LookAt(), which turns the camera from where it stands at that
	// moment. With 40 degrees from top to bottom, a plane at distance d shows d * tan(20°) above
	// the middle: at 5 units that is 1.82, so one unit covers 360 / 1.82 = 198 pixels.
	Camera& AddCamera(const Vec3& position, const Vec3& target)
	{
		Camera& camera = world->Create("Camera").Add<Camera>();
		camera.Owner().SetTag("MainCamera");
		camera.Owner().SetPosition(position);
		camera.Owner().LookAt(target);
		camera.fieldOfView = 40;
		return camera;
	}

	Light& AddLight()
	{
		Light& light = world->Create("Light").Add<Light>();
		light.Owner().SetRotation(FromEuler({ 50, -30, 0 }));
		light.castsShadows = true;
		return light;
	}

	// Declared before the world, so that by the reverse order of destruction the world would go
	// first even without TearDown().
	std::unique_ptr<Window> window;
	std::unique_ptr<World> world;
	OgreRenderer* renderer = nullptr;
};

TEST_F(Pictures, ShapesInTheLight)
{
	AddCamera({ 0, 2.4f, -7 }, { 0, 0.9f, 0 }).hasPostEffects = true;
	AddLight();
	AddMesh("Ground", Mesh::Plane(40, 40), Vec3(0), "Lit", { 0.62f, 0.66f, 0.60f, 1 });
	AddMesh("Ball", Mesh::Sphere(0.8f, 40), { -2, 0.8f, 0 }, "DravixToon", { 0.95f, 0.45f, 0.40f, 1 });
	AddMesh("Tin", Mesh::Cylinder(0.6f, 1.6f, 40), { 0, 0.8f, 0 }, "DravixToon", { 0.40f, 0.65f, 0.95f, 1 });
	AddMesh("Box", Mesh::Box(Vec3(1.2f)), { 2, 0.6f, 0 }, "Lit", { 0.95f, 0.80f, 0.40f, 1 });
	// Seen from about 7.2 units away, the ball at x = -2 has its centre near column 364 and a
	// radius of about 110 pixels, so (420, 400) lies well inside it.
	const TexturePtr picture = Shoot("shapes");
	EXPECT_GT(picture->Pixel(420, 400).r, picture->Pixel(420, 400).b) << "the red ball stands on the left";
}

/// Quads for a canvas, in the panel's units from its bottom left.
struct Quads
{
	std::vector<CanvasVertex> vertices;
	std::vector<std::uint32_t> indices;

	void Add(const Rect& place, std::uint32_t color, const Vec2& mask = Vec2(0))
	{
		// Indices count from the vertices already there: for the second quad first is 4, which
		// gives the triangles 4, 5, 6 and 4, 6, 7. In the corners v runs from 1 at the bottom to 0
		// at the top, which puts a picture's row 0 at the top.
		const auto first = static_cast<std::uint32_t>(vertices.size());
		vertices.push_back({ { place.x, place.y, 0 }, { 0, 1 }, color, mask });
		vertices.push_back({ { place.x, place.Top(), 0 }, { 0, 0 }, color, mask });
		vertices.push_back({ { place.Right(), place.Top(), 0 }, { 1, 0 }, color, mask });
		vertices.push_back({ { place.Right(), place.y, 0 }, { 1, 1 }, color, mask });
		for (const std::uint32_t step : { 0, 1, 2, 0, 2, 3 })
			indices.push_back(first + step);
	}
};

/// A ring: its alpha, and its distance from the edge in red.
static TexturePtr MakeRing()
{
	constexpr int size = 64;
	auto ring = std::make_shared<Texture>(size, size);
	std::vector<std::uint8_t> pixels(size * size * 4, 255);
	for (int i = 0; i < size * size; ++i)
	{
		// Positive within 10 texels of a circle of radius 18, so the ring is opaque between radius
		// 8 and 28. On the circle red is (0.5 + 10 / 32) * 255 = 207, at the edge 127. In the
		// corners, 44.5 texels out, the sum drops below 0, and Clamp01 keeps a negative number out
		// of the cast.
		const float distance = 10 - std::abs(glm::distance(Vec2(i % size, i / size), Vec2(31.5f)) - 18);
		pixels[i * 4] = static_cast<std::uint8_t>(Clamp01(0.5f + distance / 32) * 255);
		pixels[i * 4 + 3] = distance > 0 ? 255 : 0;
	}
	ring->SetPixels(pixels);
	return ring;
}

// Queues settle who covers whom, for sheets and meshes alike: blue sheet 3000, red sheet 3001,
// ball 3002, ring 3004.
TEST_F(Pictures, WidgetsAndWhatStandsBetweenThem)
{
	constexpr int ui = 5;
	Camera& camera = world->Create("UI camera").Add<Camera>();
	camera.isOrthographic = true;
	camera.orthographicSize = 1;
	camera.cullingMask = 1u << ui;
	camera.clearMode = eClearMode::Color;
	camera.background = { 0.10f, 0.11f, 0.16f, 1 };
	camera.Owner().SetPosition({ 0, 0, -5 });
	AddLight();

	// One unit of the panel is one pixel, as on the design size.
	Mat4 matrix(1);
	// An orthographicSize of 1 lets 720 pixels span 2 world units, hence the scale. The last
	// column moves panel (0, 0) to the lower left corner at (-1.78, -1), and panel (640, 360)
	// lands in the middle.
	matrix[0][0] = matrix[1][1] = 2.0f / 720;
	matrix[3] = Vec4(-640 / 360.0f, -1, 0, 1);
	std::vector<std::unique_ptr<CanvasCall>> calls;
	// The returned reference stays good while calls grows, because the vector moves the
	// unique_ptrs and not the calls they own.
	const auto add = [&](const Quads& quads, eCanvasEffect effect, int queue, const TexturePtr& picture) -> CanvasCall& {
		calls.push_back(renderer->MakeCanvasCall());
		CanvasCall& call = *calls.back();
		call.SetGeometry(quads.vertices, quads.indices);
		call.SetPicture(picture, effect, picture);
		call.SetMatrix(matrix);
		call.SetQueue(queue);
		call.SetLayer(ui);
		return call;
	};
	const TexturePtr ring = MakeRing();
	// Packed with red in the lowest byte and alpha in the highest: 0xffe09040 has red 0x40, green
	// 0x90 and blue 0xe0. Green 0x90 is 0.56, just over the 0.5 that the checks below ask for.
	const std::uint32_t blue = 0xffe09040, white = 0xffffffff, red = 0xff4040e0;
	Quads back, front, cut, glass;
	back.Add({ 100, 300, 400, 300 }, blue);
	front.Add({ 200, 200, 250, 250 }, white);
	add(back, eCanvasEffect::Picture, 3000, nullptr);
	add(front, eCanvasEffect::Picture, 3004, ring);
	cut.Add({ 600, 350, 300, 300 }, red);
	// The clip shares its centre with the red sheet, which spans 600 to 900 by 350 to 650. Panel
	// point (620, 630), 130 units from that centre both ways, is on the sheet but must be cut
	// away.
	add(cut, eCanvasEffect::Picture, 3001, nullptr).SetClip({ true, { 750, 500 }, { 200, 200 }, { 40, 10 } });

	// A ball stands over the blue sheet and under the ring.
	MeshRenderer& ball = AddMesh("Ball", Mesh::Sphere(0.3f, 32), { -0.85f, 0.1f, 0 }, "DravixToon", { 0.95f, 0.80f, 0.30f, 1 });
	// The camera's mask holds this layer alone, so without it the ball would not be drawn.
	ball.Owner().SetLayer(ui);
	ball.OwnMaterial()->SetQueue(3002);

	const eCanvasEffect effects[] = { eCanvasEffect::Text, eCanvasEffect::TextOutline, eCanvasEffect::Masked, eCanvasEffect::Grey,
		eCanvasEffect::Additive };
	// These five quads are for the eye: none of the pixels checked below lies on them.
	for (int i = 0; i < 5; ++i)
	{
		Quads quads;
		quads.Add({ 560 + 130.0f * static_cast<float>(i), 60, 120, 120 }, blue, i == 1 ? Vec2(0.12f, 0) : Vec2(0.5f));
		add(quads, effects[i], 3010 + i, ring);
	}
	glass.Add({ 900, 250, 300, 400 }, white);
	Quads behind;
	for (int i = 0; i < 8; ++i)
		behind.Add({ 860 + 50.0f * static_cast<float>(i), 200, 25, 420 }, i % 2 == 0 ? red : blue);
	add(behind, eCanvasEffect::Picture, 3020, nullptr);
	add(glass, eCanvasEffect::Blur, 3021, nullptr);

	// A pane of white glass stands in a texture that a widget shows.
	MeshRenderer& pane = AddMesh("Pane", Mesh::Quad(9, 9), { 0, 0, 3 }, "Unlit", { 1, 1, 1, 0.5f });
	// A separate layer keeps the pane out of the main camera's picture, and the camera called
	// Inside sees nothing else.
	pane.Owner().SetLayer(ui + 1);
	pane.OwnMaterial()->SetQueue(3000);
	Camera& inside = world->Create("Inside").Add<Camera>();
	inside.cullingMask = 1u << (ui + 1);
	inside.clearMode = eClearMode::Color;
	inside.background = { 0, 0, 0, 0 };
	inside.SetTarget(std::make_shared<RenderTarget>(64, 64, true, ePixelFormat::Rgba8, 4));
	Quads shown;
	shown.Add({ 100, 40, 100, 100 }, white);
	// The target holds white at half strength. Over the dark background red comes to 0.5 + 0.5 *
	// 0.10 = 0.55, which passes the check for more than 0.5; weakening the colour by its alpha a
	// second time would fail it.
	add(shown, eCanvasEffect::Picture, 3000, inside.Target());

	const TexturePtr picture = Shoot("widgets");
	struct Case
	{
		const char* name;
		int x;
		int y;
		bool red;
		bool green;
		bool blue;
	};
	// Rows count down while the panel counts up: (334, 260) is panel (334, 460), above the ring's
	// quad, which ends at 450, and on the ball, centred at pixel (334, 324) with a radius of 108.
	// At (325, 325) sheet, ball and ring overlap, and the ring has to win.
	const Case cases[] = {
		// from the top left
		{ "the blue sheet", 120, 200, false, true, true },
		{ "ball over sheet", 334, 260, true, true, false },
		{ "ring over ball", 325, 325, true, true, true },
		{ "inside of the clip", 750, 220, true, false, false },
		{ "outside of the clip", 620, 90, false, false, false },
		{ "glass in a texture", 150, 630, true, true, true },
	};
	for (const Case& c : cases)
	{
		const Color color = picture->Pixel(c.x, c.y);
		EXPECT_TRUE((color.r > 0.5f) == c.red && (color.g > 0.5f) == c.green && (color.b > 0.5f) == c.blue)
			<< c.name << ": " << color.r << " " << color.g << " " << color.b;
	}
	const Color stripe = picture->Pixel(1000, 300), next = picture->Pixel(1025, 300);
	EXPECT_LT(std::abs(stripe.r - next.r), 0.25f) << "stripes behind frosted glass run into each other";
}

// A picture needs its unpacked bytes for the upload and must let go of them afterwards. The weak
// pointer shows this: expired() turns true once no owner is left.
TEST_F(Pictures, GiveTheirMemoryBackOnceTheGpuHasThem)
{
	// The length of 8 is needed, as the string would otherwise end at its first zero byte. The
	// bytes are one opaque red pixel and one opaque blue one.
	const std::string file = PictureFile{ 2, 1, AssetBytes(std::string("\xff\0\0\xff\0\0\xff\xff", 8)) }.Write();
	std::weak_ptr<const std::string> unpacked;
	// Hands out a fresh copy at each call, along with itself as the way to get the bytes again. It
	// holds file, unpacked and itself by reference, so all three must outlive the picture and are
	// declared before it.
	const std::function<AssetBytes()> unpack = [&] {
		const auto copy = std::make_shared<const std::string>(file);
		unpacked = copy;
		return AssetBytes(*copy, copy, unpack);
	};
	const TexturePtr picture = Texture::FromPng(unpack(), "Icon/RedAndBlue.png");
	// Unsmoothed, the two pixels become two flat halves of the 64 wide target, so columns 8 and 56
	// show pure red and pure blue.
	picture->SetSmooth(false);
	for (const char* time : { "at first", "in another window" })
	{
		const auto target = std::make_shared<RenderTarget>(64, 64, false);
		Material material("Sprite");
		material.SetTexture("_MainTex", picture);
		renderer->DrawOver(*target, material);
		EXPECT_TRUE(unpacked.expired()) << time;
		const TexturePtr drawn = renderer->Read(*target);
		EXPECT_EQ(drawn->Pixel(8, 32), (Color{ 1, 0, 0, 1 })) << time;
		EXPECT_EQ(drawn->Pixel(56, 32), (Color{ 0, 0, 1, 1 })) << time;
		// The second turn draws with a new renderer, which has nothing uploaded yet, so the
		// picture has to find its pixels again. The target, material and drawn texture are still
		// alive here and outlive the renderer that used them.
		TearDown();
		SetUp();
	}
	EXPECT_EQ(picture->Cut(1, 0, 1, 1)->Pixel(0, 0), (Color{ 0, 0, 1, 1 }));
	// Writing one pixel must bring back the other, whose unpacked bytes were given up, or its blue
	// would be lost.
	picture->SetPixels(0, 0, 1, 1, std::vector<std::uint8_t>{ 0, 255, 0, 255 });
	EXPECT_EQ(picture->Pixel(0, 0), (Color{ 0, 1, 0, 1 }));
	EXPECT_EQ(picture->Pixel(1, 0), (Color{ 0, 0, 1, 1 })) << "the rest stays";
}

TEST_F(Pictures, MaterialsDrawOverTargets)
{
	const TexturePtr ring = MakeRing();
	const auto source = std::make_shared<Texture>(64, 32);
	source->SetPixels(std::vector<std::uint8_t>(64 * 32 * 4, 200));
	const auto target = std::make_shared<RenderTarget>(64, 64, false);
	// The 64 by 32 picture keeps its shape within the square: it fills rows 16 to 47 and leaves
	// the others empty. Row 32 thus has its alpha of 200 / 255 = 0.78, and row 4 has 0.
	Material square("Shader/UI/Shaders/ResizeTexture.shader");
	square.SetTexture("_MainTex", source);
	square.SetFloat("_Width", 64);
	square.SetFloat("_Height", 32);
	renderer->DrawOver(*target, square);
	const TexturePtr squared = renderer->Read(*target);
	EXPECT_GT(squared->Pixel(32, 32).a, 0.7f);
	EXPECT_EQ(squared->Pixel(32, 4).a, 0) << "above the picture the square is empty";

	Material mask("Shader/UI/Shaders/AlphaMaskTexture.shader");
	// The first result was read into a texture before the target is cleared, so it can feed a
	// second draw into the same target. Column 14 is 17.5 texels from the ring's middle, on the
	// band from 8 to 28; column 32 is in the hole.
	mask.SetTexture("_MainTex", squared);
	mask.SetTexture("_MaskTex", ring);
	renderer->Clear(*target);
	renderer->DrawOver(*target, mask);
	const TexturePtr masked = renderer->Read(*target);
	EXPECT_GT(masked->Pixel(14, 32).a, 0.5f) << "on the ring";
	EXPECT_EQ(masked->Pixel(32, 32).a, 0) << "in its hole";

	// Everything else that screens draw this way, seen in the middle and at the left edge of a white picture.
	const auto half = std::make_shared<Texture>(2, 1);
	half->SetPixels(std::vector<std::uint8_t>{ 0, 0, 0, 255, 255, 255, 255, 255 });
	half->SetSmooth(false);
	struct Case
	{
		const char* name;
		const char* shader;
		std::function<void(Material&)> set;
		float left;
		float right;
	};
	// left is the alpha at column 8, right at column 40. A centred mask of 32 covers columns 16 to
	// 47 and so takes out 40 but not 8; a hole 32 wide around 0.75 * 64 = 48 covers 32 to 63, with
	// the same result. In the transition an _Elapsed of 0.5 has passed black (0) but not white
	// (1), and 1.1 has passed both.
	const Case cases[] = {
		{ "cut out of the middle", "AlphaMaskInverse",
			[&](Material& m) {
				m.SetVector("_MainTexSize", { 64, 64, 0, 0 });
				m.SetVector("_AlphaMaskTexSize", { 32, 32, 0, 0 });
			},
			1, 0 },
		{ "a hole on the right", "TutorialMasking",
			[&](Material& m) {
				m.SetColor("_MainColor", Color());
				m.SetVector("_ScreenSize", { 64, 64, 0, 0 });
				m.SetVector("_MaskSize", { 32, 64, 0, 0 });
				m.SetVector("_MaskPosition", { 0.75f, 0.5f, 0, 0 });
			},
			1, 0 },
		{ "no hole yet", "TutorialMasking",
			[&](Material& m) {
				m.SetColor("_MainColor", Color());
				m.SetInt("_Active", 0);
			},
			1, 1 },
		{ "closed eyes", "TransitionAlpha", [&](Material& m) { m.SetTexture("_MainTex", half); }, 1, 1 },
		{ "half open", "TransitionAlpha",
			[&](Material& m) {
				m.SetTexture("_MainTex", half);
				m.SetFloat("_Elapsed", 0.5f);
			},
			0, 1 },
		{ "open", "TransitionAlpha",
			[&](Material& m) {
				m.SetTexture("_MainTex", half);
				m.SetFloat("_Elapsed", 1.1f);
			},
			0, 0 },
		{ "out of focus", "Blur", [&](Material& m) { m.SetInt("_BlurSize", 4); }, 1, 1 },
	};
	for (const Case& c : cases)
	{
		Material material(std::string("Shader/UI/Shaders/") + c.shader + ".shader");
		material.SetTexture("_MainTex", Texture::White());
		// Runs after the white picture is set, so that a case can replace _MainTex with its own.
		c.set(material);
		// The cases share one target, and clearing it keeps the alpha of one out of the next.
		renderer->Clear(*target);
		renderer->DrawOver(*target, material);
		const TexturePtr drawn = renderer->Read(*target);
		EXPECT_NEAR(drawn->Pixel(8, 32).a, c.left, 0.02f) << c.name;
		EXPECT_NEAR(drawn->Pixel(40, 32).a, c.right, 0.02f) << c.name;
	}

	// A camera's picture stands upright, too.
	Camera& camera = AddCamera({ 0, 0, -5 }, Vec3(0));
	camera.SetTarget(std::make_shared<RenderTarget>(64, 64));
	camera.clearMode = eClearMode::Color;
	camera.background = { 0, 0, 0, 0 };
	// With 64 rows one unit is 17.6 pixels at this distance, so the quad from y 0.5 to 1.5 fills
	// about rows 6 to 23. Upside down it would fill 41 to 58 and show at row 50.
	AddMesh("Above", Mesh::Quad(4, 1), { 0, 1, 0 }, "Unlit", { 1, 0, 0, 1 });
	world->Step(0.02f);
	const TexturePtr seen = renderer->Read(*camera.Target());
	EXPECT_EQ(seen->Pixel(32, 14), (Color{ 1, 0, 0, 1 }));
	EXPECT_EQ(seen->Pixel(32, 50).a, 0);
}

// The loop ends once a time arrives, at the latest after 100 frames, so a renderer that reports
// none fails the test and does not hang it.
TEST_F(Pictures, TheGpuTellsItsTime)
{
	AddCamera({ 0, 0, -5 }, Vec3(0));
	AddMesh("Ball", Mesh::Sphere(1, 32), Vec3(0), "Unlit", { 1, 0, 0, 1 });
	// The time is that of an earlier frame. Reading the screen waits for the GPU, however busy the machine is.
	for (int frame = 0; frame < 100 && renderer->Times().gpu == 0; ++frame)
	{
		world->Step(0.02f);
		renderer->ReadScreen();
	}
	EXPECT_GT(renderer->Times().gpu, 0);
}

TEST_F(Pictures, EveryShaderIsReadyBeforeItIsNeeded)
{
	// Any line logged during the warm-up fails the test, whatever its kind. The string is declared
	// before the subscription so that it outlives the callback that writes to it.
	std::string faults;
	const LogSubscription subscription = Log::Subscribe([&](const LogLine& line) { faults += line.text; });
	for (const Shader& shader : Shader::All())
		renderer->WarmUp({ std::make_shared<Material>(shader) });
	EXPECT_EQ(faults, "");
}

TEST_F(Pictures, EffectsGlow)
{
	AddCamera({ 0, 1.6f, -6 }, { 0, 1, 0 }).hasPostEffects = true;
	AddLight();
	renderer->sky.top = { 0.05f, 0.06f, 0.16f, 1 };
	renderer->sky.horizon = { 0.25f, 0.20f, 0.40f, 1 };
	AddMesh("Ground", Mesh::Plane(40, 40), Vec3(0), "Lit", { 0.30f, 0.32f, 0.42f, 1 });
	for (int i = 0; i < 3; ++i)
	{
		ParticleSystem& fire = world->Create("Fire").Add<ParticleSystem>();
		fire.Owner().SetPosition({ static_cast<float>(i) * 2 - 2, 0.1f, 0 });
		fire.Owner().SetRotation(FromEuler({ -90, 0, 0 }));
		fire.rate = 60;
		fire.size = { 0.3f, 0.6f };
		fire.speed = { 0.8f, 1.8f };
		fire.startColor = i == 0 ? Color{ 1, 0.6f, 0.2f, 0.5f }
			: i == 1             ? Color{ 0.3f, 0.7f, 1, 0.5f }
								 : Color{ 0.8f, 0.3f, 1, 0.5f };
		fire.endColor = fire.startColor;
		fire.stretch = i == 2 ? 0.6f : 0;
		// Each fire has a fixed seed of its own. Simulate(2) then runs two seconds ahead, about
		// 120 births at a rate of 60, so that the single frame shot below shows a burning fire.
		fire.seed = i + 1;
		fire.Simulate(2);
	}
	// The middle of the screen looks through the second fire, whose blue is 1, while ground and
	// horizon have 0.42 and 0.40.
	const Color glow = Shoot("effects")->Pixel(640, 360);
	EXPECT_GT(glow.b, 0.5f);
}

// The figure stands behind the wall and still has to show, because the second camera clears depth
// but keeps the colours. Its magenta has no green, so the green filter would turn it black if it
// reached it.
TEST_F(Pictures, ASecondCameraKeepsTheEffectsOfTheFirstAndIsSparedThem)
{
	Camera& back = AddCamera({ 0, 0, -5 }, Vec3(0));
	back.hasPostEffects = true;
	back.cullingMask = 1u << 0;
	Camera& front = AddCamera({ 0, 0, -5 }, Vec3(0));
	front.order = 1;
	front.clearMode = eClearMode::Depth;
	front.cullingMask = 1u << 1;
	AddMesh("Wall", Mesh::Quad(20, 20), Vec3(0), "Unlit", Color());
	AddMesh("Figure", Mesh::Quad(1, 1), { 0, 0, 1 }, "Unlit", { 1, 0, 1, 1 }).Owner().SetLayer(1);
	PostEffects& look = world->Create("Look").Add<PostEffects>();
	look.overridesFilter = look.overridesIntensity = true;
	look.filter = { 0, 1, 0, 1 };

	for (const int samples : { 1, 2 })
		for (const float bloom : { 0.0f, 0.4f })
		{
			SCOPED_TRACE(testing::Message() << samples << " samples, bloom " << bloom);
			renderer->SetActiveQuality({ .samples = samples });
			look.bloomIntensity = bloom;
			const TexturePtr picture = Shoot("two-cameras");
			EXPECT_EQ(picture->Pixel(640, 360), (Color{ 1, 0, 1, 1 }));
			// Column 400 is on the white wall, left of the figure, which spans about 558 to 722.
			// The filter leaves the wall green, and red returns with the strength of the bloom: 0
			// without it, 0.4 * 0.24 = 0.096 with it.
			EXPECT_NEAR(picture->Pixel(400, 360).r, bloom * 0.24f, 0.02f);
			EXPECT_GT(picture->Pixel(400, 360).g, 0.9f);
		}
}

TEST_F(Pictures, AFigureBetweenWidgetsHasSmoothEdges)
{
	Camera& camera = AddCamera({ 0, 0, -5 }, Vec3(0));
	camera.isOrthographic = true;
	camera.orthographicSize = 1;
	camera.clearMode = eClearMode::Color;
	std::vector<std::unique_ptr<CanvasCall>> sheets;
	const auto addSheet = [&](const Rect& place, std::uint32_t color, int queue) {
		Quads quads;
		quads.Add(place, color);
		sheets.push_back(renderer->MakeCanvasCall());
		sheets.back()->SetGeometry(quads.vertices, quads.indices);
		sheets.back()->SetPicture(nullptr, eCanvasEffect::Picture, nullptr);
		sheets.back()->SetQueue(queue);
	};
	// One unit is 360 pixels here. The green sheet fills the screen, the ball with its radius of
	// 180 pixels goes over it, and the blue sheet, 72 pixels wide, goes over the ball.
	addSheet({ -2, -1, 4, 2 }, 0xff00ff00, 3000);
	addSheet({ -0.1f, -0.1f, 0.2f, 0.2f }, 0xffff0000, 3002);
	SkinnedRenderer& ball = world->Create("Ball").Add<SkinnedRenderer>();
	ball.SetMesh(Mesh::Sphere(0.5f, 64));
	ball.SetSharedMaterial(std::make_shared<Material>("Unlit", "Ball"));
	ball.SharedMaterial()->SetColor("_BaseColor", { 1, 0, 0, 1 });
	ball.SharedMaterial()->SetQueue(3001);

	for (const int samples : { 1, 2 })
	{
		renderer->SetActiveQuality({ .samples = samples });
		const TexturePtr picture = Shoot("figure-edges");
		// Counts pixels with both red and green in them around the upper left quarter of the ball.
		// That arc crosses 180 rows, so blended edges give more than 100 such pixels, and hard
		// edges must not.
		int mixed = 0;
		for (int y = 180; y < 360; ++y)
			for (int x = 400; x < 640; ++x)
				mixed += picture->Pixel(x, y).r > 0.1f && picture->Pixel(x, y).g > 0.1f;
		EXPECT_EQ(mixed > 100, samples > 1) << mixed;
		EXPECT_GT(picture->Pixel(640, 360).b, 0.99f) << "the sheet before the ball";
		EXPECT_GT(picture->Pixel(560, 360).r, 0.99f);
		EXPECT_GT(picture->Pixel(440, 200).g, 0.99f) << "the sheet behind it";
	}
}

TEST_F(Pictures, AFigureIsWholeWhereverItStands)
{
	Camera& scenic = AddCamera({ 0, 0, -5 }, Vec3(0));
	scenic.cullingMask = 1u << 0;
	AddMesh("Wall", Mesh::Quad(20, 20), Vec3(0), "Unlit", { 0, 1, 0, 1 });
	Camera& front = AddCamera({ 0, 0, -5 }, Vec3(0));
	front.order = 1;
	front.orthographicSize = 1.8f;
	front.clearMode = eClearMode::Depth;
	front.cullingMask = 1u << 1;
	SkinnedRenderer& ball = world->Create("Ball").Add<SkinnedRenderer>();
	ball.Owner().SetLayer(1);
	// Both projections show the ball at nearly the same place: its centre is near row 142 in
	// perspective and at 140 with an orthographicSize of 1.8, its radius about 100 pixels. Rows
	// 60, 140 and 220 therefore test its top, middle and bottom.
	ball.Owner().SetLocalPosition({ 0, 1.1f, 0 });
	ball.SetMesh(Mesh::Sphere(0.5f, 64));
	ball.SetSharedMaterial(std::make_shared<Material>("Unlit", "Ball"));
	ball.SharedMaterial()->SetColor("_BaseColor", { 1, 0, 0, 1 });
	renderer->SetActiveQuality({ .samples = 2 });

	for (front.isOrthographic = false;; front.isOrthographic = true)
	{
		const TexturePtr picture = Shoot("figure-above");
		for (const int y : { 60, 140, 220 })
			EXPECT_GT(picture->Pixel(640, y).r, 0.99f) << y << ", orthographic: " << front.isOrthographic;
		EXPECT_GT(picture->Pixel(640, 540).g, 0.99f);
		if (front.isOrthographic)
			break;
	}

	front.isOrthographic = false;
	scenic.hasPostEffects = true;
	renderer->SetDynamicResolution(0);
	EXPECT_GT(Shoot("figure-above")->Pixel(640, 140).r, 0.9f) << "on the slowest machine, too";
}

TEST_F(Pictures, OutlinesStayWholeOnASlowMachine)
{
	AddCamera({ 0, 0, -7 }, Vec3(0)).hasPostEffects = true;
	AddMesh("Wall", Mesh::Quad(20, 20), { 0, 0, 3 }, "Unlit", { 1, 1, 1, 1 });
	AddMesh("Ball", Mesh::Sphere(1, 64), Vec3(0), "DravixToon", { 1, 1, 1, 1 })
		.OwnMaterial()
		->SetColor("_OutlineColor", { 0, 0, 0, 1 });
	world->Create("Light").Add<Light>();
	renderer->SetDynamicResolution(0);

	for (const int samples : { 1, 2 })
	{
		renderer->SetActiveQuality({ .samples = samples, .upscaling = eUpscaling::Sharp });
		const TexturePtr picture = Shoot("outline-slow");
		// Walks outwards in 180 directions. The ball's edge is about 143 pixels from the middle,
		// so radius 130 to 159 crosses the outline. darkest is the strongest trace of the line in
		// one direction, palest the weakest of those traces; ball and wall are both white, so a
		// single gap lifts palest towards 1.
		float palest = 0;
		for (int angle = 0; angle < 360; angle += 2)
		{
			const Vec2 way(std::cos(ToRadians(static_cast<float>(angle))), std::sin(ToRadians(static_cast<float>(angle))));
			float darkest = 1;
			for (float radius = 130; radius < 160; ++radius)
				darkest = std::min(darkest, picture->Pixel(RoundToInt(640 + way.x * radius), RoundToInt(360 + way.y * radius)).g);
			palest = std::max(palest, darkest);
		}
		EXPECT_LT(palest, 0.98f) << "the line has gaps, samples: " << samples;
	}
}

TEST_F(Pictures, AFigureKeepsItsPlaceAmongTheThingsOfAScene)
{
	AddCamera({ 0, 0, -5 }, Vec3(0));
	AddMesh("Wall", Mesh::Quad(20, 20), { 0, 0, 3 }, "Unlit", { 0, 1, 0, 1 });
	AddMesh("Post", Mesh::Quad(0.2f, 4), { -0.3f, 0, -1 }, "Unlit", { 0, 0, 1, 1 });
	const auto addSheet = [&](const char* name, const Vec3& place, int order) {
		MeshRenderer& sheet = AddMesh(name, Mesh::Quad(0.3f, 4), place, "Unlit", { 0, 0, 1, 1 });
		sheet.SharedMaterial()->SetQueue(3000);
		sheet.sortingOrder = order;
	};
	addSheet("Effect behind it", { 0, 0, 1 }, 0);
	addSheet("Effect before it", { 0.3f, 0, -1 }, 0);
	// Its order of -60 puts the backdrop before the two effects, so it covers the green wall
	// without painting over them. Ball and backdrop both have full red and the wall has none, so a
	// dip in red at the ball's edge, near column 800, would betray the wall.
	MeshRenderer& backdrop = AddMesh("Backdrop", Mesh::Quad(20, 20), { 0, 0, 2 }, "Unlit", { 1, 1, 0, 1 });
	backdrop.SharedMaterial()->SetQueue(3000);
	backdrop.sortingOrder = -60;
	SkinnedRenderer& ball = world->Create("Ball").Add<SkinnedRenderer>();
	ball.SetMesh(Mesh::Sphere(0.8f, 64));
	ball.SetSharedMaterial(std::make_shared<Material>("Unlit", "Ball"));
	ball.SharedMaterial()->SetColor("_BaseColor", { 1, 0, 0, 1 });

	for (const int samples : { 1, 2 })
	{
		renderer->SetActiveQuality({ .samples = samples });
		const TexturePtr picture = Shoot("figure-in-scene");
		// At 4 units from the camera one unit is 247 pixels, which centres the post on column 566
		// and the nearer effect on 714. Both lie in front of the ball, which reaches from about
		// 480 to 800.
		EXPECT_GT(picture->Pixel(640, 360).r, 0.99f) << "before the effect behind it";
		EXPECT_GT(picture->Pixel(567, 360).b, 0.99f) << "behind the post";
		EXPECT_GT(picture->Pixel(713, 360).b, 0.99f) << "behind the effect before it";
		// Nothing of the wall shines through between it and the backdrop: there red never fades.
		for (int x = 760; x < 1000; ++x)
			EXPECT_GT(picture->Pixel(x, 360).r, 0.97f) << x << " with samples: " << samples;
	}
}

TEST_F(Pictures, WhatStoodStillIsSeenToChange)
{
	Camera& camera = AddCamera({ 0, 0, -5 }, Vec3(0));
	camera.clearMode = eClearMode::Color;
	camera.hasPostEffects = true;
	Light& light = world->Create("Light").Add<Light>();
	const auto paint = std::make_shared<Texture>(1, 1);
	paint->SetPixels(std::vector<std::uint8_t>{ 0, 255, 0, 255 });
	AddMesh("Wall", Mesh::Quad(20, 20), { 0, 0, 3 }, "Unlit", Color()).OwnMaterial()->SetTexture("_MainTex", paint);
	MeshRenderer& post = AddMesh("Post", Mesh::Quad(1, 4), Vec3(0), "Lit", { 1, 0, 0, 1 });
	MeshRenderer& ghost = AddMesh("Ghost", Mesh::Quad(1, 4), { 0, 0, 1 }, "Unlit", { 0, 0, 1, 1 });
	ghost.SharedMaterial()->SetQueue(3000);
	const auto seen = [&](int x) { return Shoot("stood-still")->Pixel(x, 360); };
	// Ten frames without a change, so that what follows happens to a scene that has been at rest.
	// Since seen() draws just one frame, the change then has to show at once.
	const auto rest = [&] {
		for (int frame = 0; frame < 10; ++frame)
			world->Step(0.02f);
	};

	const Color lit = seen(640), wall = seen(300);
	rest();
	EXPECT_EQ(seen(640), lit) << "the ghost is behind the post, as before";
	EXPECT_EQ(seen(300), wall);
	ghost.Owner().SetPosition({ 0, 0, -1 });
	EXPECT_GT(seen(640).b, 0.9f);
	ghost.Owner().SetActive(false);
	light.intensity = 0.2f;
	EXPECT_LT(seen(640).r, lit.r - 0.1f);
	rest();
	// Changes nothing but the texture's contents; the wall, its material and the texture object
	// stay as they were.
	paint->SetPixels(std::vector<std::uint8_t>{ 0, 0, 255, 255 });
	EXPECT_GT(seen(300).b, 0.9f);
	rest();
	// The post covered columns 541 to 739. Once it moves, column 640 shows the wall, which has
	// just turned blue.
	post.Owner().SetPosition({ 2, 0, 0 });
	EXPECT_GT(seen(640).b, 0.9f) << "the post has gone";
	rest();
	// SetPosition() leaves the direction as it was, straight ahead, so the post at x = 2 is in the
	// middle again. The limit is low because the light was dimmed to 0.2.
	camera.Owner().SetPosition({ 2, 0, -5 });
	EXPECT_GT(seen(640).r, 0.1f) << "and the camera has followed it";
}

TEST_F(Pictures, TheSkyBehindWhatStandsStillIsSeenToChange)
{
	AddCamera({ 0, 0, -5 }, Vec3(0)).hasPostEffects = true;
	AddMesh("Post", Mesh::Quad(1, 4), Vec3(0), "Unlit", { 1, 0, 0, 1 });
	for (const Color& sky : { Color(0, 1, 0, 1), Color(0, 0, 1, 1) })
	{
		// One colour for all three parts of the sky makes the expected value independent of
		// height. The first frame after the change is held to the same limits as the tenth.
		renderer->sky.top = renderer->sky.horizon = renderer->sky.bottom = sky;
		for (int frame = 0; frame < 10; ++frame)
		{
			const TexturePtr picture = Shoot("still-sky");
			EXPECT_GT(picture->Pixel(640, 360).r, 0.9f) << frame;
			EXPECT_NEAR(picture->Pixel(300, 360).b, sky.b, 0.1f) << frame;
			EXPECT_NEAR(picture->Pixel(300, 360).g, sky.g, 0.1f) << frame;
		}
	}
}

TEST_F(Pictures, ATransparentFigureDoesNotCoverASolidOneBeforeIt)
{
	Camera& camera = AddCamera({ 0, 0, -5 }, Vec3(0));
	camera.isOrthographic = true;
	camera.orthographicSize = 1;
	camera.clearMode = eClearMode::Color;
	const auto addFigure = [&](const Vec3& place, const Color& color, int queue) {
		SkinnedRenderer& figure = world->Create("Figure").Add<SkinnedRenderer>();
		figure.Owner().SetLocalPosition(place);
		figure.SetMesh(Mesh::Sphere(0.5f, 16));
		figure.SetSharedMaterial(std::make_shared<Material>("Unlit", "Figure"));
		figure.SharedMaterial()->SetColor("_BaseColor", color);
		figure.SharedMaterial()->SetQueue(queue);
	};
	// The red ball covers columns 460 to 820 and the green one, two units further back, 640 to
	// 1000. Column 700 is on both and must stay red although green has the later queue; column 900
	// is on green alone.
	addFigure({ 0, 0, 0 }, { 1, 0, 0, 1 }, 2000);
	addFigure({ 0.5f, 0, 2 }, { 0, 1, 0, 1 }, 3000);
	for (const int samples : { 1, 2 })
	{
		renderer->SetActiveQuality({ .samples = samples });
		const TexturePtr picture = Shoot("figures-behind-each-other");
		EXPECT_GT(picture->Pixel(700, 360).r, 0.99f) << samples;
		EXPECT_GT(picture->Pixel(900, 360).g, 0.99f) << samples;
	}
}

TEST_F(Pictures, AFineTextureBlendsIntoItsMeanFromAfar)
{
	constexpr int side = 256;
	const std::uint8_t squares[2][4] = { { 255, 0, 100, 255 }, { 1, 200, 0, 255 } };
	std::vector<std::uint8_t> pixels;
	// Adding the row number shifts every other row by one, which makes a chequerboard and not
	// stripes. Each 2 by 2 block then holds two pixels of either kind, so halving the texture once
	// already gives its mean everywhere.
	for (int i = 0; i < side * side; ++i)
		for (const std::uint8_t channel : squares[(i + i / side) % 2])
			pixels.push_back(channel);
	const auto board = std::make_shared<Texture>(side, side);
	board->SetPixels(pixels);
	board->SetMipmaps(true);
	board->SetSmooth(false);
	AddCamera({ 0, 0, -50 }, Vec3(0));
	AddMesh("Board", Mesh::Quad(1, 1), Vec3(0), "Unlit", Color()).OwnMaterial()->SetTexture("_MainTex", board);

	// From 50 units the board is about 20 pixels wide, so some 13 texels fall on one pixel. The
	// means are (255 + 1) / 2 = 128, 200 / 2 = 100 and 100 / 2 = 50, taken from the stored values;
	// averaging red in linear light would give about 188.
	const Color seen = Shoot("mipmaps")->Pixel(640, 360);
	EXPECT_NEAR(seen.r * 255, 128, 1);
	EXPECT_NEAR(seen.g * 255, 100, 1);
	EXPECT_NEAR(seen.b * 255, 50, 1);
}

TEST_F(Pictures, FrontHairShadesOnlyTheFaceBehindIt)
{
	Camera& camera = AddCamera({ 0, 0, -2 }, Vec3(0));
	camera.orthographicSize = 2 * std::tan(ToRadians(20.0f)); // the face is as large in both projections
	// With ordinary shadows off, they cannot be what darkens the face below the fringe.
	AddLight().castsShadows = false;
	AddMesh("Face", Mesh::Quad(0.5f, 0.5f), Vec3(0), "DravixToon", Color()).OwnMaterial()->SetKeyword("_SDFSHADOWMAP", true);
	for (const Vec3& place : { Vec3(0, 0.1f, -0.02f), Vec3(0, -0.1f, 0.02f) }) // over the forehead, and behind the head
		AddMesh("Hair", Mesh::Box({ 0.4f, 0.04f, 0.01f }), place, "DravixToon", { 0.8f, 0.2f, 0.2f, 1 })
			.OwnMaterial()
			->SetFloat("_IsFrontHair", 1);
	renderer->extraPasses.push_back(
		std::make_shared<ExtraPass>(ExtraPass{ .pass = "HairShadowMask", .texture = "_HairShadowMask" }));
	renderer->SetGlobalKeyword("_HAIRSHADOWMASK", true);

	for (const bool isOrthographic : { false, true })
	{
		camera.isOrthographic = isOrthographic;
		// The far planes differ as well, so one distance gives different depth values in the two
		// turns, and the shading has to hold for both.
		camera.farClip = isOrthographic ? 500.0f : 100.0f;
		// One unit is about 495 pixels. The fringe covers rows 300 to 320, so row 325 is the face
		// just below it. The hair at the back is hidden behind rows 399 to 419 or so, and row 424
		// must match the unshaded middle.
		const TexturePtr picture = Shoot(isOrthographic ? "hair-flat" : "hair");
		const float plain = picture->Pixel(640, 360).g;
		EXPECT_LT(picture->Pixel(640, 325).g, plain - 0.05f) << "below the fringe, orthographic: " << isOrthographic;
		EXPECT_NEAR(picture->Pixel(640, 424).g, plain, 0.01f) << "before the hair at the back, orthographic: " << isOrthographic;
	}
}

TEST_F(Pictures, AFadingFigureDoesNotShowWhatItsClothesCover)
{
	AddCamera({ 0, 0, -5 }, Vec3(0));
	AddLight();
	// With a radius of 0.8 the body fits wholly inside the coat, which reaches 1 unit from the
	// middle. Taking the body away must therefore leave the picture as it was.
	MeshRenderer& body = AddMesh("Body", Mesh::Sphere(0.8f, 40), Vec3(0), "DravixToon", { 1, 0.2f, 0.2f, 0.5f });
	MeshRenderer& coat = AddMesh("Coat", Mesh::Box(Vec3(2)), Vec3(0), "DravixToon", { 0.2f, 1, 0.2f, 0.5f });
	for (MeshRenderer* part : { &body, &coat })
		part->OwnMaterial()->SetFloat("_SurfaceType", 1);
	const Color both = Shoot("fading")->Pixel(640, 360);
	body.Owner().SetActive(false);
	const Color alone = Shoot("fading-coat")->Pixel(640, 360);
	EXPECT_NEAR(both.r, alone.r, 0.01f);
	// Shows that the green coat is drawn at all, since two empty pictures would also be equal.
	EXPECT_GT(alone.g, alone.r + 0.1f);
}

TEST_F(Pictures, EveryQualityShowsTheSameScene)
{
	Camera& camera = AddCamera({ 0, 2, -7 }, { 0, 0.8f, 0 });
	camera.hasPostEffects = true;
	AddLight();
	AddMesh("Ground", Mesh::Plane(40, 40), Vec3(0), "Lit", { 0.62f, 0.66f, 0.60f, 1 });
	AddMesh("Ball", Mesh::Sphere(0.8f, 40), { -2, 0.8f, 0 }, "DravixToon", { 0.95f, 0.45f, 0.40f, 1 })
		.OwnMaterial()
		->SetFloat("_IsFrontHair", 1);
	MeshRenderer& melting = AddMesh("Melting", Mesh::Sphere(0.8f, 40), { 0, 0.8f, 0 }, "DravixToon", { 0.4f, 0.8f, 0.5f, 1 });
	melting.OwnMaterial()->SetFloat("_DissolveThreshold", 0.45f);
	MeshRenderer& glass = AddMesh("Glass", Mesh::Box(Vec3(1.2f)), { 2, 0.6f, 0 }, "Lit", { 0.5f, 0.7f, 1, 0.4f });
	glass.OwnMaterial()->SetFloat("_SurfaceType", 1);

	Light& lamp = world->Create("Lamp").Add<Light>();
	lamp.kind = eLightKind::Point;
	lamp.color = { 1, 0.6f, 0.2f, 1 };
	lamp.range = 3;
	lamp.Owner().SetPosition({ 1, 0.5f, -1.5f });
	LineRenderer& line = world->Create("Line").Add<LineRenderer>();
	line.points = { { -3, 2.2f, 0 }, { -1, 2.6f, 0 }, { 1, 2.2f, 0 }, { 3, 2.6f, 0 } };
	line.startColor = { 1, 0.4f, 0.7f, 1 };
	SpriteRenderer& sign = world->Create("Sign").Add<SpriteRenderer>();
	sign.Owner().SetPosition({ -3.2f, 1, 1 });
	sign.SetTexture(MakeRing());
	sign.facesCamera = true;
	renderer->sky.fogStart = 8;
	renderer->sky.fogEnd = 25;
	const auto mask = std::make_shared<ExtraPass>();
	mask->pass = "HairShadowMask";
	mask->texture = "_HairShadowMask";
	renderer->extraPasses.push_back(mask);

	for (int level = 0; level < Renderer::kQualityLevels; ++level)
	{
		renderer->SetQualityLevel(level);
		// Level 1 is drawn at a dynamic resolution of 0 and the others at 1, yet the same pixels
		// are checked with the same limits.
		renderer->SetDynamicResolution(level == 1 ? 0.0f : 1);
		const TexturePtr picture = Shoot("quality" + std::to_string(level));
		// The ball's base colour has 0.95 / 0.45 = 2.1 times as much red as green. Asking for 1.3
		// leaves the levels room to differ in light and shade.
		const Color ball = picture->Pixel(400, 380);
		EXPECT_GT(ball.r, ball.g * 1.3f) << "level " << level;
		EXPECT_GT(picture->Pixel(640, 20).b, 0.6f) << "sky, level " << level;
	}
	// The cast is unchecked and relies on the extra pass above, which draws into the target of
	// this name. ASSERT_NE ends the test if there is none, before it is dereferenced.
	const auto hair = std::static_pointer_cast<RenderTarget>(renderer->Globals().GetTexture("_HairShadowMask"));
	ASSERT_NE(hair, nullptr);
	EXPECT_EQ(hair->Width(), 1280);

	Quality bright = renderer->ActiveQuality();
	bright.hdr = true;
	renderer->SetActiveQuality(bright);
	EXPECT_GT(Shoot("hdr")->Pixel(400, 380).r, 0.5f);

	// A smaller window shows the same, only smaller.
	renderer->SetScreenSize(640, 360);
	// Half the size in both directions halves the position, from (400, 380) to (200, 190). The hdr
	// setting from above is still on.
	const Color ball = Shoot("small")->Pixel(200, 190);
	EXPECT_GT(ball.r, ball.g * 1.3f);
}

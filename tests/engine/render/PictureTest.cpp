#include "engine/device/Window.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/OgreRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/ShadowProjector.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

/// A world with a window that nobody sees. Pictures are left in build/shots for people to look at.
class Pictures : public testing::Test
{
protected:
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

	void TearDown() override
	{
		world.reset();
		window.reset();
	}

	TexturePtr Shoot(const std::string& name)
	{
		const std::string folder = DRAVIX_SOURCE_DIR "/build/shots";
		std::filesystem::create_directories(folder);
		world->Step(0.02f);
		EXPECT_TRUE(renderer->SaveScreenshot(folder + "/" + name + ".png"));
		return renderer->ReadScreen();
	}

	MeshRenderer& AddMesh(const char* name, const MeshPtr& mesh, const Vec3& position, const char* shader, const Color& color)
	{
		MeshRenderer& added = world->Create(name).Add<MeshRenderer>();
		added.Owner().SetPosition(position);
		added.SetMesh(mesh);
		added.SetSharedMaterial(std::make_shared<Material>(shader, name));
		added.SharedMaterial()->SetColor("_BaseColor", color);
		return added;
	}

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
	const TexturePtr picture = Shoot("shapes");
	EXPECT_GT(picture->Pixel(420, 400).r, picture->Pixel(420, 400).b) << "the red ball stands on the left";
}

/*
 * Checks how materials look up, override and copy their values, how a renderer gets a material of
 * its own, and how PNG bytes become textures. A material answers with a value set on it before the
 * shader's own, and an instance carries over what was set on its source. Damaged pictures must
 * report through the log and still give a texture with a size.
 */
#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "tests/support/Errors.h"

#include <gtest/gtest.h>

TEST(Materials, TellWhatTheyHave)
{
	Material material("Shader/Dravix/DravixToon.shader", "Face");
	EXPECT_EQ(material.ShaderName(), "DravixToon");
	struct Case
	{
		const char* property;
		ePropertyKind kind;
	};
	const Case cases[] = {
		{ "_RimColor", ePropertyKind::Color },
		{ "_RampThreshold", ePropertyKind::Float },
		{ "_HeadForward", ePropertyKind::Vector },
		{ "_MainTex", ePropertyKind::Texture },
		{ "_Nonsense", ePropertyKind::None },
	};
	for (const Case& c : cases)
		EXPECT_EQ(material.KindOf(c.property), c.kind) << c.property;

	EXPECT_EQ(material.GetFloat("_RampThreshold"), 0.5f) << "the shader's own value";
	material.SetFloat("_RampThreshold", 0.7f);
	material.SetPass("Outline", false);
	// Two copies in a row: the name must gain one " (Instance)", not two, and the values set above
	// must reach the second copy.
	const MaterialPtr own = material.MakeInstance()->MakeInstance();
	EXPECT_EQ(own->Name(), "Face (Instance)");
	EXPECT_EQ(own->BaseName(), "Face");
	EXPECT_EQ(own->GetFloat("_RampThreshold"), 0.7f);
	EXPECT_FALSE(own->HasPass("Outline"));
	EXPECT_TRUE(own->HasPass("ShadowCaster"));

	EXPECT_EQ(own->Queue(), 2000);
	// The queue follows the surface keyword, 2000 to 3000, until SetQueue gives a number, which
	// then wins. The tag does not follow the keyword.
	own->SetKeyword("_SURFACE_TYPE_TRANSPARENT", true);
	EXPECT_EQ(own->Queue(), 3000);
	own->SetQueue(3105);
	EXPECT_EQ(own->Queue(), 3105);
	EXPECT_EQ(own->Tag("RenderType"), "Opaque");
}

TEST(Materials, OneRendererCanHaveItsOwn)
{
	World world;
	const auto shared = std::make_shared<Material>("Lit", "Stone");
	MeshRenderer& first = world.Create("first").Add<MeshRenderer>();
	MeshRenderer& second = world.Create("second").Add<MeshRenderer>();
	first.SetSharedMaterial(shared);
	second.SetSharedMaterial(shared);
	const MaterialPtr own = first.OwnMaterial();
	EXPECT_NE(own, shared);
	EXPECT_EQ(own, first.OwnMaterial()) << "it is made once";
	EXPECT_EQ(second.SharedMaterial(), shared);
	EXPECT_NE(first.Owner().Clone().Find<MeshRenderer>()->SharedMaterial(), own) << "copies do not change each other";
}

TEST(Textures, DamagedPicturesGiveOneLineAndAStandIn)
{
	ExpectError("Icon/Broken.png");
	const TexturePtr picture = std::make_shared<Texture>(8, 4);
	const std::uint8_t red[4] = { 255, 0, 0, 255 };
	picture->SetPixels(3, 2, 1, 1, red);
	const std::string png = picture->ToPng();

	std::vector<std::string> lines;
	// The callback writes to lines, which is declared first and so outlives the subscription.
	const LogSubscription subscription = Log::Subscribe([&](const LogLine& line) { lines.emplace_back(line.text); });
	const TexturePtr read = Texture::FromPng(png, "Icon/Red.png");
	EXPECT_EQ(read->Size(), Vec2(8, 4));
	EXPECT_EQ(read->Pixel(3, 2), (Color{ 1, 0, 0, 1 }));
	EXPECT_EQ(read->Cut(3, 2, 2, 2)->Pixel(0, 0), (Color{ 1, 0, 0, 1 }));
	EXPECT_TRUE(lines.empty());

	// Three kinds of damage: no bytes at all, bytes that are no PNG, and a real PNG cut in half,
	// which begins correctly and breaks off later.
	const std::string_view damaged[] = { "", "no picture", std::string_view(png).substr(0, png.size() / 2) };
	for (const std::string_view bytes : damaged)
	{
		lines.clear();
		EXPECT_GT(Texture::FromPng(bytes, "Icon/Broken.png")->Width(), 0);
		ASSERT_EQ(lines.size(), 1u);
		EXPECT_NE(lines[0].find("Icon/Broken.png"), std::string::npos) << lines[0];
	}
}

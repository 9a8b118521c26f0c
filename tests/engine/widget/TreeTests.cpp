/*
 * Checks how widgets, panels and slots keep together while the object tree changes. The first test
 * makes 4000 random changes to a tree of pictures and, between them, compares the quads in the
 * renderer's canvas calls with the active pictures, and the panel of each such picture with one
 * found by walking up its parents. The other two fix the draw order of sprite parts set between
 * widgets, and what a text renderer paints for a given text.
 */
#include "Screen.h"
#include "engine/core/Random.h"
#include "engine/render/CanvasCallData.h"
#include "engine/widget/Image.h"
#include "engine/widget/Panel.h"
#include "engine/widget/RendererSlot.h"
#include "engine/widget/TextRenderer.h"

/// The panel that should draw what is on an object.
static const Panel* PanelAbove(const Object& object)
{
	// The walk starts at the object itself, so a panel on the widget's own object counts. An
	// inactive panel is passed over in favour of the next one further up.
	for (const Object* above = &object; above != nullptr; above = above->Parent())
		if (const Panel* panel = above->Find<Panel>(); panel != nullptr && panel->IsActive())
			return panel;
	return nullptr;
}

// Screens are built, taken apart and moved about in every order. Whatever happens, each visible widget is drawn exactly
// once, by the nearest panel above it.
TEST(Panels, KeepUpWithAnyChange)
{
	Screen screen;
	screen.root.Owner().Add<Panel>();
	// The seed is fixed, so a failure returns at the same step, which the assertions print.
	Random random(11);
	std::vector<Ref<Object>> objects;
	// Destroyed objects stay in the list. An empty reference, like an empty list, gives the root
	// instead, so each step has an object to work on.
	const auto any = [&]() -> Object& {
		const Ref<Object>& picked = objects.empty()
			? Ref<Object>()
			: objects[static_cast<std::size_t>(random.IntInclusive(0, static_cast<int>(objects.size()) - 1))];
		return picked ? *picked : screen.root.Owner();
	};
	for (int step = 0; step < 4000; ++step)
	{
		Object& object = any();
		// The root is never destroyed, switched off, moved or robbed of its panel, so there is one
		// panel above the pictures whatever happens below.
		const bool isRoot = &object == &screen.root.Owner();
		switch (random.IntInclusive(0, 11))
		{
		case 0:
		case 1:
		case 2:
			if (objects.size() < 3000)
				objects.push_back(screen
									  .Add<Picture>("picture", { random.IntInclusive(-500, 500), random.IntInclusive(-300, 300) },
										  20, 20, &object)
									  .Owner());
			static_cast<Picture&>(*objects.back()->Find<Picture>())
				.SetTexture(random.IntInclusive(0, 1) == 0 ? Texture::White() : Texture::StandIn());
			break;
		case 3:
			if (!isRoot && object.Find<Panel>() == nullptr)
				object.Add<Panel>().SetDepth(random.IntInclusive(0, 3));
			break;
		case 4:
			if (Panel* panel = isRoot ? nullptr : object.Find<Panel>())
				object.Remove(*panel);
			break;
		case 5:
			if (!isRoot)
				object.SetActive(!object.IsActiveSelf());
			break;
		case 6:
			// One draw in twelve and then one in four gives 1 in 48, against 12 in 48 for adding,
			// so the tree is not emptied as fast as it grows.
			if (!isRoot && random.IntInclusive(0, 3) == 0)
				random.IntInclusive(0, 1) == 0 ? object.Destroy() : object.DestroyNow();
			break;
		case 7:
			// Hanging an object below one of its own descendants would close a ring, and
			// PanelAbove, which follows the parents up to null, would not return.
			if (Object& parent = any(); !isRoot && !parent.IsBelow(object))
				object.SetParentLocally(&parent);
			break;
		case 8:
			if (Widget* widget = object.Find<Widget>())
				widget->SetDepth(random.IntInclusive(-2, 2));
			break;
		case 9:
			if (Widget* widget = object.Find<Widget>())
				widget->SetEnabled(!widget->IsEnabled());
			break;
		case 10:
			if (!isRoot)
				object.SetLocalPosition({ random.IntInclusive(-100, 100), 0, 0 });
			break;
		case 11:
			if (Panel* panel = object.Find<Panel>(); panel != nullptr && !isRoot)
				panel->SetEnabled(!panel->IsEnabled());
			break;
		}
		// About a third of the steps are checked. The changes of the others pile up, so that
		// several meet in a single frame.
		if (random.IntInclusive(0, 2) != 0)
			continue;

		screen.world.Step(0.016f);
		screen.world.Step(0.016f); // what was marked for destruction has still been drawn once
		std::size_t drawn = 0;
		// A picture is one quad of four vertices: three pictures make 12, and 12 / 4 = 3, however
		// they are spread over the calls.
		for (const CanvasCallData* call : screen.renderer.CanvasCalls())
			drawn += call->vertices.size() / 4;
		const std::vector<Picture*> pictures = screen.world.FindAll<Picture>();
		std::size_t expected = 0;
		for (const Picture* picture : pictures)
			if (picture->IsActive())
			{
				++expected;
				ASSERT_EQ(picture->GetPanel(), PanelAbove(picture->Owner())) << "step " << step;
			}
		ASSERT_EQ(drawn, expected) << "step " << step;
	}
}

// The parts of a model stand between widgets, each at a depth of its own, however late they come.
TEST(RendererSlots, StandBetweenWidgets)
{
	Screen screen;
	Picture& back = screen.Add<Picture>("back", { 0, 0 }, 100, 100);
	Picture& front = screen.Add<Picture>("front", { 0, 0 }, 100, 100);
	front.SetTexture(Texture::StandIn());
	front.SetDepth(5);
	Object& model = screen.Add<RendererSlot>("model", { 0, 0 }, 0, 0).Owner();
	model.Find<RendererSlot>()->SetDepth(2);
	const auto add = [](Object& object) -> SpriteRenderer& {
		SpriteRenderer& part = object.Add<SpriteRenderer>();
		part.SetTexture(Texture::White());
		return part;
	};
	const auto queue = [](const Drawable& part) { return part.QueueOf(*part.SharedMaterial()); };

	// The slot runs empty first, so the parts added next are late ones that it has to notice by
	// itself.
	screen.Run(0.1f);
	SpriteRenderer& body = add(model.AddChild("root").AddChild("body"));
	SpriteRenderer& weapon = add(body.Owner().AddChild("weapon"));
	// A slot nearer to the part wins over the model's: the body takes depth 2, below the front's
	// 5, and the weapon takes 7, above it.
	weapon.Owner().Add<RendererSlot>().SetDepth(7);
	screen.Run(0.1f);
	EXPECT_GT(queue(body), back.DrawQueue());
	EXPECT_LT(queue(body), front.DrawQueue());
	EXPECT_GT(queue(weapon), front.DrawQueue());

	const std::uint32_t before = back.GetPanel()->ContentVersion();
	weapon.Owner().SetLocalPosition({ 5, 0, 0 });
	screen.Run(0.1f);
	EXPECT_EQ(back.GetPanel()->ContentVersion(), before) << "parts that move cost the panel nothing";

	// Without the model above it no slot applies, and the queue is again the one its material
	// names.
	body.Owner().SetParent(nullptr);
	screen.Run(0.1f);
	EXPECT_EQ(queue(body), body.SharedMaterial()->Queue()) << "back among the other things of the world";
}

TEST(TextRenderers, PaintTheirPicture)
{
	Screen screen;
	TextRenderer& number = screen.world.Create("Floor").Add<TextRenderer>();
	number.SetText("07");
	const float width = number.Size().x;
	EXPECT_FLOAT_EQ(number.Size().y, 0.5f);
	const std::span<const std::uint8_t> pixels = number.GetTexture()->Pixels();
	std::size_t covered = 0;
	// Starts at the fourth byte of each pixel, its alpha. Of 1000 pixels more than 50 must be
	// covered (50 * 20 = 1000) and fewer than 500, which rules out an empty picture as well as a
	// filled one.
	for (std::size_t i = 3; i < pixels.size(); i += 4)
		covered += pixels[i] > 128;
	EXPECT_GT(covered * 20, pixels.size() / 4) << "there is something to read";
	EXPECT_LT(covered * 2, pixels.size() / 4);
	number.SetText("107");
	EXPECT_GT(number.Size().x, width);
	number.SetText("");
	EXPECT_EQ(number.GetTexture(), nullptr);
}

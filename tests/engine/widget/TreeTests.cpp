#include "Screen.h"
#include "engine/core/Random.h"
#include "engine/render/CanvasCallData.h"
#include "engine/widget/Image.h"
#include "engine/widget/Panel.h"

/// The panel that should draw what is on an object.
static const Panel* PanelAbove(const Object& object)
{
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
	Random random(11);
	std::vector<Ref<Object>> objects;
	const auto any = [&]() -> Object& {
		const Ref<Object>& picked = objects.empty() ? Ref<Object>() : objects[static_cast<std::size_t>(random.IntInclusive(0, static_cast<int>(objects.size()) - 1))];
		return picked ? *picked : screen.root.Owner();
	};
	for (int step = 0; step < 4000; ++step)
	{
		Object& object = any();
		const bool isRoot = &object == &screen.root.Owner();
		switch (random.IntInclusive(0, 11))
		{
		case 0:
		case 1:
		case 2:
			if (objects.size() < 3000)
				objects.push_back(screen.Add<Picture>("picture", { random.IntInclusive(-500, 500), random.IntInclusive(-300, 300) }, 20, 20, &object).Owner());
			static_cast<Picture&>(*objects.back()->Find<Picture>()).SetTexture(random.IntInclusive(0, 1) == 0 ? Texture::White() : Texture::StandIn());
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
			if (!isRoot && random.IntInclusive(0, 3) == 0)
				random.IntInclusive(0, 1) == 0 ? object.Destroy() : object.DestroyNow();
			break;
		case 7:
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
		if (random.IntInclusive(0, 2) != 0)
			continue;

		screen.world.Step(0.016f);
		screen.world.Step(0.016f);	// what was marked for destruction has still been drawn once
		std::size_t drawn = 0;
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

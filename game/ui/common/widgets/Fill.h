/// Helpers for filling widgets from data: textures by address, sprites by name, and fixed rows from a list.
#pragma once

#include "engine/render/Texture.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/screens/UIAssets.h"
#include "game/screens/Widgets.h"
#include "schema/UnitEnums.h"

#include <string_view>
#include <vector>

// Each sets the content and shows the widget, or hides it when the content is empty. Null widgets are skipped.
void ShowTexture(Picture* picture, std::string_view address);
void ShowSprite(Sprite* sprite, std::string_view name);
void ShowText(Label* label, std::string_view text);

/// Tints the plate with the rarity's colour and writes its name.
void ShowRarity(Widget& plate, Label& name, eRarityType rarity);

template <class... Parts>
void Hide(const Parts&... parts)
{
	const auto hide = []<class T>(T* part) {
		if constexpr (std::is_same_v<T, Object>)
			part->SetActive(false);
		else
			SetActive(part, false);
	};
	(hide(parts), ...);
}

/// Has the grid or table around a row lay itself out again in this frame. Nothing when there is none.
void RepositionAround(const Component& row);

/// Fills and shows the first `count` of a template's fixed rows, and hides the rest. Items beyond the rows are not shown.
/// A grid around them makes room for those that have appeared.
template <class Row, class Fill>
void FillRows(const std::vector<Row*>& rows, size_t count, Fill fill)
{
	for (size_t i = 0; i < rows.size(); i++)
	{
		const Object& row = rows[i]->Owner();
		const bool wasShown = row.IsActiveSelf();
		SetActive(rows[i], i < count);
		if (i < count)
			fill(*rows[i], i);
		if (row.IsActiveSelf() != wasShown)
			RepositionAround(*rows[i]);
	}
}

/// The same, cloning the first row until there is one for every item.
template <class Row, class Fill>
void GrowRows(std::vector<Row*>& rows, size_t count, Fill fill)
{
	while (rows.size() < count)
		rows.push_back(rows.front()->Owner().Clone().template Find<Row>());
	FillRows(rows, count, fill);
}

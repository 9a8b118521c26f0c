/*
 * Turns layer names into numbers and masks, and moves whole trees of objects to another layer.
 */
#include "engine/scene/Layers.h"

#include "engine/core/Text.h"
#include "engine/scene/Object.h"

int ParseLayer(std::string_view text)
{
	const int layer = static_cast<int>(ParseEnum<eLayer>(text));
	if (layer < 0 || layer > 31)
		throw EnumError("There are 32 layers, 0 to 31, and '" + std::string(text) + "' is none of them.");
	return layer;
}

void ReadField(LayerMask& field, std::string_view text)
{
	// Built apart and stored at the end, so a name that throws leaves the field as it was.
	LayerMask read;
	ForEachPiece(text, ' ', [&](std::string_view name) {
		const bool isLeftOut = name.starts_with('-');
		if (isLeftOut)
			name.remove_prefix(1);
		if (name.empty())
			return;
		const LayerMask named = name == "all" ? kAllLayers : LayerMask(1u << ParseLayer(name));
		// Names apply from left to right: "UI -UI" ends empty, "-UI UI" ends with UI.
		read = isLeftOut ? read & ~named.bits : read | named;
	});
	field = read;
}

void ChangeLayer(Object& root, int layer, LayerMask spared)
{
	root.Visit([&](Object& object) {
		if (!Contains(spared, object.Layer()))
			object.SetLayer(layer);
		return true;
	});
}

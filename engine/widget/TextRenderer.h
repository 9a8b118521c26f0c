#pragma once

#include "engine/render/SpriteRenderer.h"

/// Text that stands in the world, like the number on a gate, or on a 3D mark between widgets. Labels are for all else.
class TextRenderer : public SpriteRenderer
{
public:
	FIELDS(TextRenderer, text, font, height, outline, outlineColor)

	const std::string& Text() const { return text; }
	void SetText(std::string_view newText);

protected:
	void OnLoaded() override;

private:
	void Paint();

	std::string text;
	std::string font = "Bold";
	float height = 0.5f; // of a line, in units
	float outline = 0;   // its width, as a share of the height
	Color outlineColor{ 0, 0, 0, 1 };
};

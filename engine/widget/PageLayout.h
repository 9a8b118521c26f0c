#pragma once

#include "engine/widget/Geometry.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

class UIKit;

/// A page of the web, laid out for a width: where its words, pictures, frames and links are.
class PageLayout
{
public:
	/// What the page asks for while it is laid out. What has not arrived yet is empty; then the page is to be laid out again.
	struct Source
	{
		std::function<std::string(const std::string& address)> text; // style sheets
		std::function<TexturePtr(const std::string& address)> picture;
	};

	PageLayout(UIKit& kit, const std::string& html, std::string address, int width, const std::string& style, Source source);
	~PageLayout();

	int Height() const;
	/// Everything, down from the upper left corner. False while glyphs are missing: fill it again in the next frame.
	bool Fill(WidgetGeometry& geometry, const Vec2& corner, float pixelsPerUnit, float alpha);
	/// The address behind a place, counted from the upper left corner; empty where there is no link.
	std::string LinkAt(const Vec2& place);

	/// How far down the element with this id or name begins.
	std::optional<int> PlaceOf(const std::string& id) const;

	/// What a link on a page at that address means.
	static std::string Resolve(const std::string& page, const std::string& link);

private:
	class Canvas;
	std::unique_ptr<Canvas> _canvas;
};

/*
 * Keeps what the screens share and moves it along three times a frame. The input phase compares
 * the renderer's screen size with the last one and refits the roots, the layout phase runs the
 * jobs queued by AtLayout, and a hook before the renderer's frame sorts the panels by depth and
 * draws them. Pictures, atlases and theme values are read on first use through the content
 * function, so that has to be set before anything asks for them. Changes of language or texts are
 * pushed to the labels from here.
 */
#include "engine/widget/UIKit.h"

#include "engine/core/Log.h"
#include "engine/device/Window.h"
#include "engine/render/Renderer.h"
#include "engine/widget/Label.h"
#include "engine/widget/Panel.h"
#include "engine/widget/SpriteAtlas.h"
#include "engine/widget/UIRoot.h"

#include <pugixml.hpp>

#include <algorithm>

UIKit::UIKit(World& world)
	: readClipboard(&Window::Clipboard), writeClipboard(&Window::SetClipboard), _world(world), _renderer(world.Get<Renderer>()),
	  _fonts(FontLibrary::MakeInstalled())
{
	// Taken now, so that CheckScreen reports only a size that differs from the one at
	// construction.
	_screenSize = _renderer.ScreenSize();
	world.Enter(ePhase::Input, *this);
	world.Enter(ePhase::Layout, *this);
	// Objects have come to rest by then.
	_renderer.beforeFrame.push_back([this] { Draw(); });
	_renderer.loadPicture = [this](const std::string& address) { return LoadPicture(address); };
}

// Stands here because the header only declares SpriteAtlas, and destroying the unique_ptrs to it
// needs the whole type.
UIKit::~UIKit() = default;

void UIKit::Run(ePhase phase)
{
	if (phase == ePhase::Input)
		CheckScreen();
	else
		LayOut();
}

void UIKit::CheckScreen()
{
	if (_screenSize == _renderer.ScreenSize())
		return;
	_screenSize = _renderer.ScreenSize();
	// Roots come before the signal, so that listeners already get the new ActiveHeight and
	// PixelsPerUnit.
	for (UIRoot* root : _roots)
		root->Fit();
	// Glyphs are painted for the size of a pixel.
	for (Panel* panel : _panels)
		panel->_isOld = true;
	onScreenResized.Raise();
}

float UIKit::PixelsPerUnit() const
{
	// The first root counts for all: 1080 pixels over an active height of 720 give 1.5.
	return _screenSize.y / static_cast<float>(_roots.empty() ? 720 : _roots.front()->ActiveHeight());
}

// Each round takes the whole queue out first, so a job that calls AtLayout fills a new list
// instead of the one being walked. Jobs whose owner has gone are dropped.
void UIKit::LayOut()
{
	// A layout may ask for that of whoever stands above it; whoever asks in a circle goes on in the next frame.
	for (int round = 0; round < 8 && !_layouts.empty(); ++round)
		for (const Layout& layout : std::exchange(_layouts, {}))
			if (layout.owner)
				layout.work();
}

void UIKit::AtLayout(Component& owner, std::function<void()> work) { _layouts.push_back({ owner, std::move(work) }); }

void UIKit::Draw()
{
	// Has to come before the panels are drawn, so that the labels marked here are seen by this
	// frame's Draw calls.
	if (_glyphs.BeginFrame())
		RefillLabels();
	// Stable, so that panels of equal depth keep their order and do not swap places from one sort
	// to the next.
	if (std::exchange(_panelOrderIsOld, false))
		std::stable_sort(_panels.begin(), _panels.end(), [](const Panel* a, const Panel* b) { return a->Depth() < b->Depth(); });
	int queue = Widget::kNoQueue + 1;
	for (Panel* panel : _panels)
		panel->Draw(queue);
}

void UIKit::Enter(Panel& panel)
{
	_panels.push_back(&panel);
	_panelOn[&panel.Owner()] = &panel;
	_panelOrderIsOld = true;
}

void UIKit::Leave(Panel& panel)
{
	// Erasing keeps the others in order, so no new sort is needed.
	std::erase(_panels, &panel);
	_panelOn.erase(&panel.Owner());
}

Panel* UIKit::PanelOn(const Object& object) const
{
	const auto found = _panelOn.find(&object);
	return found != _panelOn.end() ? found->second : nullptr;
}

// The nearest panel wins, beginning with the object itself. `top` trails one step behind `above`:
// without any panel on A/B/C, a call for C ends with `top` at A, which then gets one.
Panel& UIKit::PanelFor(Object& object)
{
	Object* top = &object;
	for (Object* above = &object; above != nullptr; above = above->Parent())
	{
		if (Panel* panel = PanelOn(*above))
			return *panel;
		top = above;
	}
	return top->GetOrAdd<Panel>();
}

std::optional<std::string> UIKit::ReadContent(std::string_view path) const
{
	const std::optional<AssetBytes> bytes = _content ? _content(path) : std::nullopt;
	return bytes ? std::optional<std::string>(bytes->View()) : std::nullopt;
}

TexturePtr UIKit::LoadPicture(const std::string& path)
{
	std::weak_ptr<Texture>& known = _pictures[path];
	TexturePtr picture = known.lock();
	if (picture != nullptr)
		return picture;
	if (const std::optional<AssetBytes> bytes = _content ? _content(path) : std::nullopt)
		picture = Texture::FromPng(*bytes, path);
	else
	{
		Log::Error("Picture '" + path + "' is missing.");
		picture = Texture::StandIn();
	}
	known = picture;
	return picture;
}

const SpriteAtlas* UIKit::FindAtlas(const std::string& name)
{
	const auto known = _atlases.find(name);
	if (known != _atlases.end())
		return known->second.get();

	// The entry is made before loading. A failure leaves null in it, and later calls return that
	// without another read or log line.
	std::unique_ptr<SpriteAtlas>& atlas = _atlases[name];
	try
	{
		const std::optional<std::string> index = ReadContent("Atlas/" + name + ".atlas");
		if (!index)
			throw std::runtime_error("There is no atlas '" + name + "'.");
		atlas = std::make_unique<SpriteAtlas>(name, *index, LoadPicture("Atlas/" + name + ".png"));
	}
	catch (const std::exception& error)
	{
		Log::Error(error.what());
	}
	return atlas.get();
}

std::string UIKit::ThemeValue(std::string_view name)
{
	// An empty map means that the theme has not been read yet.
	if (_theme.empty())
	{
		pugi::xml_document theme;
		const std::string text = ReadContent("Theme.xml").value_or("");
		theme.load_buffer(text.data(), text.size());
		// Of two values with the same name the later one stays.
		for (const pugi::xml_node value : theme.child("theme").children("value"))
			_theme[value.attribute("name").value()] = value.attribute("is").value();
	}
	const auto found = _theme.find(name);
	if (found == _theme.end())
		Log::Error("The theme has no value '" + std::string(name) + "'.");
	return found != _theme.end() ? found->second : std::string();
}

Color UIKit::ThemeColor(std::string_view name) { return Color::FromHex(ThemeValue(name)); }

void UIKit::SetSafeMargins(const Vec4& pixels)
{
	if (_safeMargins == pixels)
		return;
	_safeMargins = pixels;
	onScreenResized.Raise();
}

void UIKit::SetLanguage(std::string language, int extraFontSize)
{
	if (_language == language && _extraFontSize == extraFontSize)
		return;
	_language = std::move(language);
	_extraFontSize = extraFontSize;
	ReshapeLabels();
}

void UIKit::SetTexts(std::function<std::string(std::string_view)> texts)
{
	_texts = std::move(texts);
	RefreshTexts();
}

void UIKit::RefreshTexts()
{
	// Counted up first, so that whoever asks for the version while the labels read their keys gets
	// the new one.
	++_textsVersion;
	for (Label* label : _world.FindAll<Label>())
		label->ReadKey();
	onTextsChanged.Raise();
}

void UIKit::ReshapeLabels()
{
	for (Label* label : _world.FindAll<Label>(true))
		label->Reshape();
}

void UIKit::RefillLabels()
{
	for (Panel* panel : _panels)
		for (Widget* widget : panel->Widgets())
			if (dynamic_cast<Label*>(widget) != nullptr)
				widget->MarkChanged();
}

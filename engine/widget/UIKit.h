#pragma once

#include "engine/asset/AssetBytes.h"
#include "engine/scene/World.h"
#include "engine/widget/Fonts.h"
#include "engine/widget/GlyphAtlas.h"
#include "engine/widget/Signal.h"

#include <functional>
#include <optional>
#include <unordered_map>

class Panel;
class Renderer;
class SpriteAtlas;
class UIRoot;
class Widget;

/// What all screens of a world share: the screen's size, fonts, sprite atlases and the order in which panels are drawn.
class UIKit : public Service
{
public:
	explicit UIKit(World& world);
	~UIKit() override;

	// The screen

	Vec2 ScreenSize() const { return _screenSize; }
	const std::vector<UIRoot*>& Roots() const { return _roots; }
	/// Pixels for one unit of the design.
	float PixelsPerUnit() const;
	/// What a notch or a rounded corner takes from the left, bottom, right and top, in pixels. The window sets it.
	void SetSafeMargins(const Vec4& pixels);
	const Vec4& SafeMargins() const { return _safeMargins; }
	/// After the screen's size has changed and all roots have been fitted. Code may raise it, too.
	Signal<> onScreenResized;

	// What screens are made of

	/// Gives a file of the game's content by its path; nullopt when there is no such file. Set it before the first screen.
	using Content = std::function<std::optional<AssetBytes>(std::string_view path)>;
	void SetContent(Content content) { _content = std::move(content); }
	std::optional<std::string> ReadContent(std::string_view path) const;
	/// A picture by its path. Each is read once and shared as long as somebody shows it; a missing one gives the stand-in.
	TexturePtr LoadPicture(const std::string& path);
	/// A sprite atlas by its name, "Theme" for the file "Atlas/Theme.atlas". Null when there is no such atlas.
	const SpriteAtlas* FindAtlas(const std::string& name);

	/// What templates write as "$accent": for code that chooses colours, such as those of rarities.
	std::string ThemeValue(std::string_view name);
	Color ThemeColor(std::string_view name);

	FontLibrary& Fonts() { return *_fonts; }
	GlyphAtlas& Glyphs() { return _glyphs; }
	/// "ko", "ja", "en", "zh-Hans", "zh-Hant" or "es". All labels follow.
	const std::string& Language() const { return _language; }
	/// Some scripts need larger letters than others: `extraFontSize` is added to the size of every label.
	void SetLanguage(std::string language, int extraFontSize = 0);
	int ExtraFontSize() const { return _extraFontSize; }
	/// Gives the game's text for a key, for labels that name one.
	void SetTexts(std::function<std::string(std::string_view key)> texts);
	std::string FindText(std::string_view key) const { return _texts ? _texts(key) : std::string(key); }
	/// Other texts have been loaded. Labels that are not shown follow when they are.
	void RefreshTexts();
	int TextsVersion() const { return _textsVersion; }
	/// For whoever shows more of a language than labels with keys.
	Signal<> onTextsChanged;

	/// Whether a clip is playing on an object: then anchors leave its place alone. Whoever plays clips sets it.
	std::function<bool(const Object&)> isAnimating;

	// The clipboard of the window, unless somebody says otherwise.
	std::function<std::string()> readClipboard;
	std::function<void(const std::string& text)> writeClipboard;

	Renderer& GetRenderer() const { return _renderer; }
	void Run(ePhase phase) override;
	/// In the layout phase of this frame.
	void AtLayout(Component& owner, std::function<void()> work);

	// Panels and roots enter and leave by themselves.

	const std::vector<Panel*>& Panels() const { return _panels; }
	/// The panel that draws what is on an object. Where there is none, the topmost object becomes one.
	Panel& PanelFor(Object& object);
	Panel* PanelOn(const Object& object) const;

private:
	friend class Panel;
	friend class UIRoot;
	friend class Widget;

	struct Layout
	{
		Ref<Component> owner;
		std::function<void()> work;
	};

	void Enter(Panel& panel);
	void Leave(Panel& panel);
	void CheckScreen();
	void LayOut();
	void Draw();
	void ReshapeLabels();
	void RefillLabels();

	World& _world;
	Renderer& _renderer;
	Vec2 _screenSize{ 1280, 720 };
	Vec4 _safeMargins{ 0 };
	std::vector<UIRoot*> _roots;
	std::vector<Panel*> _panels;
	std::unordered_map<const Object*, Panel*> _panelOn;
	bool _panelOrderIsOld = false;

	Content _content;
	std::unordered_map<std::string, std::weak_ptr<Texture>> _pictures;
	std::unordered_map<std::string, std::unique_ptr<SpriteAtlas>> _atlases;
	std::map<std::string, std::string, std::less<>> _theme;
	std::unique_ptr<FontLibrary> _fonts;
	GlyphAtlas _glyphs;
	std::string _language = "en";
	int _extraFontSize = 0;
	std::function<std::string(std::string_view)> _texts;
	int _textsVersion = 0;
	std::vector<Layout> _layouts;
};

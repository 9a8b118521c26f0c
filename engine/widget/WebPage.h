#pragma once

#include "engine/core/Http.h"
#include "engine/widget/PageLayout.h"
#include "engine/widget/Signal.h"
#include "engine/widget/UIEvents.h"
#include "engine/widget/Widget.h"

#include <map>

/// A page of the web inside a screen: notices, questions, terms. It shows texts, pictures, tables and links, and runs no
/// scripts. It grows as long as the page is, so it stands in a scroll view:
///
///	<scroll clipping="Hard" clipSize="900 520"> <web name="kPage" size="900 0" pivot="Top"/> </scroll>
class WebPage : public Widget, public TouchListener
{
	FIELDS(WebPage, style)

public:
	WebPage() { touchable = true; }

	/// The present page stays until the other one has arrived, and for good when that cannot be had.
	void Load(const std::string& address) { Fetch(address, true); }
	const std::string& Address() const { return _address; }
	bool CanGoBack() const { return !_history.empty(); }
	void GoBack();
	/// Drops the page, its history and whatever is still loading.
	void Clear();
	/// Gets whether the page could be had. Its pictures may follow.
	Signal<bool> onFinished;
	/// Gets links that are no pages, such as mail addresses. They come from the web: look at them before you open them.
	std::function<void(const std::string& address)> onOtherLink;

	Vec2 Size() const override;

	std::string style = "body { color: #e8ecf8 } a { color: #d6f54a }"; // of pages that do not say it themselves

private:
	void OnFrame() override;
	void OnClick(const UITouch& touch) override;
	bool NeedsPixelScale() const override { return true; }
	void Fill(WidgetGeometry& geometry, const Color& tint) override;

	void Fetch(const std::string& address, bool remembers);
	void Show(const std::string& address, std::string html);
	/// To the place that the address named after "#", if it did.
	void ScrollToPlace();
	/// What the page is made of: asked for once, and empty until it is here.
	const std::string& FileAt(const std::string& address);
	void LayOut();

	std::string _address;
	std::string _place; // the id to begin at, until all is here that could move it
	std::string _html;
	std::vector<std::string> _history;
	std::map<std::string, std::string> _files;
	std::map<std::string, TexturePtr> _pictures;
	std::unique_ptr<PageLayout> _layout;
	int _width = 0; // that it was laid out for
	bool _isOld = false;

	Http _http;
	HttpHandle _page;
	std::vector<HttpHandle> _requests; // for its files
};

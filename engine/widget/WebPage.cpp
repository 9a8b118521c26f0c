/*
 * Loads a page, lays it out and draws it as a widget. Fetch hands the answer to Show, which
 * forgets the former page's files and lays out the new one. The layout asks FileAt for style
 * sheets and pictures; these are empty at first, and each answer marks the page as old, so that
 * OnFrame lays it out again with what has arrived. Links that are clicked lead back to loading or
 * go to onOtherLink.
 */
#include "engine/widget/WebPage.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/render/JpegFile.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/UIKit.h"

constexpr std::size_t kLongestFile = 16 << 20;
constexpr std::size_t kLongestPage = 1 << 20; // which takes a moment to lay out; more would freeze the game

static bool IsPage(const std::string& address)
{
	return address.starts_with("http://") || address.starts_with("https://") || address.starts_with("file://");
}

/// Pages of the web must not look into the player's files.
static bool MayLoad(const std::string& page, const std::string& address)
{
	return IsPage(address) && (!address.starts_with("file://") || page.empty() || page.starts_with("file://"));
}

/// As its head promises, before anything is unpacked.
static std::uint64_t CountPixels(std::string_view png)
{
	if (IsJpeg(png))
		return CountJpegPixels(png);
	// A PNG starts with 8 bytes of signature, then the length and name of its IHDR chunk with 4
	// bytes each; width and height follow.
	constexpr std::size_t kWidth = 16, kHeight = 20, kHead = 24;
	if (png.size() < kHead || !png.starts_with("\x89PNG"))
		return png.size();
	const auto number = [png](std::size_t at) {
		std::uint64_t value = 0;
		// The highest byte comes first: 0, 0, 5, 0 make 5 * 256 = 1280. The cast keeps bytes above
		// 127 from turning negative.
		for (std::size_t i = at; i < at + 4; ++i)
			value = value << 8 | static_cast<std::uint8_t>(png[i]);
		return value;
	};
	return number(kWidth) * number(kHeight);
}

/// A small file can hold a picture that fills the memory, so those of a page share a limit.
static TexturePtr ReadPicture(
	const std::string& file, const std::string& address, const std::map<std::string, TexturePtr>& others)
{
	// 16,777,216 pixels, as much as one picture of 4096 x 4096.
	constexpr std::uint64_t kMostPixels = 16 << 20;
	std::uint64_t pixels = CountPixels(file);
	// The caller has already made an entry for the new picture, which is still null and therefore
	// not counted twice.
	for (const auto& [name, picture] : others)
		if (picture != nullptr)
			pixels += static_cast<std::uint64_t>(picture->Width()) * static_cast<std::uint64_t>(picture->Height());
	if (pixels <= kMostPixels)
		return IsJpeg(file) ? ReadJpeg(file, address) : Texture::FromPng(file, address);
	Log::Warning("The picture " + address + " is left out: those of its page are too many or too large.");
	return Texture::StandIn();
}

static bool IsPicture(const std::string& file) { return file.starts_with("\x89PNG") || IsJpeg(file); }

/// A link to a picture shows it on a page of its own.
static std::string PageOf(const HttpAnswer& answer)
{
	if (!IsPicture(answer.body))
		return answer.body;
	// A quotation mark in the address would end the attribute early.
	return "<img src=\"" + Replace(answer.url, "\"", "%22") + "\">";
}

void WebPage::Fetch(const std::string& address, bool remembers)
{
	// For "page#top" this is 4, and the place is "top". Without a '#' it is the whole length, and
	// the place stays empty; the second min keeps substr from throwing then.
	const size_t hash = std::min(address.find('#'), address.size());
	const std::string place = address.substr(std::min(hash + 1, address.size()));
	// Only the place differs, so the page that is already here is scrolled and nothing is sent.
	if (hash < address.size() && address.substr(0, hash) == _address)
	{
		_place = place;
		return ScrollToPlace();
	}
	_page = _http.Send({ .url = address.substr(0, hash), .timeLimit = 30, .sizeLimit = kLongestFile },
		[this, address, place, remembers](const HttpAnswer& answer) {
			// The request allows kLongestFile because a link may lead to a picture; only text has
			// to keep to the shorter limit.
			const bool isTooLong = answer.body.size() > kLongestPage && !IsPicture(answer.body);
			if (!answer.IsSuccess() || isTooLong)
				Log::Warning("The page " + address + " cannot be shown: " + (isTooLong ? "it is too long" : answer.error));
			else
			{
				// Must come before Show, which overwrites _address. GoBack passes false, or the
				// page it leaves would be put on the history again.
				if (remembers && !_address.empty() && _address != answer.url)
					_history.push_back(_address);
				Show(answer.url, PageOf(answer)); // a folder's page is told by a redirect, and its links count from there
				_place = place;
				// After Show, which makes the layout that knows the places and sets the view back
				// to the top.
				ScrollToPlace();
			}
			onFinished.Raise(answer.IsSuccess() && !isTooLong);
		});
}

void WebPage::ScrollToPlace()
{
	ScrollView* view = Owner().FindAbove<ScrollView>();
	const std::optional<int> distance = _place.empty() || !_layout ? std::nullopt : _layout->PlaceOf(_place);
	if (!view || !distance)
		return;
	view->ResetPosition();
	view->MoveBy({ 0, *distance });
	view->RestrictWithinBounds(true);
}

void WebPage::GoBack()
{
	if (_history.empty())
		return;
	const std::string address = std::move(_history.back());
	_history.pop_back();
	Fetch(address, false);
}

void WebPage::Clear()
{
	_page = {};
	_requests.clear();
	_history.clear();
	_address.clear();
	// Without a layout OnFrame only polls, OnClick ignores touches and Fill draws nothing.
	_layout.reset();
	MarkChanged();
}

void WebPage::Show(const std::string& address, std::string html)
{
	_address = address;
	_html = std::move(html);
	_requests.clear();
	_files.clear();
	_pictures.clear();
	LayOut();
	if (ScrollView* view = Owner().FindAbove<ScrollView>())
		view->ResetPosition();
}

const std::string& WebPage::FileAt(const std::string& address)
{
	// The empty entry is made at once, so an address is requested once per page, even if it is
	// refused or fails.
	const auto [file, isNew] = _files.try_emplace(address);
	if (isNew && MayLoad(_address, address))
		_requests.push_back(
			_http.Send({ .url = address, .timeLimit = 30, .sizeLimit = kLongestFile }, [this, address](const HttpAnswer& answer) {
				if (answer.IsSuccess())
					_files[address] = answer.body;
				else
					Log::Warning("A page lacks " + address + ": " + answer.error);
				// Only a mark: several answers in one Poll cost a single new layout.
				_isOld = true;
			}));
	return file->second;
}

void WebPage::LayOut()
{
	// Cleared before the work, so that a mark set during the layout holds for the next frame.
	_isOld = false;
	// Cut to whole units, as in OnFrame: going from 600.2 to 600.9 causes no new layout.
	_width = static_cast<int>(size.x);
	const auto picture = [this](const std::string& address) -> TexturePtr {
		const std::string& file = FileAt(address);
		TexturePtr& known = _pictures[address];
		// Unpacked once; later layouts of the same page find the texture here.
		if (known == nullptr && !file.empty())
			known = ReadPicture(file, address, _pictures);
		return known;
	};
	_layout = std::make_unique<PageLayout>(Kit(), _html, _address, _width, style,
		PageLayout::Source{ [this](const std::string& address) { return FileAt(address); }, picture });
	MarkChanged();
	if (ScrollView* view = Owner().FindAbove<ScrollView>())
		view->InvalidateBounds();
}

Vec2 WebPage::Size() const { return { size.x, _layout != nullptr ? static_cast<float>(_layout->Height()) : size.y }; }

void WebPage::OnFrame()
{
	_http.Poll();
	if (_layout == nullptr || (!_isOld && _width == static_cast<int>(size.x)))
		return;
	LayOut();
	// Pictures that have arrived may have pushed the place further down. Once no request is
	// running it is forgotten, so that a later change of width does not pull the reader back to
	// it.
	ScrollToPlace();
	if (std::ranges::none_of(_requests, &HttpHandle::IsRunning))
		_place.clear();
}

void WebPage::OnClick(const UITouch& touch)
{
	if (_layout == nullptr || !touch.IsMainButton())
		return;
	const Vec2 place = GetWorld().Get<UIEvents>().PointOn(Owner(), touch.position);
	const Rect rect = LocalRect();
	// The page counts downwards from its top, the widget upwards: with the top at 300, a touch at
	// 260 is 40 down the page.
	const std::string link = _layout->LinkAt({ place.x - rect.x, rect.Top() - place.y });
	if (link.empty())
		return;
	if (MayLoad(_address, link))
		Load(link);
	else if (onOtherLink)
		onOtherLink(link);
}

/// Nothing is drawn until the style sheets are here, or a page would first flash up bare.
void WebPage::Fill(WidgetGeometry& geometry, const Color& tint)
{
	// A sheet that failed stays empty too, so this holds the page back only while some request is
	// still running.
	const auto isMissingStyle = [](const auto& file) { return file.first.ends_with(".css") && file.second.empty(); };
	if (std::ranges::any_of(_files, isMissingStyle) && std::ranges::any_of(_requests, &HttpHandle::IsRunning))
		return;
	const Rect rect = LocalRect();
	// When the layout returns false, the widget is marked to be filled again.
	if (_layout != nullptr && !_layout->Fill(geometry, { rect.x, rect.Top() }, PixelScale(), tint.a))
		MarkChanged();
}

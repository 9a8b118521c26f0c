#pragma once

#include "engine/widget/Signal.h"
#include "engine/widget/Widget.h"

#include <memory>

enum class eClipping
{
	None,
	Hard,
	Soft, // fades out over the softness
};
ENUM_NAMES(eClipping, None, Hard, Soft)

/// A layer of widgets. It batches all widgets below its object, down to the next panel, into as few draw calls as their
/// order allows, and may clip them to a rectangle. Panels are drawn by their depth.
class Panel : public Component
{
public:
	FIELDS(Panel, depth, alpha, clipping, clipCenter, clipSize, clipOffset, clipSoftness)
	OPERATIONS(Panel, Hide)

	~Panel() override;

	int Depth() const { return depth; }
	void SetDepth(int newDepth);
	float Alpha() const { return alpha; }
	void SetAlpha(float newAlpha) { alpha = newAlpha; }
	/// For passing effects, multiplied with the alpha.
	void SetFade(float newFade) { _fade = newFade; }
	/// With everything above.
	float FinalAlpha() const;

	// The clip rectangle. Scrolling moves the object one way and the clip offset the other.

	eClipping Clipping() const { return clipping; }
	void SetClipping(eClipping newClipping);
	/// Centre x and y, width and height, before the offset.
	Vec4 BaseClipRegion() const { return { clipCenter, clipSize }; }
	void SetBaseClipRegion(const Vec4& region);
	const Vec2& ClipOffset() const { return clipOffset; }
	void SetClipOffset(const Vec2& offset);
	const Vec2& ClipSoftness() const { return clipSoftness; }
	void SetClipSoftness(const Vec2& softness) { clipSoftness = softness; }
	/// Where the rectangle really is now. Without clipping: the whole screen around the panel's centre.
	Vec4 FinalClipRegion() const;
	Vec2 ViewSize() const;
	/// Hit test: whether a point in its own space is not clipped, by itself or by a panel above.
	bool Shows(const Vec2& point) const;
	/// Moves the content to a local position and keeps the visible rectangle where it is on the screen.
	void ScrollTo(const Vec2& position);
	/// The visible rectangle has moved over the content.
	Signal<Panel&> onClipMoved;

	/// What the close button of a plain window calls.
	void Hide() { Owner().SetActive(false); }
	void OnFieldsAnimated() override { Panel::OnLoaded(); }
	/// Rebuilds its draw calls now instead of at the end of the frame.
	void Refresh();

	/// Rises whenever one of its draw calls has changed.
	std::uint32_t ContentVersion() { return _isOld || _orderIsOld ? ++_contentVersion : _contentVersion; }
	/// All widgets that it draws, from the lowest to the highest.
	const std::vector<Widget*>& Widgets();

protected:
	void OnLoaded() override;
	void OnActivated() override;
	void OnDeactivated() override;
	void OnCloned(const Component& original) override;

private:
	friend class UIKit;
	friend class Widget;

	struct Member
	{
		Widget* widget = nullptr;
		std::uint32_t piece = 0;
		std::uint32_t version = 0;
		Rect area; // in the panel
		friend bool operator==(const Member& a, const Member& b)
		{
			return a.widget == b.widget && a.piece == b.piece && a.version == b.version;
		}
	};
	/// Pieces that one call draws.
	struct Batch
	{
		TexturePtr texture;
		TexturePtr mask;
		eCanvasEffect effect = eCanvasEffect::Picture;
		bool isBarrier = false;
		Rect area;
		std::vector<Member> members;
	};
	struct DrawnBatch
	{
		std::unique_ptr<CanvasCall> call; // null for barriers
		Batch batch;
	};

	/// Brings its calls up to date and takes as many queue numbers as it needs.
	void Draw(int& queue);
	void Collect();
	void CollectBelow(Object& object);
	bool FillChanged();
	void UpdateSharedAlpha();
	void MakeBatches();
	void AddPiece(Widget& widget, std::uint32_t piece);
	Batch& BatchFor(const WidgetPiece& piece, const Rect& area);
	void UpdateCalls();
	void SendGeometry(DrawnBatch& drawn);
	void NumberCalls(int& queue);
	CanvasClip DrawnClip() const;
	Mat4 DrawnPose();

	int depth = 0;
	float alpha = 1;
	eClipping clipping = eClipping::None;
	Vec2 clipCenter{ 0 };
	Vec2 clipSize{ 300, 200 };
	Vec2 clipOffset{ 0 };
	Vec2 clipSoftness{ 0 };

	std::vector<Widget*> _widgets;
	std::vector<Batch> _next; // scratch: the batches that should be
	std::size_t _nextCount = 0;
	std::vector<DrawnBatch> _batches;
	float _fade = 1;
	int _firstQueue = Widget::kNoQueue;
	Mat4 _lastPose{ 0 };
	std::uint32_t _contentVersion = 1;
	bool _orderIsOld = true;
	bool _isOld = true; // some widget must be filled
	bool _alphaIsOld = true;
	bool _hasMoving = false;
};

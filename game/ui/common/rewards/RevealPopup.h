/// Base of the results that reveal themselves (Layout/Result): a row of icons that pop up one after the other.
///
/// While the opening clip plays, a tap or the back key skips to its end, except in its first quarter, where it may still be
/// the tap that opened the popup. Afterwards it closes the popup.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/ScrollView.h"
#include "game/screens/FComponent.h"

#include <functional>

class RevealPopup : public FComponent
{
	FIELDS(RevealPopup, kScrollView, kGrid, kScrollArrow, kCloseLabel, kRewardScrollCount)

public:
	/// Runs once, when the player closes it.
	void SetCallBack(std::function<void()> callBack) { _callBack = std::move(callBack); }

	void InitData() override;
	void OnOpenAniEnd() override;
	void CloseUI() override;

protected:
	/// After the rows below kGrid have been filled: centres them, or lets them scroll if there are many.
	void ArrangeRows();
	bool IsRevealed() const { return _isRevealed; }
	void OnLateFrame() override;

private:
	bool IsOpening() const;

	ScrollView* kScrollView = nullptr;
	Grid* kGrid = nullptr;
	Object *kScrollArrow = nullptr, *kCloseLabel = nullptr;
	int kRewardScrollCount = 11; // from so many rows on, they scroll
	std::function<void()> _callBack;
	bool _isScroll = false;
	bool _isRevealed = false;
};

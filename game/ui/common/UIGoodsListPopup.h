/// All tickets and currencies of the player, with the time until the next ticket. The bar at the top of screens opens it.
#pragma once

#include "engine/widget/ScrollView.h"
#include "game/screens/FComponent.h"
#include "game/ui/common/UIGoodsGridUnit.h"

#include <functional>

class UIGoodsListPopup : public FComponent
{
	FIELDS(UIGoodsListPopup, kTicketGrid, kGoodsGrid, kTable, kScrollView)

public:
	/// Runs when the player closes it.
	void SetData(std::function<void()> callBack) { _callBack = std::move(callBack); }

	void InitData() override { _callBack = nullptr; }
	void Renewal() override;
	void CloseUI() override;

private:
	Task TimerTask();

	UIGoodsGridUnit* kTicketGrid = nullptr;
	UIGoodsGridUnit* kGoodsGrid = nullptr;
	Table* kTable = nullptr;
	ScrollView* kScrollView = nullptr;
	std::function<void()> _callBack;
	TaskSlot _timer;
};

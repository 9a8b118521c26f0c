/// Everything of one kind that the player can own, such as all tickets: amount, name, and when the next one comes back.
#pragma once

#include "engine/widget/Grid.h"
#include "game/screens/FSlot.h"
#include "game/ui/common/UIGoodsUnit.h"

#include <vector>

struct ClientGoodsRow;
struct GoodsRow;

class UIGoodsSlot : public FSlot
{
	FIELDS(UIGoodsSlot, kGoodsUnit, kGoodsName, kTimerLabel)

public:
	void UpdateSlot(int index, const ClientGoodsRow& data);
	void RefreshTimer();

private:
	UIGoodsUnit* kGoodsUnit = nullptr;
	Label* kGoodsName = nullptr;
	Label* kTimerLabel = nullptr;
	const GoodsRow* _goodsTable = nullptr; // how it comes back
};

class UIGoodsGridUnit : public FUnit
{
	FIELDS(UIGoodsGridUnit, kBG, kGrid, kSlotList, baseHeight)

public:
	/// `type` is an eREWARDTYPE. Kinds of which the table lists nothing are hidden.
	void UpdateSlot(int type);
	void RefreshTimer();

private:
	Sprite* kBG = nullptr; // grows with its rows
	Grid* kGrid = nullptr;
	std::vector<UIGoodsSlot*> kSlotList; // made as they are needed
	int baseHeight = 30;
};

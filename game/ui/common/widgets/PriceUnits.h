/// Prices and ticket costs.
#pragma once

#include "game/state/RewardData.h"
#include "game/ui/common/UIGoodsUnit.h"

struct StoreRow;

/// A price in goods (red if the player cannot pay it), "Free", or the app store's price. Template: Widget/Price.
class UIPriceUnit : public FUnit
{
	FIELDS(UIPriceUnit, kGoodsUnit, kRealMoneyLabel, kVerbLabel)

public:
	void UpdateSlot(eREWARDTYPE type, int index, int64_t value);
	void UpdateSlot_RewardData(const RewardData& price) { UpdateSlot(price.Type, price.Index, price.Value); }
	void UpdateSlot_Store(const StoreRow& row);
	/// For what the offline game does not sell.
	void ShowOnlineOnly() { ShowWords(Text("UI_OnlineOnly")); }

private:
	void ShowWords(std::string_view text, bool isFree = false);
	void ShowVerb(bool isFree);

	UIGoodsUnit* kGoodsUnit = nullptr;
	Label* kRealMoneyLabel = nullptr;
	Optional<Label> kVerbLabel; // beside it on the same button, "Buy": what is free is claimed
	std::string _verb;
};

/// A cost in tickets. Template: Widget/Ticket.
class UITicketUnit : public FUnit
{
	FIELDS(UITicketUnit, kIconSpr, kTextLabel, kIconTexture)

public:
	void InitTicketUnit(eTICKETTYPE type, int needCnt, bool isCheck);
	/// With the check the count is green or red by what the player has now.
	void SetCount(bool isCheck);

private:
	Sprite* kIconSpr = nullptr;
	Label* kTextLabel = nullptr;
	Optional<Picture> kIconTexture;
	eTICKETTYPE _ticketType = eTICKETTYPE::NONE;
	int _needCnt = 0;
};

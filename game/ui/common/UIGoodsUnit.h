/// An amount with the picture of what it is: goods, tickets, items or rewards of the school.
#pragma once

#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"
#include "schema/ScreenEnums.h"

#include <cstdint>
#include <string>
#include <string_view>

class UIGoodsUnit : public FUnit
{
	FIELDS(UIGoodsUnit, kIconSpr, kTextLabel, kIconTexture)

public:
	/// Anything by its kind of reward; kinds that have no such picture leave the unit as it is. With `bCheck` an amount that
	/// the player does not have is red.
	void InitUnit(int type, int index, int64_t value, bool bCheck = false, bool isShowHave = false);
	void InitGoodsUnit(int eType, int64_t num, bool bCheck = false, bool bSale = false);
	void InitTicketUnit(int eType, int64_t num, bool bCheck = false, bool showMax = false);
	/// Items show what the player has beside what is needed, if wanted.
	void InitItemUnit(int itemTableID, int num, bool bCheck = false, bool bShowHave = false);
	void InitSchoolUnit(int eType, int64_t num, bool bCheck = false, bool bSale = false);
	/// What an action costs, plain or as "x3".
	void InitTicketUseUnit(int eType, int needCnt, bool isMultiple = false);
	/// Puts the picture and the amount together in the middle, however long that is.
	void Center();

private:
	void Show(std::string_view icon, const std::string& text);

	Sprite* kIconSpr = nullptr;
	Label* kTextLabel = nullptr;
	Optional<Picture> kIconTexture; // of items
};
